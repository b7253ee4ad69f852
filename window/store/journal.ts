import type { ActionEntry, ActivityEntry, IsoDay, JournalEntry, Stakeholder } from '../../core/records.ts'
import { time } from '../../core/register/register.ts'
import type { WorksheetContext } from '../../core/worksheetRecords.ts'
import { documentLanguage } from './language.ts'
import { type DeskState, registerOf, set } from './state.ts'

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

/** What an edit of the register works on. */
export interface RegisterContext {
  siteId: string
  today: IsoDay
  /** The number of the last issued report, 0 when there is none. */
  lastReport: number
  /** The edit is what that report's meeting decided. */
  inMeeting?: true
  actions: ActionEntry[]
  stakeholders: Stakeholder[]
  activity: ActivityEntry[]
}

/** Gives the state lists of its own and hands them out, so that an edit may add to them. Part of a write. */
export function registerCtx(state: DeskState): RegisterContext {
  const lists = {
    actions: [...state.actions],
    stakeholders: [...state.stakeholders],
    activity: [...state.activity],
  }
  Object.assign(state, lists)
  const issued = state.reports.filter((report) => report.status !== 'draft').map((report) => report.number)
  return { siteId: state.site.id, today: state.today, lastReport: Math.max(0, ...issued), ...lists }
}

/** What the worksheet builders read of the site. */
export function context(state: DeskState): WorksheetContext {
  const { site, firm, today, pieces, reports, emails, stakeholders, teams } = state
  return {
    language: documentLanguage(state.settings),
    site,
    firm,
    today,
    pieces,
    register: registerOf(state),
    reports,
    emails,
    stakeholders,
    teams,
    processed: new Set(state.commitmentsProcessed),
  }
}

/** PH-13 after PH-07 and PH-12. */
export function nextRef(state: Pick<DeskState, 'pieces'>, tag: string): string {
  const numbers = state.pieces
    .filter((piece) => piece.ref.startsWith(`${tag}-`))
    .map((piece) => Number.parseInt(piece.ref.slice(tag.length + 1), 10) || 0)
  return `${tag}-${String(Math.max(0, ...numbers) + 1).padStart(2, '0')}`
}

/** The references of the site's actions; none while it has no register, so that any reference counts. */
export function knownRefs(state: Pick<DeskState, 'actions'>): string[] | undefined {
  return state.actions.length > 0 ? state.actions.map((action) => action.ref) : undefined
}
