import type { ActivityEntry, ActivityKind, IsoDay, JournalEntry } from '../../core/siteRecords.ts'
import { time } from './interfaceDates.ts'
import { type DeskState, set } from './state.ts'

// The site's two feeds: its journal tells what the application did, its activity what became of the register.

/** Writes what the application did on top of the site's journal. Part of a write. */
export function journal(
  state: Pick<DeskState, 'journal' | 'seq' | 'today'>,
  entry: Omit<JournalEntry, 'id' | 'date'>,
): void {
  state.journal = [{ id: `j-${state.seq}`, date: time(state.today), ...entry }, ...state.journal]
  state.seq += 1
}

export function log(entry: Omit<JournalEntry, 'id' | 'date'>): void {
  set((state) => journal(state, entry))
}

/** Adds a line on top of the site's activity feed. */
export function activity(
  context: { siteId: string; today: IsoDay; activity: ActivityEntry[] },
  kind: ActivityKind,
  label: string,
  meta: string,
): void {
  context.activity.unshift({
    id: `act-${Date.now().toString(36)}-${context.activity.length}`,
    siteId: context.siteId,
    kind,
    date: time(context.today),
    label,
    meta,
  })
}
