import { addDaysIso } from '../../../core/dates.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { type Reminder, remindersOf } from '../../../core/worksheets/remindersOf.ts'
import type { DeskState } from '../state.ts'

/** So many days a firm has to answer before it is written to again. */
const DAYS_TO_ANSWER = 6

/** The letters that have left, the newest first, so that each list of worksheets is looked through once. */
const letters = new WeakMap<Worksheet[], Reminder[]>()

/** The last letter to the same firm about one of the same actions that left, or may have, in the days before. */
export function earlierReminder(
  { today, worksheets }: Pick<DeskState, 'today' | 'worksheets'>,
  about: Reminder,
): Reminder | undefined {
  const sent =
    letters.get(worksheets) ??
    remindersOf(worksheets)
      .filter(({ sentAt }) => sentAt)
      .sort((one, other) => (one.sentAt! > other.sentAt! ? -1 : 1))
  letters.set(worksheets, sent)
  const since = addDaysIso(today, -DAYS_TO_ANSWER)
  return sent.find(
    ({ sentAt, company, to, refs }) =>
      sentAt! >= since &&
      (nameKey(company) === nameKey(about.company) || (to !== '' && to === about.to)) &&
      refs.some((ref) => about.refs.includes(ref)),
  )
}
