/*
 * Asks a judge up to three yes-or-no questions about each commitment and reads the answers back as
 * probabilities. The date and the action are only asked about where the commitment has them, and
 * the reader repeats those conditions. Places in the list tie the two halves together, so both
 * need the same commitments in the same order.
 */
import type { Commitment } from '../../../core/siteRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import { aboutEach, noul, probabilityOf } from './judgmentQuestions.ts'

// A second look at the commitments that a model has found in a piece.

/** How likely the piece states a commitment, its date, and that it is about the action that it names. */
export interface Verification {
  /**
   * Undefined when no usable verdict came back, which is not the same as a probability of 0.
   */
  stated?: number
  deadline?: number
  ref?: number
}

export function verificationJudgment(input: Judgment['state'] & { commitments: Commitment[] }): Judgment {
  // `aboutEach` leaves out a question that is false, and `!!` turns an empty or missing field into
  // just that. A second commitment with a date but no action yields `stated_1` and `deadline_1`,
  // without `ref_1`.
  const questions = aboutEach(input.commitments, ({ deadline, actionRef }) => ({
    'stated_{i}': noul(
      'Does `piece.text` state that `commitments[{i}]`.owner (the person, or the company they belong to per `stakeholders`) commits to, announces, or reports done what `commitments[{i}]`.description describes?',
      {
        true: 'The piece attributes that engagement to that person or their company, in substance',
        false:
          'The piece does not say it, attributes it to someone else, says the opposite, or the owner is only asking for it',
      },
    ),
    'deadline_{i}':
      !!deadline &&
      noul(
        'Does `piece.text` state, or clearly imply from `piece.date`, that the date `commitments[{i}]`.deadline is the date for `commitments[{i}]`.description?',
        {
          true: 'The piece gives that date, or a day name / relative day that resolves to it from the piece’s date',
          false: 'The piece gives another date, or no date for it',
        },
      ),
    'ref_{i}':
      !!actionRef &&
      noul('Is `commitments[{i}]`.actionRef the action in `register` that `commitments[{i}]`.description concerns?', {
        true: 'The description is about that register action’s work',
        false: 'It concerns another action, or no listed action',
      }),
  }))
  // The whole input becomes the state, because the questions also refer to its `piece`,
  // `stakeholders` and `register`.
  return { state: input, questions }
}

export function readVerification(verdicts: Verdicts, commitments: readonly Commitment[]): Verification[] {
  return commitments.map(({ deadline, actionRef }, i) => ({
    stated: probabilityOf(verdicts[`stated_${i}`]),
    deadline: deadline ? probabilityOf(verdicts[`deadline_${i}`]) : undefined,
    ref: actionRef ? probabilityOf(verdicts[`ref_${i}`]) : undefined,
  }))
}
