import type { ActionView } from '../siteRecords.ts'
import { delaysOf } from './postponedActions.ts'

interface RegisterStats {
  open: number
  late: number
  dueThisWeek: number
  closed: number
  /** The open actions whose deadline moved twice or more. */
  postponed: number
}

export function registerStats(register: readonly ActionView[]): RegisterStats {
  const count = (test: (action: ActionView) => boolean) => register.filter(test).length
  return {
    open: count((action) => action.status === 'open'),
    late: count((action) => action.urgency === 'late'),
    dueThisWeek: count((action) => action.urgency === 'due-this-week'),
    closed: count((action) => action.status === 'closed'),
    postponed: count((action) => action.status === 'open' && delaysOf(action).length >= 2),
  }
}

/** The number on the register's button in the side bar. */
export function registerBadge(register: readonly ActionView[]): number {
  return registerStats(register).late
}
