import { PERSISTED, type SiteState, STATE_VERSION } from '../../../core/siteState.ts'
import { normalizeReportDraft } from '../reports/reportDrafts.ts'
import type { DeskState } from '../state.ts'
import { hasOlderLists, olderLists } from '../older/olderLists.ts'

/** The state of a site read back from its document. One of another version stays closed: the site opens read-only. */
export function restore(base: DeskState, saved: SiteState | null, demo: boolean): DeskState {
  if (!saved) return base
  if (typeof saved.version !== 'number' || saved.version > STATE_VERSION) return { ...base, frozen: 'newer' }
  if (saved.version < STATE_VERSION) return { ...base, frozen: 'older' }
  const fields = Object.fromEntries(PERSISTED.filter((key) => key in saved).map((key) => [key, saved[key]]))
  return {
    ...base,
    ...fields,
    kindPending: Array.isArray(saved.kindPending) ? saved.kindPending : [],
    ...(hasOlderLists(saved) && olderLists(saved)),
    reportDraft: normalizeReportDraft(saved.reportDraft ?? null),
    // A real site lives on today's date, the demonstration on the one it was left at.
    today: demo ? saved.today : base.today,
    settings: { ...base.settings, localFolder: saved.localFolder ?? null },
  }
}
