import type { ActionView, FrozenActions } from '../siteRecords.ts'
import { sortOpen } from '../register/register.ts'

/** The register as a report freezes it: what it opened, and what it carries over from earlier reports. */
export function reportSections(register: readonly ActionView[], reportNumber: number): FrozenActions {
  return {
    opened: register.filter((action) => action.openedInReport === reportNumber),
    carriedOver: sortOpen(register).filter((action) => action.openedInReport < reportNumber),
  }
}
