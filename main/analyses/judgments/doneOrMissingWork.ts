/*
 * Asks two things about each pair of a piece and an action: whether the piece says it, and which
 * sentence does. The reader accepts a sentence only when both answers pass their gates, and files
 * it under the pair's key. The verdicts do not tell which sense was asked, so the caller has to
 * remember it.
 */
import type { JudgedSentence } from '../../../core/worksheetRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import { aboutEach, choice, holds, noul, pickedSentence, sentenceCriteria } from './judgmentQuestions.ts'

// Whether a piece reports the work of an action as missing, or as done, and in which sentence.

export interface PieceActionPair {
  key: string
  action: { ref: string; description: string }
  piece: { pieceId: string; ref: string; kind: string; sentences: string[] }
}

/**
 * Templates shared by all pairs: `aboutEach` copies a question when it fills in the place, so
 * these keep their `{i}`.
 */
const SAYS = {
  negative: noul(
    'Does `pairs[{i}]`.piece report the work of `pairs[{i}]`.action as missing, partial, not started, not delivered, blocked or non-conformant?',
    {
      true: 'The piece states such a shortfall about that action’s work',
      false: 'The piece does not say so about that work, or reports it done',
    },
  ),
  positive: noul(
    'Does `pairs[{i}]`.piece report the work of `pairs[{i}]`.action as done, delivered, installed or conformant?',
    {
      true: 'The piece states the work is done, delivered or conformant',
      false: 'The piece does not say so, or reports a shortfall',
    },
  ),
}

export function pieceActionJudgment(pairs: PieceActionPair[], sense: keyof typeof SAYS): Judgment {
  const questions = aboutEach(pairs, ({ piece }) => ({
    'says_{i}': SAYS[sense],
    'sent_{i}': choice(
      'Which entry of `pairs[{i}]`.piece.sentences (`sentences[j]` ↔ option `sj`) says it about `pairs[{i}]`.action?',
      sentenceCriteria(piece.sentences),
    ),
  }))
  return { state: { pairs }, questions }
}

export function readPieceAction(verdicts: Verdicts, pairs: PieceActionPair[], gates = { says: 0.6, sentence: 0.5 }) {
  const found: Record<string, JudgedSentence | null> = {}
  for (const [i, { key, piece }] of pairs.entries()) {
    const says = verdicts[`says_${i}`]
    // A pair without a verdict gets no key, whereas null records that it was judged and nothing
    // was found.
    if (!says) continue
    // With 0.7 for `says_0` and "s1" at 0.5, the first pair gets its `sentences[1]`; with 0.55 for
    // `says_0` it gets null, however sure the sentence is.
    const sentence = holds(says, gates.says) && pickedSentence(verdicts[`sent_${i}`], piece.sentences, gates.sentence)
    found[key] = sentence ? { pieceId: piece.pieceId, sentence } : null
  }
  return found
}
