/*
 * Puts two kinds of choice question to a judge and reads the verdicts back as lists parallel to
 * the input. Questions are keyed by an item's place, `p0`, `p1` or `k0`, `k1`, and the readers
 * look them up by that place, so a reader needs the same list in the same order as its builder.
 */
import type { Judgment, Verdicts } from '../judges.ts'
import { aboutEach, choice, chosen, confidenceOf, pickedSentence, sentenceCriteria } from './judgmentQuestions.ts'

// Whether a cited passage says what the worksheet claims, and which sentence would.

export interface CitationPair {
  claim: string
  excerpt: string
}

const RELATIONS = {
  supports: 'The excerpt states the claim or directly implies it is true',
  contradicts:
    'The excerpt states the opposite of the claim, or a different value, date, person or outcome for the same fact',
  says_nothing: 'The excerpt does not address what the claim asserts, either way',
}

export function citationJudgment(pairs: CitationPair[]): Judgment {
  const questions = aboutEach(pairs, () => ({
    'p{i}': choice(
      '`pairs[{i}].claim` is a sentence Quillbeam wrote in a working sheet; `pairs[{i}].excerpt` is the passage of the dossier it cites. How does the excerpt relate to the claim?',
      RELATIONS,
    ),
  }))
  return { state: { pairs }, questions }
}

export function readCitations(verdicts: Verdicts, pairs: readonly CitationPair[]) {
  // With a gate of 0 any choice counts, however unsure. A pair without a usable verdict comes out
  // as "supports" with confidence 0, so the relation means little without the confidence beside
  // it.
  return pairs.map((_, i) => ({
    relation: (chosen(verdicts[`p${i}`], 0) ?? 'supports') as keyof typeof RELATIONS,
    confidence: confidenceOf(verdicts[`p${i}`]),
  }))
}

interface ClaimItem {
  claim: string
  sentences: string[]
}

export function sentencesJudgment(items: readonly ClaimItem[]): Judgment {
  const questions = aboutEach(items, ({ sentences }) => ({
    'k{i}': choice(
      'Which entry of `items[{i}].sentences` (`sentences[j]` ↔ option `sj`) states or directly implies `items[{i}].claim`? « none » when no sentence does.',
      sentenceCriteria(sentences),
    ),
  }))
  return { state: { items }, questions }
}

export function readSentences(verdicts: Verdicts, items: readonly ClaimItem[], gate = 0.6): (string | null)[] {
  // "s2" at 0.6 or more gives `sentences[2]`; "none", a lower confidence or a missing verdict
  // gives null.
  return items.map(({ sentences }, i) => pickedSentence(verdicts[`k${i}`], sentences, gate))
}
