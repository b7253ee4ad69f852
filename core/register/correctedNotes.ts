// Notes that go on being written: what their writer took back, and what merely went with the part in which it stood.

import { coverage, terms } from '../search/search.ts'
import { normalize } from '../search/withoutAccents.ts'
import { refsIn } from '../search/findReferences.ts'

/**
 * What became of a passage since its text was read. A line is "corrected" when it alone was changed or taken out; where
 * more went, that part was "cleared" away, and was true when it was written.
 */
export function fateOf(passage: string | undefined, before: string, after: string): 'stands' | 'corrected' | 'cleared' {
  const quoted = normalize(passage ?? '')
  const was = linesOf(before)
  const is = linesOf(after)
  const at = quoted ? was.findIndex(({ plain }) => plain.includes(quoted) || quoted.includes(plain)) : -1
  const stands = new Set(is.map(({ plain }) => plain))
  const line = was[at]
  if (!line || stands.has(line.plain)) return 'stands'
  const [above, below] = [was[at - 1], was[at + 1]]
  if ((above && !stands.has(above.plain)) || (below && !stands.has(below.plain))) return 'cleared'
  if (above && below) return 'corrected'
  // At an end of the text nobody can tell, unless a line that is much alike has taken its place.
  const place = above ? is.findLastIndex(({ plain }) => plain === above.plain) + 1 : 0
  return isAlike(line.text, is[place]?.text ?? '') ? 'corrected' : 'cleared'
}

function linesOf(text: string): { text: string; plain: string }[] {
  return text
    .split('\n')
    .map((line) => ({ text: line, plain: normalize(line) }))
    .filter(({ plain }) => plain !== '')
}

function isAlike(one: string, other: string): boolean {
  return coverage(one, other) / terms(one).length >= 0.5 && refsIn(one).join() === refsIn(other).join()
}
