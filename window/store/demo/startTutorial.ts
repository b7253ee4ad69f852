/*
 * Covers both ends of a tutorial: creating and opening its site with a fresh report draft, and
 * later turning the composed report into an example. The progress kept in the draft's tutorial
 * field links the two, since its prepared flag decides how the example is labelled.
 */
import { refuse } from '../../../core/failureCodes.ts'
import type { Report } from '../../../core/siteRecords.ts'
import { deriveRegister } from '../../../core/register/register.ts'
import { reportSections } from '../../../core/reports/actionsInReport.ts'
import type { ReportComposition } from '../../../core/siteState.ts'
import { bridge } from '../bridge.ts'
import { openReportDraft, updateReportDraft } from '../reports/reportDrafts.ts'
import { persistNow } from '../autosave.ts'
import { isTutorial } from '../site/catalogEntry.ts'
import { loadSite } from '../opening/loadSite.ts'
import { getState, set } from '../state.ts'
import { addToCatalog } from '../site/siteCatalog.ts'

/** Creates a tutorial site, opens it and begins its report. */
export async function newTutorial(): Promise<void> {
  const entry = await bridge().createTutorial()
  // The browser's fallback bridge answers null here, which becomes a refusal before the catalog
  // changes.
  if (!entry) refuse('native_required')
  addToCatalog(entry)
  await loadSite(entry.id)
  // Another site was opened meanwhile.
  if (getState().site.id !== entry.id) return
  // The draft has to exist before the tutorial's progress can be written into it, and both are
  // there when the state is saved.
  openReportDraft()
  updateReportDraft(entry.id, {
    tutorial: { sourceOpened: false, prepared: false, reviewed: false, pdfOpened: false },
  })
  await persistNow()
}

/** Keeps the tutorial's report as an example: the register, the dossier and the journal stay as they are. */
export function saveTutorialReport(composition: ReportComposition, integrityHash: string): Report {
  const { site, firm, frozen, today, reportDraft } = getState()
  if (frozen || !isTutorial(getState())) refuse('tutorial_required')
  // Without a member matching the site's coordinator, the firm's first member signs; with no
  // members at all, name and title are empty.
  const coordinator = firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
  const report: Report = {
    ...composition.report,
    signatory: composition.report.signatory ?? { name: coordinator?.name ?? '', title: coordinator?.role ?? '' },
    example: reportDraft?.tutorial?.prepared ? 'prepared' : 'generated',
    status: 'draft',
    integrityHash,
    frozenActions: reportSections(deriveRegister(composition.newActions, today), composition.report.number),
  }
  set((state) => {
    // Saving again under the same id replaces the earlier example and moves it to the front.
    state.reports = [report, ...state.reports.filter(({ id }) => id !== report.id)]
  })
  return report
}
