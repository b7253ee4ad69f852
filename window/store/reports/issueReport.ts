import { carryOver, namedAgain, openedActions } from '../../../core/reports/updateRegister.ts'
import { reportMeta, reportPiece } from '../../../core/reportsAndMailsInFeed.ts'
import { sortFeed } from '../../../core/feedOrder.ts'
import type { Report, ReportRecipient } from '../../../core/siteRecords.ts'
import { deriveRegister } from '../../../core/register/register.ts'
import { reportSections } from '../../../core/reports/actionsInReport.ts'
import type { DraftSending, FrozenReportRef, ReportComposition, ReportDraft } from '../../../core/siteState.ts'
import { isNumberFree, type Numbering, numberingOf } from '../../../core/reports/reportNumbering.ts'
import { bridge } from '../bridge.ts'
import { time } from '../interfaceDates.ts'
import { activity, journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { stakeholderOfNew } from '../register/changeStakeholders.ts'
import { changeSite, type SiteFields } from '../site/changeSite.ts'
import { type DeskState, getState, set } from '../state.ts'
import { retiredOf } from '../siteContext.ts'
import { writeMorningAnew } from '../worksheets/dailyWorksheets.ts'
import { putOnTop } from './reportDrafts.ts'

/** How the open site's reports go on from its own and from those of its folder. */
function reportNumbering({ site, reports, pieces, filedReports }: NumberedSite = getState()): Numbering {
  const issued = reports.map(({ number }) => number)
  // The folder that a report lies in may say whose it is.
  const known = pieces.flatMap(({ kind, file, href }) =>
    kind === 'report' && file ? href?.split(/[\\/]/).slice(-2).join('/') || file : [],
  )
  return numberingOf(site.code, issued, [...known, ...filedReports])
}

type NumberedSite = Pick<DeskState, 'site' | 'reports' | 'pieces' | 'filedReports'>

/** Undefined where only the user can say it. */
export function nextReportNumber(state = getState()): number | undefined {
  return reportNumbering(state).next
}

/** Why a report cannot be issued under this number; empty when it can. */
export function numberWanting(number: number, state: NumberedSite = getState()): string {
  if (number === 0) return t('report.sheet.numberMissing')
  const numbering = reportNumbering(state)
  if (isNumberFree(numbering, number)) return ''
  const { next = number + 1, taken } = numbering
  const file = taken.get(number)
  return file ? t('report.sheet.numberInFolder', { file, next }) : t('report.sheet.numberPassed', { next })
}

/** The file that has the number before this one, which would have been ours. */
export function fileBefore(number: number, state: NumberedSite = getState()): string {
  const { last, taken } = reportNumbering(state)
  return (number - 1 > last && taken.get(number - 1)) || ''
}

/**
 * Looks up the reports of the open site that lie where its own do: these the dossier does not hold. Null while the folder's
 * share doesn't answer.
 */
export async function readFiledReports(): Promise<string[] | null> {
  const { site } = getState()
  const names = await bridge()
    .filedReports(site.id)
    .catch(() => null)
  if (names && getState().site.id === site.id) set((state) => void (state.filedReports = names), false)
  return names
}

interface IssueOptions {
  recipients: number
  /** Who they are. */
  people?: ReportRecipient[]
  integrityHash: string
}

/**
 * Writes a composed report into its own site, whichever is open: its actions into the register, the report itself with
 * the register that it froze, its piece, and who was told. One that is issued already is answered as it stands. Null on a
 * site that takes no change.
 */
export async function issueReport(composition: ReportComposition, options: IssueOptions): Promise<Report | null> {
  const { id, siteId } = composition.report
  let issued: Report | null = null
  const made = await changeSite(siteId, (site) => {
    const earlier = site.reports.find((report) => report.id === id && report.status === 'issued')
    issued = earlier ?? writeIssue(site, composition, options)
    // In the same write: after a crash between two, an issued report would be offered for correction.
    const draft = site.reportDraft
    if (draft?.phase === 'sheet' && draft.composition?.report.id === id) {
      site.reportDraft = { ...draft, ...issuedDraft(issued, options.recipients) }
    }
  })
  // The letters that the site has drafted this morning ask for an answer before the meeting that is over now.
  if (made && siteId === getState().site.id) void writeMorningAnew()
  return made ? issued : null
}

/** What a report's draft becomes at the issue: its PDF is still to make, and its mail is due. */
export function issuedDraft(report: Report, n: number): Partial<ReportDraft> {
  return { phase: 'issued', frozenReport: frozen(report), sending: { state: n > 0 ? 'due' : 'none', n } }
}

/** An issued report back on the screen that sends it. What is being prepared waits beneath; not a recording or a run. */
export function reopenIssue(report: Report): boolean {
  const { siteId, date, unsent } = report
  const doubt = { state: 'failed', n: 0, reason: t('store.mailEnd.perhapsSent'), perhapsSent: true } as const
  return putOnTop(siteId, { ...issuedDraft(report, 0), date, ...(unsent === 'perhaps' && { sending: doubt }) })
}

function frozen({ id, reference, number, language, signatory, operationIds }: Report): FrozenReportRef {
  return {
    id,
    reference,
    number,
    ...(language && { language }),
    ...(signatory && { signatory }),
    ...(operationIds?.length && { operationIds }),
  }
}

function writeIssue(
  site: SiteFields,
  composition: ReportComposition,
  { recipients, people, integrityHash }: IssueOptions,
): Report {
  const { report, newActions, postponed } = composition
  // Owner and trade may have been corrected since the draft found its stakeholders.
  const register = { actions: site.actions, retired: retiredOf(site) }
  const opened = openedActions(register, newActions).map(({ stakeholderId: _, ...action }) => {
    const stakeholder = stakeholderOfNew(site, action)
    return { ...action, ...(stakeholder && { stakeholderId: stakeholder.id }) }
  })
  const moved = namedAgain(site.actions, composition).filter(({ moves }) => moves)
  const reason = t('store.reason.carriedInMeeting')
  const known = carryOver(site.actions, composition, reason)
  const openedRefs = new Set(opened.map(({ ref }) => ref))
  site.actions = [...known.filter(({ ref }) => !openedRefs.has(ref)), ...opened]

  const derived = deriveRegister(site.actions, site.today)
  const issued: Report = {
    ...report,
    status: 'issued',
    diffusedAt: time(site.today),
    diffusionCount: recipients,
    ...(people && { recipients: people }),
    integrityHash,
    unsent: 'surely',
    frozenActions: reportSections(derived, report.number),
    frozenSheet: { firm: site.firm, site: site.site },
  }
  const { id, reference, title } = issued
  site.reports = [issued, ...site.reports.filter((other) => other.id !== id)]
  const described = reportPiece(issued, derived, issued.language ?? 'fr')
  // The meeting also spoke of actions that it left as they were.
  const refs = [...new Set([...described.refs, ...postponed.map(({ ref }) => ref)])]
  const piece = { ...described, refs, href: '' }
  site.pieces = sortFeed([piece, ...site.pieces.filter((other) => other.id !== id)])

  site.activity = [...site.activity]
  activity(
    { siteId: site.site.id, today: site.today, activity: site.activity },
    'report-issued',
    t(`store.activity.${toldAs(issued)}`, { reference }),
    t('store.activity.reportIssuedDetail', { count: recipients, title }),
  )
  journal(site, {
    kind: 'report',
    title: t(`store.journal.${toldAs(issued)}`, { reference }),
    link: { type: 'report', id },
    detail: [
      t('store.journal.openedCount', { count: newActions.length }),
      t('store.journal.postponedCount', { count: moved.length }),
      t('report.recipient', { count: recipients }),
    ].join(' · '),
    tools: ['Transcription', 'Extraction', 'PDF', 'Messagerie'],
  })
  return issued
}

function toldAs({ unsent }: Report): 'reportIssued' | 'reportUnsent' | 'reportPerhapsSent' {
  if (!unsent) return 'reportIssued'
  return unsent === 'surely' ? 'reportUnsent' : 'reportPerhapsSent'
}

/** Tells what became of a report's mail wherever the report is listed. */
export function tellSending(siteId: string, reportId: string, { state, perhapsSent }: DraftSending): void {
  const left = state === 'ok' || state === 'mail-client'
  const unsent = state === 'in-progress' || perhapsSent ? 'perhaps' : 'surely'
  void changeReport(siteId, reportId, ({ unsent: _, ...report }) => (left ? report : { ...report, unsent }))
}

/** Changes what is known of an issued report, never what was issued. */
export function changeReport(siteId: string, reportId: string, change: (report: Report) => Report): Promise<boolean> {
  return changeSite(siteId, (site) => {
    const before = site.reports.find(({ id }) => id === reportId)
    if (!before) return
    const report = change(before)
    site.reports = site.reports.map((one) => (one.id === reportId ? report : one))
    if (before.unsent === report.unsent && before.diffusionCount === report.diffusionCount) return
    const { reference } = report
    const [told, meta] = [toldAs(report), reportMeta(report, report.language ?? 'fr')]
    site.pieces = site.pieces.map((piece) => (piece.id === reportId ? { ...piece, meta } : piece))
    site.activity = site.activity.map((entry) => {
      const isIssue = entry.kind === 'report-issued' && entry.label.includes(reference)
      return isIssue ? { ...entry, label: t(`store.activity.${told}`, { reference }) } : entry
    })
    site.journal = site.journal.map((entry) => {
      const isIssue = entry.kind === 'report' && entry.link?.type === 'report' && entry.link.id === reportId
      return isIssue ? { ...entry, title: t(`store.journal.${told}`, { reference }) } : entry
    })
  })
}
