import type { ActionEntry, Urgency, ActionView } from '../siteRecords.ts'

export function urgencyOf(status: ActionEntry['status'], daysRemaining: number | null): Urgency {
  if (status === 'closed') return 'closed'
  if (daysRemaining === null) return 'open'
  if (daysRemaining < 0) return 'late'
  return daysRemaining <= 7 ? 'due-this-week' : 'open'
}

/** What is late is due too. */
export function isDueWithinAWeek({ urgency }: Pick<ActionView, 'urgency'>): boolean {
  return urgency === 'late' || urgency === 'due-this-week'
}
