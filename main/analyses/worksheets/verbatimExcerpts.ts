import type { Piece } from '../../../core/siteRecords.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'

// Whether a passage that a model quotes stands in its piece. Typography doesn't count: a model sets other hyphens,
// quotation marks and blanks than a file, whose words may be divided at a line's end or spread over several lines.

const ELLIPSIS = /\[\s*(?:…|\.\.\.)\s*\]|…|\.\.\./
const PART_END = new RegExp(String.raw`(?<=[.!?;])\s+|\s+[—–•-]\s+|${ELLIPSIS.source}`)

/** A text's letters and digits without anything between them, and where its words and numbers begin and end. */
export interface Corpus {
  letters: string
  starts: Set<number>
  ends: Set<number>
}

export function corpusOf({ title, text }: Pick<Piece, 'title' | 'text'>): Corpus {
  return corpus(`${title} ${text}`)
}

/** What an ellipsis parts must follow each other in the corpus. */
function excerptPresent(passage: string, { letters, starts, ends }: Corpus): boolean {
  const fragments = passage.split(ELLIPSIS).map((fragment) => corpus(fragment).letters)
  let from = 0
  for (const [i, fragment] of fragments.entries()) {
    if (!fragment) continue
    // A long piece is shown to the model cut within a word, before an ellipsis.
    const isCut = i < fragments.length - 1 && /[a-z]$/.test(fragment)
    const stands = (at: number): boolean => starts.has(at) && (isCut || ends.has(at + fragment.length))
    let at = letters.indexOf(fragment, from)
    while (at >= 0 && !stands(at)) at = letters.indexOf(fragment, at + 1)
    if (at < 0) return false
    from = at + fragment.length
  }
  return fragments.some(Boolean)
}

/** The passage as it was written, else those of its sentences that are there. */
export function verbatimExcerpt(passage: string, corpus: Corpus): string | undefined {
  if (excerptPresent(passage, corpus)) return passage
  const found = passage
    .split(PART_END)
    .map((part) => part.trim())
    .filter((part) => saysSomething(normalize(part)) && excerptPresent(part, corpus))
  return found.join(' … ') || undefined
}

/** Fewer than four words prove nothing and claim nothing. */
export function saysSomething(text: string): boolean {
  return text.split(/\s+/).filter((word) => word.length >= 2).length >= 4
}

const JOINED: Record<string, string> = { œ: 'oe', æ: 'ae', ß: 'ss', º: '' }
const UNSEEN = /[\p{M}\u00ad\u200b-\u200d\u2060\ufeff]/gu
/** A word, or a whole number: "500" is no number of "1 500", nor "5" of "2,5". */
const WORD = /[a-z0-9]+(?:(?<=\d)(?:[.,:/'’\p{Pd}]|(?<=(?<!\d)\d{1,3}) (?=\d{3}(?!\d)))(?=\d)[a-z0-9]+)*/gu

function corpus(text: string): Corpus {
  const folded = text
    .toLowerCase()
    .replace(/[œæßº]/g, (letter) => JOINED[letter]!)
    .normalize('NFKD')
    .replace(UNSEEN, '')
  const [starts, ends] = [new Set<number>(), new Set<number>()]
  const parts: string[] = []
  let length = 0
  let endsInDigit = false
  for (const [word] of folded.matchAll(WORD)) {
    // Two numbers stay two.
    const gap = endsInDigit && /^\d/.test(word) ? ' ' : ''
    parts.push(gap, word.replace(/[^a-z0-9]/g, ' '))
    starts.add(length + gap.length)
    length += gap.length + word.length
    ends.add(length)
    endsInDigit = /\d$/.test(word)
  }
  return { letters: parts.join(''), starts, ends }
}
