import type { Piece } from '../../../core/records.ts'
import { normalize } from '../../../core/search/search.ts'

// Whether a passage that a model quotes stands in its piece. Case, accents and punctuation don't count.

const ELLIPSIS = /\[\s*(?:…|\.\.\.)\s*\]|…|\.\.\./
const SENTENCE_END = /(?<=[.!?;])\s+|\s+[—–]\s+/

export function corpusOf({ title, text }: Piece): string {
  return normalize(`${title} ${text}`)
}

/** What an ellipsis parts must follow each other in the corpus. Folding takes the quotation marks off. */
export function excerptPresent(passage: string, corpus: string): boolean {
  const fragments = passage.split(ELLIPSIS).map(normalize).filter(Boolean)
  let from = 0
  for (const fragment of fragments) {
    const at = corpus.indexOf(fragment, from)
    if (at < 0) return false
    from = at + fragment.length
  }
  return fragments.length > 0
}

/** The passage as it was written, else those of its sentences that are there. */
export function verbatimExcerpt(passage: string, corpus: string): string | undefined {
  if (excerptPresent(passage, corpus)) return passage
  const found = passage
    .split(SENTENCE_END)
    .map((sentence) => sentence.trim())
    .filter((sentence) => saysSomething(normalize(sentence)) && excerptPresent(sentence, corpus))
  return found.join(' … ') || undefined
}

/** Fewer than four words prove nothing and claim nothing. */
export function saysSomething(text: string): boolean {
  return text.split(/\s+/).filter((word) => word.length >= 2).length >= 4
}
