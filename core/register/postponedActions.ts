import type { Postponement, ActionEntry } from '../siteRecords.ts'

export type Deadlines = Pick<ActionEntry, 'deadline' | 'postponements'>

/**
 * The postponements that put a deadline off. The register also counts the first day of an undated action as one, and in
 * what earlier versions stored a day that a meeting only confirmed.
 */
export function delaysOf({ deadline, postponements }: Deadlines): Postponement[] {
  const days = [...postponements.map(({ previousDeadline }) => previousDeadline), deadline]
  return postponements.filter(({ previousDeadline }, i) => {
    // A day that was taken away is put off once there is another one.
    const next = days.slice(i + 1).find(Boolean)
    return previousDeadline !== undefined && next !== undefined && next > previousDeadline
  })
}

/** Whether an action still has the day that it had missed before its firm took it over. */
export function isTakenOverLate({ deadline, takenOverLate }: ActionEntry): boolean {
  return takenOverLate !== undefined && takenOverLate === deadline
}

/** The delays that the firm in charge answers for. */
export function theirDelaysOf(action: ActionEntry): Postponement[] {
  const { takenOver, postponements } = action
  const theirs = new Set(postponements.slice(takenOver?.postponed))
  return isTakenOverLate(action) ? [] : delaysOf(action).filter((delay) => theirs.has(delay))
}
