// Where a text can be cut. Tables and lists have no full stops, and prose out of a PDF or a mail has a line break every
// few words: a break ends a passage unless the sentence plainly runs on.

// The blanks after a full stop, an exclamation or a question mark, unless the stop belongs to an abbreviation.
const SENTENCE_GAP = /(?<=[.!?])(?<!(?:^|[\s(])(?:ind|art|réf|ref|cf|ex|env|min|max|tél|st|mme|n°|p)\.)\s+/i

/** The sentences of a text, as they stand in it. None reaches beyond its paragraph, its list's item or its table's row. */
export function sentences(text: string): string[] {
  return cut(text, SENTENCE_GAP)
}

/** The sentences that can be quoted: "M. Petit" is not cut in two. */
export function passages(text: string): string[] {
  return cut(text, PASSAGE_GAP)
}

export const PASSAGE_GAP = new RegExp(
  String.raw`(?<!(?:^|[^\d\s] |[(\n])(?:m|mm|mr|mrs|ms)\.)${SENTENCE_GAP.source}`,
  'i',
)

function cut(text: string, gap: RegExp): string[] {
  return blocks(text)
    .flatMap((block) => block.split(gap))
    .map((sentence) => sentence.trim())
    .filter(Boolean)
}

function blocks(text: string): string[] {
  const found: string[] = []
  let above = ''
  for (const line of text.split('\n')) {
    const words = line.trim()
    if (above && words && runsOn(above, words)) found[found.length - 1] += `\n${line}`
    else found.push(line)
    above = words
  }
  return found
}

const ITEM = /^(?:[-–—•·*▪●○◦>\uf0a7\uf0b7]|(?:\d{1,2}(?:\.\d{1,2})*[.)]|\d{1,2}(?:\.\d{1,2})+|[a-z]\))\s)/
export const CELL_GAP = / · |\t|\||;(?=\S)/
const REFERENCE = /^[A-Z]{1,3}-\d{1,4}\b/
const AMOUNT = /\d ?(?:€|%|eur|ht|ttc)?$/i
const PRICE = /\d,\d\d ?€/
const SMALL_WORDS =
  'le|la|les|un|une|de|du|des|à|au|aux|et|ou|en|par|pour|sur|dans|avec|avant|que|qui|est|sont|sera|nous|vous|the|an|of|to|and|or|on|in|by|for|with|is|are|will|we|you'
const LAST_SMALL_WORD = new RegExp(String.raw`(?:\s(?:${SMALL_WORDS}|l[’']action|action|point)|[’'(«])$`)
const SMALL_WORD = new RegExp(String.raw`\s(?:${SMALL_WORDS})(?=\s)`, 'g')

function runsOn(above: string, line: string): boolean {
  if (ITEM.test(line) || CELL_GAP.test(line) || CELL_GAP.test(above)) return false
  if (LAST_SMALL_WORD.test(above.slice(-12))) return true
  if (REFERENCE.test(line) || (AMOUNT.test(above.slice(-6)) && AMOUNT.test(line.slice(-6)))) return false
  if (PRICE.test(above) && PRICE.test(line)) return false
  if (/^\p{Ll}/u.test(line)) return true
  // Before a name or a number, only a full line of prose goes on.
  return above.length >= 55 && /[\p{Ll},]$/u.test(above.slice(-1)) && (above.match(SMALL_WORD)?.length ?? 0) >= 3
}
