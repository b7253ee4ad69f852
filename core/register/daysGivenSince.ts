// Which days an action was given since something was said or written, in a meeting or between two.

import type { ActionEntry, IsoDay, Moment, Postponement, Report } from '../siteRecords.ts'
import { dayAfter } from './register.ts'

/** Whether an action has that day, or had it at some time since a moment. */
export function hadDaySince(
  action: ActionEntry,
  day: IsoDay,
  since: IsoDay | Moment,
  reports: readonly Report[],
): boolean {
  const isSince = ({ at, report, afterReport }: Postponement) =>
    isLater(at ?? (afterReport ? undefined : dayOf(report, reports)), since)
  return action.deadline === day || action.postponements.some((one) => one.previousDeadline === day && isSince(one))
}

/** Whether a meeting has set the action's day since, be it to the one that it had. */
export function meetingSetDay(action: ActionEntry, since: IsoDay | Moment, reports: readonly Report[]): boolean {
  return meetingsOn(action, reports).some(({ date }) => isLater(date, since))
}

/** The issued reports that gave the action a day, be it the one that it had. */
export function meetingsOn(action: ActionEntry, reports: readonly Report[]): Report[] {
  const moves = action.postponements.filter(
    ({ previousDeadline, afterReport }, i) => !afterReport && dayAfter(action, i) !== previousDeadline,
  )
  if (moves.length === 0 && !action.dayNamedInReport) return []
  const numbers = new Set([...moves.map(({ report }) => report), action.dayNamedInReport])
  return reports.filter(({ number, status }) => status !== 'draft' && numbers.has(number))
}

/** The last time that the register moved an action's day since something was written. */
export function movedSince(action: ActionEntry, written: Moment, reports: readonly Report[]): Postponement | undefined {
  const issuedAt = (number: number) => reports.find((report) => report.number === number)?.diffusedAt
  return action.postponements.findLast(
    ({ at, afterReport, report }) => (at ?? (afterReport ? undefined : issuedAt(report)) ?? '') > written,
  )
}

function dayOf(number: number | undefined, reports: readonly Report[]): IsoDay | undefined {
  return reports.find((report) => report.number === number && report.status !== 'draft')?.date
}

/** Of two on one day, of which one has no time, neither is later. */
export function isLater(one: IsoDay | Moment | undefined, other: IsoDay | Moment): boolean {
  if (!one) return false
  const length = Math.min(one.length, other.length)
  return one.slice(0, length) > other.slice(0, length)
}
