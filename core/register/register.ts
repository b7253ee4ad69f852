// The register as it stands on a given day, and in which reports its actions moved.

import type { ActionEntry, ActionView, IsoDay, Report } from '../siteRecords.ts'
import { deriveActionView } from './lateOrDueSoon.ts'
import type { Deadlines } from './postponedActions.ts'

export function deriveRegister(actions: readonly ActionEntry[], today: IsoDay): ActionView[] {
  return actions.map((action) => deriveActionView(action, today))
}

/** The most overdue first, the undated last. */
export function compareByDeadline(a: ActionView, b: ActionView): number {
  if (a.daysRemaining === null || b.daysRemaining === null) {
    return Number(a.daysRemaining === null) - Number(b.daysRemaining === null)
  }
  return a.daysRemaining - b.daysRemaining
}

export function sortOpen(register: readonly ActionView[]): ActionView[] {
  return register.filter((action) => action.status === 'open').sort(compareByDeadline)
}

/** When an action moved, counted in reports: 5 is the meeting of report 5, and 5.5 any time between it and the next. */
export function movesOf(action: ActionEntry): { opened: number; closed: number | undefined; postponed: number[] } {
  const when = (report: number, after?: true) => report + (after ? 0.5 : 0)
  const { importedAfterReport } = action
  return {
    opened: importedAfterReport
      ? when(importedAfterReport, true)
      : when(action.openedInReport, action.openedAfterReport),
    closed: action.status === 'closed' ? when(action.closedInReport ?? 0, action.closedAfterReport) : undefined,
    postponed: action.postponements.map(({ report, afterReport }) => when(report, afterReport)),
  }
}

/** The day that an action had after one of its postponements. */
export function dayAfter({ deadline, postponements }: Deadlines, postponement: number): IsoDay | undefined {
  const next = postponements[postponement + 1]
  return next ? next.previousDeadline : deadline
}

/** The report in which a move can be read; 0 for one that was made between two meetings. */
export function reportThatSays(report = 0, afterReport?: true): number {
  return afterReport ? 0 : report
}

/** The actions that a report opened, closed or postponed. */
export function reportRefs({ number }: Pick<Report, 'number'>, register: readonly ActionView[]): string[] {
  return register
    .filter(
      (action) =>
        action.openedInReport === number ||
        action.closedInReport === number ||
        action.postponements.some((postponement) => postponement.report === number),
    )
    .map((action) => action.ref)
}
