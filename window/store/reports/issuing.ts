import { carryOver, namedAgain, openedActions } from '../../../core/reports/composition.ts'
import { peopleCalled, stakeholderInCharge, stakeholderSpokenOf } from '../../../core/register/owners.ts'
import { reportPiece, sortFeed } from '../../../core/pieces.ts'
import type { Report, ReportRecipient } from '../../../core/records.ts'
import { deriveRegister, reportSections } from '../../../core/register/register.ts'
import type { FrozenReportRef, ReportComposition, ReportDraft } from '../../../core/siteState.ts'
import { time } from '../days.ts'
import { activity, journal } from '../journal.ts'
import { t } from '../language.ts'
import { stakeholderFor } from '../register/stakeholders.ts'
import { changeSite, type SiteFields } from '../site/changeSite.ts'
import { getState } from '../state.ts'

export function nextReportNumber(): number {
  return Math.max(0, ...getState().reports.map((report) => report.number)) + 1
}

export interface IssueOptions {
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
  return made ? issued : null
}

/** What a report's draft becomes at the issue: its PDF is still to make, and its mail is due. */
export function issuedDraft(report: Report, n: number): Partial<ReportDraft> {
  return { phase: 'issued', frozenReport: frozen(report), sending: { state: n > 0 ? 'due' : 'none', n } }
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
  { report, newActions, postponed }: ReportComposition,
  { recipients, people, integrityHash }: IssueOptions,
): Report {
  // Owner and trade may have been corrected since the draft found its stakeholders.
  const opened = openedActions(site.actions, newActions).map(({ stakeholderId: _, ...action }) => {
    const { owner, tradeCode } = action
    const spokenOf = stakeholderSpokenOf(site.stakeholders, owner, tradeCode)
    // One of several who are called so is nobody in particular, and no new firm.
    if (!spokenOf && peopleCalled(site.stakeholders, owner).length > 1) return { ...action, stakeholderId: '' }
    const stakeholder =
      spokenOf ?? stakeholderFor(site, owner, tradeCode) ?? stakeholderInCharge(site.stakeholders, action)
    return { ...action, ...(stakeholder && { stakeholderId: stakeholder.id }) }
  })
  const moved = namedAgain(site.actions, postponed).filter(({ moves }) => moves)
  const reason = t('store.reason.carriedInMeeting')
  site.actions = [...carryOver(site.actions, postponed, { report: report.number, reason }), ...opened]

  const register = deriveRegister(site.actions, site.today)
  const issued: Report = {
    ...report,
    status: 'issued',
    diffusedAt: time(site.today),
    diffusionCount: recipients,
    ...(people && { recipients: people }),
    integrityHash,
    frozenActions: reportSections(register, report.number),
  }
  const { id, reference, title } = issued
  site.reports = [issued, ...site.reports.filter((other) => other.id !== id)]
  const described = reportPiece(issued, register, issued.language ?? 'fr')
  // The meeting also spoke of actions that it left as they were.
  const refs = [...new Set([...described.refs, ...postponed.map(({ ref }) => ref)])]
  const piece = { ...described, refs, href: '' }
  site.pieces = sortFeed([piece, ...site.pieces.filter((other) => other.id !== id)])

  site.activity = [...site.activity]
  activity(
    { siteId: site.site.id, today: site.today, activity: site.activity },
    'report-issued',
    t('store.activity.reportIssued', { reference }),
    t('store.activity.reportIssuedDetail', { count: recipients, title }),
  )
  journal(site, {
    kind: 'report',
    title: t('store.journal.reportIssued', { reference }),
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
