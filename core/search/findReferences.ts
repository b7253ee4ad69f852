import { prepared } from './search.ts'

/**
 * The references that a text names, each once, in their order. With known references, exactly those that stand apart
 * from other letters and digits; else everything that looks like one.
 */
export function refsIn(text: string, known: readonly string[] = []): string[] {
  if (known.length === 0) return [...new Set(text.toUpperCase().match(/\b[A-Z]{1,3}-\d{1,4}\b/g))]

  const { places, lengths, alike } = prepared(known)
  const found = new Set<string>()
  alike.lastIndex = 0
  for (let match = alike.exec(text); match; match = alike.exec(text)) {
    const { index } = match
    const here = lengths
      .map((length) => text.slice(index, index + length).toUpperCase())
      .filter((ref) => places.has(ref) && !/[A-Z0-9]/i.test(text.charAt(index + ref.length)))
    if (here.length > 1) here.sort((a, b) => places.get(a)! - places.get(b)!)
    for (const ref of here) found.add(ref)
    alike.lastIndex = index + 1
  }
  return [...found]
}
