import { nameKey } from '../../../core/register/firmInCharge.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import type { DeskState } from '../state.ts'
import { type Reminder, remindersOf } from './reminderDelivery.ts'

/** The letters that have left, so that each list of worksheets is looked through once. */
const letters = new WeakMap<Worksheet[], Reminder[]>()

/** The letter to the same firm about one of the same actions that left earlier today, or may have. */
export function leftToday(
  { today, worksheets }: Pick<DeskState, 'today' | 'worksheets'>,
  about: Reminder,
): Reminder | undefined {
  const sent = letters.get(worksheets) ?? remindersOf(worksheets).filter(({ sentAt }) => sentAt)
  letters.set(worksheets, sent)
  return sent.find(
    ({ sentAt, company, to, refs }) =>
      sentAt!.startsWith(today) &&
      (nameKey(company) === nameKey(about.company) || (to !== '' && to === about.to)) &&
      refs.some((ref) => about.refs.includes(ref)),
  )
}
