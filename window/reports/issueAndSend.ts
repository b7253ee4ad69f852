import { reportFile } from '../../core/siteFolderNames.ts'
import type { ReportPrintRequest } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { withoutEmptied } from '../../core/reports/draftFromMeeting.ts'
import { actionsWithoutDeadline, isCompleteDate } from '../../core/reports/missingDeadlines.ts'
import type { Report } from '../../core/siteRecords.ts'
import type { ReportComposition, ReportDraft } from '../../core/siteState.ts'
import { bridge } from '../store/bridge.ts'
import { saveTutorialReport } from '../store/demo/startTutorial.ts'
import { t } from '../store/interfaceLanguage.ts'
import { stayOpenFor } from '../store/reports/keepFromQuitting.ts'
import { readReportDraft, updateReportDraft } from '../store/reports/reportDrafts.ts'
import {
  changeReport,
  issuedDraft,
  issueReport,
  numberWanting,
  readFiledReports,
  reopenIssue,
} from '../store/reports/issueReport.ts'
import { recipientsAgain, reportRecipients } from '../store/reports/reportRecipients.ts'
import { persistNow } from '../store/autosave.ts'
import { refsHeldBack } from '../store/register/furtherLists.ts'
import { isTutorial } from '../store/site/catalogEntry.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { inEitherLanguage } from '../store/inEitherLanguage.ts'
import { announceIssued } from './inviteAfterFirstReport.ts'
import { printReason } from './explainReportFailure.ts'
import { type Dispatch, dispatchOf, hasLeft, send } from './reportMail.ts'
import { signed } from './reportSignature.ts'
import { oneAtATime } from './reportUnderWay.ts'

// The register moves first; PDF and mail follow, and each can be tried again. Nothing is rolled back.

/** Issues the open site's draft to the people whom the sheet showed. `undated` are the new actions that need no deadline. */
export async function issue(undated: ReadonlySet<string>, recipients = reportRecipients()): Promise<void> {
  const state = getState()
  const { reportDraft: draft } = state
  if (draft?.phase !== 'sheet' || !draft.composition || isTutorial(state)) return
  if (refsHeldBack(state).size > 0) return toast(t('report.toast.notIssued'), t('register.lists.sayFirst'))
  const composition = signed(withoutEmptied(draft.composition), state)
  if (!isCompleteDate(composition.report.date) || actionsWithoutDeadline(composition.newActions, undated).length > 0)
    return
  const dispatch = dispatchOf(draft.id, recipients)
  await oneAtATime(dispatch.siteId, async () => {
    // A colleague who works on the same folder may have issued that number while this draft was being corrected.
    const filedReports = await stayOpenFor(readFiledReports())
    if (!filedReports) return toast(t('report.toast.notIssued'), t('report.reason.noFolder'))
    const wanting = numberWanting(composition.report.number, { ...state, filedReports })
    if (wanting) return toast(t('report.toast.notIssued'), wanting)
    const n = recipients.length
    const options = { recipients: n, people: dispatch.recipients, integrityHash: await fingerprintOf(composition) }
    const report = await issueReport(composition, options).catch(() => null)
    if (!report) return toast(t('report.toast.notIssued'), t('report.reason.notSaved'))
    write(dispatch, issuedDraft(report, n))
    const pdf = await producePdf(dispatch, report)
    await announce(dispatch, report, pdf, await send(dispatch, report, pdf))
  })
}

export function retryPdf(): Promise<void> {
  return retry(async (dispatch, report, { sending }) => {
    const pdf = await producePdf(dispatch, report)
    if (pdf && inEitherLanguage('report.gate.pdfMissing').includes(sending.reason ?? '')) {
      write(dispatch, { sending: { ...sending, reason: t('report.gate.pdfWasMissing') } })
    }
    await announce(dispatch, report, pdf, hasLeft(sending))
  })
}

export function retrySend(): Promise<void> {
  return retry(async (dispatch, issued, draft) => {
    if (hasLeft(draft.sending)) return
    const { recipients } = dispatch
    // The paper says to how many it goes. As long as none has left, it can still be made to.
    const others = issued.unsent === 'surely' && recipients.length !== issued.diffusionCount
    const report = others ? { ...issued, recipients, diffusionCount: recipients.length } : issued
    if (others) await changeReport(dispatch.siteId, issued.id, () => report)
    // What lies under its name may be a colleague's by now.
    const pdf = await producePdf(dispatch, report)
    await announce(dispatch, report, pdf, await send(dispatch, report, pdf))
  })
}

/** Takes an issued report that was not sent back to the screen that sends it, and makes its PDF. */
export function reopen(report: Report): boolean {
  const opened = reopenIssue(report)
  if (opened) void retryPdf()
  return opened
}

async function retry(step: (dispatch: Dispatch, report: Report, draft: ReportDraft) => Promise<void>): Promise<void> {
  const { reportDraft: draft, reports } = getState()
  const report = reports.find(({ id }) => id === draft?.frozenReport?.id)
  if (!draft || !report) return
  const dispatch = dispatchOf(draft.id, recipientsAgain(report))
  await oneAtATime(dispatch.siteId, () => step(dispatch, report, draft))
}

async function producePdf(dispatch: Dispatch, report: Report): Promise<string | null> {
  write(dispatch, { pdfError: null })
  try {
    const pdf = await print(dispatch, report)
    write(dispatch, { pdf })
    toast(t('report.toast.pdfSaved'), reportFile(report.reference), 'ok')
    return pdf
  } catch (error) {
    write(dispatch, { pdfError: printReason(error) })
    toast(t('report.toast.pdfFailed'), printReason(error))
    return null
  }
}

async function print({ siteId, dir }: Dispatch, report: Report): Promise<string> {
  if (!dir || !bridge().native) refuse('chemin_non_autorise')
  const { id: reportId, reference, language: locale = 'fr', operationIds } = report
  const request: ReportPrintRequest = { siteId, reportId, dir, reference, locale }
  // The page that prints reads what is stored.
  await persistNow()
  return bridge().printReport({ ...request, ...(operationIds?.length && { operationIds }) })
}

/** A report counts from the moment when its PDF is filed and its mail has left. */
async function announce({ siteId, dir }: Dispatch, report: Report, pdf: string | null, left: boolean): Promise<void> {
  if (dir && pdf && left) await announceIssued({ siteId, reportId: report.id, dir })
}

/** The tutorial's report is printed as an example: nothing is issued, sent or counted. */
export async function exportExample(): Promise<void> {
  const { reportDraft: draft } = getState()
  if (!draft?.composition || !draft.tutorial?.reviewed) return
  const { composition } = draft
  const dispatch = dispatchOf(draft.id, [])
  await oneAtATime(dispatch.siteId, async () => {
    try {
      const example = withoutEmptied(composition)
      const integrityHash = await fingerprintOf(example)
      if (getState().site.id !== dispatch.siteId) return
      const pdf = await print(dispatch, saveTutorialReport(example, integrityHash))
      const now = readReportDraft(dispatch.siteId)
      if (now?.composition === composition && now.tutorial?.reviewed) write(dispatch, { pdf, pdfError: null })
      toast(t('report.toast.pdfSaved'), t('tutorial.pdfHint'), 'ok')
    } catch (error) {
      toast(t('report.toast.pdfFailed'), printReason(error))
    }
  })
}

/** The two ends of the composition's SHA-256 digest: "4f2a…9c1e". */
async function fingerprintOf({ report, newActions, postponed }: ReportComposition): Promise<string> {
  const text = new TextEncoder().encode(JSON.stringify({ report, newActions, postponed }))
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', text))
  const hex = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('')
  return `${hex.slice(0, 4)}…${hex.slice(-4)}`
}

function write({ siteId, draftId }: Dispatch, patch: Partial<ReportDraft>): void {
  updateReportDraft(siteId, patch, draftId)
}
