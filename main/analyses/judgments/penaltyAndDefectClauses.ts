/*
 * Asks a judge to point at sentences in contracts: the delay penalty, either among the passages of
 * one long contract or in each of several contracts, and the clause that covers each defect.
 * Options and question keys are built from array positions, and the readers rebuild them from the
 * arrays they are given. A reader must therefore receive the same contracts, passages or defects,
 * in the same order, as the builder did.
 */
import type { JudgedSentence } from '../../../core/worksheetRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import { aboutEach, choice, chosen, entryCriteria, pickedSentence, sentenceCriteria } from './judgmentQuestions.ts'

// What the contracts say: the penalty for delay, and the clause that covers a defect.

interface LongContract {
  pieceId: string
  /**
   * Each passage is a list of sentences, and it is the passage as a whole that can be picked.
   */
  passages: string[][]
}

export interface Contract {
  pieceId: string
  sentences: string[]
}

interface JudgedDefect {
  id: string
  description: string
  location: string
  trade: string
}

export function penaltyPassageJudgment({ pieceId, passages }: LongContract): Judgment {
  const options = passages.map((_, i) => `p${i}`)
  const passage = choice(
    'Which entry of `contract.passages` (`passages[i].text` ↔ option `pi`) states the contractual penalty for late completion or late delivery — the clause itself, with its rate or amount, not a mention of penalties elsewhere? « none » when no listed passage states such a penalty.',
    entryCriteria(options, 'No listed passage states a penalty for delay'),
  )
  // The sentences are joined for the judge, and the index is written out so that passage 2 can be
  // matched to option `p2`.
  const shown = passages.map((sentences, index) => ({ index, text: sentences.join(' ') }))
  return { state: { contract: { pieceId, passages: shown } }, questions: { passage } }
}

/**
 * Picks from the original `passages`, so the result is a list of sentences and not the joined text
 * that the judge saw.
 */
export function readPenaltyPassage(verdicts: Verdicts, { passages }: LongContract, gate = 0.5): string[] | null {
  return pickedSentence(verdicts.passage, passages, gate)
}

export function penaltiesJudgment(contracts: Contract[]): Judgment {
  const questions = aboutEach(contracts, ({ sentences }) => ({
    'c{i}': choice(
      'Which entry of `contracts[{i}].sentences` (`sentences[j]` ↔ option `sj`) states the contractual penalty for late completion or late delivery? « none » when the contract states no such penalty in the listed sentences.',
      sentenceCriteria(sentences),
    ),
  }))
  return { state: { contracts }, questions }
}

export function readPenalties(verdicts: Verdicts, contracts: Contract[], gate = 0.6): Record<string, string | null> {
  // Question `c0` belongs to the first contract, and so on by position. The result is keyed by
  // `pieceId`, so of two contracts with the same id the later one wins.
  return Object.fromEntries(
    contracts.map(({ pieceId, sentences }, i) => [pieceId, pickedSentence(verdicts[`c${i}`], sentences, gate)]),
  )
}

export function defectContractsJudgment(defects: JudgedDefect[], contracts: Contract[]): Judgment {
  // The option list does not depend on the defect, so it is computed once and shared by all the
  // `d{i}` questions.
  const clauses = entryCriteria([...clausesOf(contracts).keys()], 'No listed clause covers it')
  const questions = aboutEach(defects, () => ({
    'd{i}': choice(
      'Which contract clause covers the réserve `defects[{i}]` — `contracts[k].sentences[j]` ↔ option `cksj` — the clause that sets what the work must be or what happens when it is not?',
      clauses,
    ),
  }))
  return { state: { defects, contracts }, questions }
}

export function readDefectContracts(verdicts: Verdicts, defects: JudgedDefect[], contracts: Contract[], gate = 0.6) {
  const clauses = clausesOf(contracts)
  const found: Record<string, JudgedSentence | null> = {}
  for (const [i, { id }] of defects.entries()) {
    const verdict = verdicts[`d${i}`]
    // A defect without a verdict gets no entry at all, while one whose verdict selects no listed
    // clause gets null.
    if (verdict) found[id] = clauses.get(chosen(verdict, gate) ?? '') ?? null
  }
  return found
}

/** Every sentence of the contracts, by its option. */
function clausesOf(contracts: Contract[]): Map<string, JudgedSentence> {
  // The second sentence of the first contract has the key `c0s1`. Both the question and its reader
  // take their keys from here, so a change of format stays consistent between them, but the
  // question's wording also describes it.
  return new Map(
    contracts.flatMap(({ pieceId, sentences }, k) =>
      sentences.map((sentence, j) => [`c${k}s${j}`, { pieceId, sentence }] as const),
    ),
  )
}
