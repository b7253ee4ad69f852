/*
 * Asks which open action updates the schedule and, if there is a report summary, whether it
 * mentions delay penalties, then turns both verdicts into register facts.
 */
import type { JudgedFacts } from '../../../core/worksheetRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import { choice, chosen, holds, type JudgedAction, noul, refCriteria } from './judgmentQuestions.ts'

// Which open action updates the schedule, and whether the last report speaks of penalties.

export function registerJudgment(actions: JudgedAction[], summary: string | null): Judgment {
  return {
    state: { open_actions: actions, last_report_summary: summary },
    questions: {
      schedule: choice(
        'Which of `open_actions` is about updating the planning / schedule (a new index of the planning, integrating a delay into it)?',
        refCriteria(actions),
      ),
      ...(summary && {
        penalties: noul('Does `last_report_summary` mention contractual penalties (pénalités) for delay?'),
      }),
    },
  }
}

/**
 * `basePenalties` is left out when there is no `penalties` verdict, as when the summary was null
 * or empty. Its absence means that the question went unanswered, which differs from false.
 */
export function readRegisterFacts(
  { schedule, penalties }: Verdicts,
  gate = 0.6,
): Pick<JudgedFacts, 'scheduleUpdateRef' | 'basePenalties'> {
  return { scheduleUpdateRef: chosen(schedule, gate), ...(penalties && { basePenalties: holds(penalties) }) }
}
