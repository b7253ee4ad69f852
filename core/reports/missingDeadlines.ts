import { isValidIsoDate } from '../dates.ts'
import type { ActionEntry } from '../siteRecords.ts'

/** The new actions that keep a report from being issued: no deadline, and nobody said that they need none. */
export function actionsWithoutDeadline(
  rows: readonly Pick<ActionEntry, 'ref' | 'deadline'>[],
  confirmed: ReadonlySet<string> = new Set(),
): string[] {
  return rows.filter(({ ref, deadline }) => !isCompleteDate(deadline) && !confirmed.has(ref)).map(({ ref }) => ref)
}

/** A real day, written whole. */
export function isCompleteDate(value: string | undefined): boolean {
  return value !== undefined && isValidIsoDate(value) === value
}
