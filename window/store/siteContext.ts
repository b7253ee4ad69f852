import { offTopicIn, withoutOffTopic } from '../../core/offTopicMails.ts'
import type { ActionEntry, ActivityEntry, IsoDay, Piece } from '../../core/siteRecords.ts'
import type { WorksheetContext } from '../../core/worksheetRecords.ts'
import { documentLanguage } from './interfaceLanguage.ts'
import { type DeskState, registerOf } from './state.ts'

// What an edit of the register, a worksheet and a new piece are told of the open site.

/** What an edit of the register works on. */
export interface RegisterContext {
  siteId: string
  today: IsoDay
  lastReport: number
  /** The edit is what that report's meeting decided. */
  inMeeting?: true
  actions: ActionEntry[]
  /** Of lists that were taken out. Their numbers aren't given again. */
  retired: readonly ActionEntry[]
  activity: ActivityEntry[]
}

/** The actions of lists that were taken out. Their numbers aren't given again. */
export function retiredOf({ folderLists }: Pick<DeskState, 'folderLists'>): ActionEntry[] {
  return folderLists.flatMap(({ removed = [] }) => removed)
}

/** Gives the state lists of its own and hands them out, so that an edit may add to them. Part of a write. */
export function registerCtx(state: DeskState): RegisterContext {
  const lists = {
    actions: [...state.actions],
    activity: [...state.activity],
  }
  Object.assign(state, lists)
  return {
    siteId: state.site.id,
    today: state.today,
    lastReport: lastReport(state),
    retired: retiredOf(state),
    ...lists,
  }
}

/** The number of the last issued report, 0 when there is none. */
export function lastReport({ reports }: Pick<DeskState, 'reports'>): number {
  return Math.max(0, ...reports.filter(({ status }) => status !== 'draft').map(({ number }) => number))
}

/** What the worksheet builders read of the site. */
export function context(state: DeskState): WorksheetContext {
  const { site, firm, today, pieces, reports, emails, stakeholders, teams } = state
  return withoutOffTopic({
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
  })
}

/** The mails of the open site that are about something else, and what came with them: no model is asked about them. */
export function offTopicOf({ pieces, site }: Pick<DeskState, 'pieces' | 'site'>): Set<Piece> {
  return new Set(offTopicIn({ pieces, site }))
}

/** The references of the site's actions; none while it has no register, so that any reference counts. */
export function knownRefs(state: Pick<DeskState, 'actions'>): string[] | undefined {
  return state.actions.length > 0 ? state.actions.map((action) => action.ref) : undefined
}
