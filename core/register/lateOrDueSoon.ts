import type { ActionEntry, Urgency, ActionView, IsoDay } from '../siteRecords.ts'
import { daysFromToday, isValidIsoDate } from '../dates.ts'

/** An action as the register shows it on a given day. Its urgency is never stored: it changes overnight. */
export function deriveActionView(action: ActionEntry, today: IsoDay): ActionView {
  const daysRemaining = isValidIsoDate(action.deadline) ? daysFromToday(action.deadline!, today) : null
  return { ...action, urgency: urgencyOf(action.status, daysRemaining), daysRemaining }
}

/** What is late is due too. */
export function isDueWithinAWeek({ urgency }: Pick<ActionView, 'urgency'>): boolean {
  return urgency === 'late' || urgency === 'due-this-week'
}

function urgencyOf(status: ActionEntry['status'], daysRemaining: number | null): Urgency {
  if (status === 'closed') return 'closed'
  if (daysRemaining === null) return 'open'
  if (daysRemaining < 0) return 'late'
  return daysRemaining <= 7 ? 'due-this-week' : 'open'
}
