import type { ActionEntry, Report, SiteRecord } from '../../core/siteRecords.ts'
import { renumbered } from '../../core/reports/draftFromMeeting.ts'
import type { ReportComposition } from '../../core/siteState.ts'
import { updateReportDraft } from '../store/reports/reportDrafts.ts'
import { isWorking } from './reportUnderWay.ts'

// What the coordinator changes in a composed draft.

/** In the tutorial every correction calls for a new review. A draft that is being issued takes none any more. */
function updateComposition(siteId: string, change: (composition: ReportComposition) => ReportComposition): void {
  updateReportDraft(siteId, ({ composition, tutorial }) => {
    if (!composition || (!tutorial && isWorking(siteId))) return {}
    const unreviewed = tutorial && { pdf: null, tutorial: { ...tutorial, reviewed: false, pdfOpened: false } }
    return { composition: change(composition), ...unreviewed }
  })
}

/** 0 for a number that was taken out of its field. */
export function updateNumber(site: SiteRecord, number: number): void {
  updateComposition(site.id, (composition) => renumbered(composition, site, number))
}

export function updateSummary(siteId: string, summary: string): void {
  updateReport(siteId, () => ({ summary }))
}

export function updateDecision(siteId: string, index: number, description: string): void {
  updateReport(siteId, ({ decisions }) => ({ decisions: decisions.with(index, { ...decisions[index], description }) }))
}

/** Why it was decided, as a model heard it. */
export function removeContext(siteId: string, index: number): void {
  updateReport(siteId, ({ decisions }) => {
    const { context: _, ...decision } = decisions[index]!
    return { decisions: decisions.with(index, decision) }
  })
}

export function removeDefect(siteId: string, index: number): void {
  updateReport(siteId, ({ defects }) => ({ defects: defects.toSpliced(index, 1) }))
}

export function removeBlocker(siteId: string, index: number): void {
  updateReport(siteId, ({ blockers = [] }) => ({ blockers: blockers.toSpliced(index, 1) }))
}

/** The meeting leaves an action as it is. */
export function removeNamedAgain(siteId: string, ref: string): void {
  updateComposition(siteId, (composition) => ({
    ...composition,
    postponed: composition.postponed.filter((again) => again.ref !== ref),
  }))
}

function updateReport(siteId: string, change: (report: Report) => Partial<Report>): void {
  updateComposition(siteId, (composition) => ({
    ...composition,
    report: { ...composition.report, ...change(composition.report) },
  }))
}

export type ActionChange = Partial<Pick<ActionEntry, 'description' | 'owner' | 'tradeCode' | 'deadline'>>

export function updateNewAction(siteId: string, ref: string, change: ActionChange): void {
  updateComposition(siteId, (composition) => ({
    ...composition,
    newActions: composition.newActions.map((action) => (action.ref === ref ? { ...action, ...change } : action)),
  }))
}

export function removeNewAction(siteId: string, ref: string): void {
  updateComposition(siteId, (composition) => ({
    ...composition,
    newActions: composition.newActions.filter((action) => action.ref !== ref),
  }))
}
