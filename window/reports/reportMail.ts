/*
 * Mails a report from the connected mailbox, or hands it to the mail program when there is no
 * account, and records how that ended. The caller first takes a Dispatch, so a send that is under
 * way keeps its site, draft and recipients even if another site is opened meanwhile. One attempt
 * yields a DraftSending, which is then noted on the draft, shown as a toast if it failed, and
 * saved.
 */
import { reportFile } from '../../core/siteFolderNames.ts'
import type { MailAccount, OutgoingMail } from '../../bridge/bridgeRecords.ts'
import { proseDate } from '../../core/dates.ts'
import { mailSubject } from '../../core/cutMailSubject.ts'
import type { Report, ReportRecipient, Stakeholder } from '../../core/siteRecords.ts'
import type { DraftSending, ReportDraft } from '../../core/siteState.ts'
import { translator } from '../../locales/text.ts'
import { bridge } from '../store/bridge.ts'
import { t } from '../store/interfaceLanguage.ts'
import { sendMail } from '../store/mail/mailboxOrMailProgram.ts'
import { readReportDraft, updateReportDraft } from '../store/reports/reportDrafts.ts'
import { tellSending } from '../store/reports/issueReport.ts'
import { recipientOf } from '../store/reports/reportRecipients.ts'
import { persistNow } from '../store/autosave.ts'
import { folderOf } from '../store/site/catalogEntry.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { firmOnPaper } from './reportSignature.ts'

/** Where a report is filed and who gets it from whom, as it all stood at the click. */
export interface Dispatch {
  siteId: string
  draftId: string
  dir: string | null
  siteName: string
  firmName: string
  recipients: ReportRecipient[]
  /**
   * Null chooses the mail program. It is also null wherever the bridge is not native.
   */
  account: MailAccount | null
}

/** Of the open site, to these people. */
export function dispatchOf(draftId: string, recipients: Stakeholder[]): Dispatch {
  const { site, firm, microsoftAccount } = getState()
  return {
    siteId: site.id,
    draftId,
    dir: folderOf(getState()),
    siteName: site.name,
    firmName: firmOnPaper(firm).branding.name,
    recipients: recipients.map(recipientOf),
    account: bridge().native ? microsoftAccount : null,
  }
}

/** The mail that carries a report, in the report's own language. */
function reportMessage(report: Report, { recipients, siteName, firmName }: Dispatch): OutgoingMail {
  const { reference, number, summary, signatory, language = 'fr' } = report
  const words = translator(language)
  // A signatory with an empty title gets the standard coordinator title; one without a name is
  // replaced by the fallback wording altogether.
  const signature = signatory?.name
    ? `${signatory.name}\n${signatory.title || words('labels.coordinatorTitle')}`
    : words('report.mail.coordinatorFallback')
  const date = proseDate(report.date, language)
  return {
    to: recipients.map(({ email }) => email).join(','),
    subject: mailSubject(words('report.mail.subject', { reference, number, site: siteName })),
    body: words('report.mail.body', { number, date, summary, signature, firm: firmName }).trimEnd(),
    kind: 'report',
  }
}

/** Sends a report, or hands it to the mail client. Tells whether it has left. */
export async function send(dispatch: Dispatch, report: Report, pdf: string | null): Promise<boolean> {
  // Read before the attempt, which may itself store 'in-progress' over the earlier sending.
  const before = readReportDraft(dispatch.siteId)?.sending.perhapsSent
  const attempted = await attempt(dispatch, report, pdf)
  const sending = before ? afterAnUncertainOne(attempted) : attempted
  note(dispatch, report, sending)
  if (sending.state === 'failed') {
    toast(t(sending.perhapsSent ? 'store.mailEnd.unconfirmed' : 'report.toast.sendFailed'), sending.reason)
  }
  // A save that fails here changes nothing in the answer: the mail has already left or not, and
  // the caller is told which.
  await persistNow().catch(() => {})
  return hasLeft(sending)
}

/** That an earlier mail may have left stays true when the next one is refused. */
function afterAnUncertainOne(sending: DraftSending): DraftSending {
  // Only a plain failure is rewritten. If the first try ended 'perhaps-sent' and the second is
  // refused, the result stays 'failed', but its reason mentions the earlier try and the mark is
  // carried on to the next one.
  if (sending.state !== 'failed' || sending.perhapsSent) return sending
  return { ...sending, reason: t('store.mailEnd.earlierTry', { reason: sending.reason ?? '' }), perhapsSent: true }
}

/**
 * A mail handed to the mail program counts as left, although nothing here learns whether the user
 * then sends it. A failure marked perhapsSent does not count.
 */
export function hasLeft({ state }: DraftSending): boolean {
  return state === 'ok' || state === 'mail-client'
}

async function attempt(dispatch: Dispatch, report: Report, pdf: string | null): Promise<DraftSending> {
  const { siteId, account, recipients: people } = dispatch
  const n = people.length
  // With nobody to write to, it ends before anything is saved or sent, and 'none' is not a
  // failure.
  if (n === 0) return { state: 'none', n }
  const message = reportMessage(report, dispatch)
  // The mailbox route attaches the PDF and cannot go on without it; the mail program route can.
  // This check is what lets the attachment below be taken as present.
  if (account && !pdf) return failed(t('report.gate.pdfMissing'))

  // Stored before the mail leaves: after a crash nobody may be told that it has not, or issue the report again.
  if (account) note(dispatch, report, { state: 'in-progress', n })
  try {
    // Nothing is sent unless this save succeeds, on either route. On a refusal the caller notes
    // 'failed' over the 'in-progress' above.
    await persistNow()
  } catch {
    return failed(t('report.reason.notSaved'))
  }
  if (!account) {
    // No attachment goes along on this route, so the body names the file for the user to attach.
    // Without a PDF there is no such line.
    const hint =
      pdf && translator(report.language ?? 'fr')('report.mail.attachHint', { file: reportFile(report.reference) })
    const body = hint ? `${message.body}\n\n${hint}` : message.body
    const { ended, reason } = await sendMail(siteId, 'mail-client', { ...message, body })
    return ended === 'handed-over' ? { state: 'mail-client', n } : failed(reason ?? t('report.gate.mailClientFailed'))
  }
  const { ended, reason = '', fileGone } = await sendMail(siteId, 'mailbox', { ...message, attachments: [pdf!] })
  if (fileGone) {
    // The draft lets go of the missing file under the dispatch's own draft id, whichever draft is
    // current by now.
    updateReportDraft(siteId, pdfGone(), dispatch.draftId)
    return failed(t('report.gate.pdfMissing'))
  }
  // An uncertain end is still 'failed', but marked: send then shows the "unconfirmed" toast, and
  // the next attempt starts from that doubt.
  if (ended !== 'sent') return { ...failed(reason), ...(ended === 'perhaps-sent' && { perhapsSent: true }) }
  const recipients = t('report.recipient', { count: n })
  toast(t('report.toast.sent'), t('report.toast.sentDetail', { recipients, from: account.email }), 'ok')
  return { state: 'ok', n }
}

function failed(reason: string): DraftSending {
  return { state: 'failed', n: 0, reason }
}

/**
 * The draft and the report are both told, so the two records of one sending do not drift apart.
 */
function note({ siteId, draftId }: Dispatch, { id }: Report, sending: DraftSending): void {
  updateReportDraft(siteId, { sending }, draftId)
  tellSending(siteId, id, sending)
}

/** Somebody has moved or deleted the PDF: it can be made again. */
export function pdfGone(): Partial<ReportDraft> {
  return { pdf: null, pdfError: t('report.gate.pdfGone') }
}
