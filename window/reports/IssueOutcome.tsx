import { useMemo } from 'react'
import { reportFile } from '../../core/siteFolderNames.ts'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { handOnFocus } from '../look/handOnFocus.ts'
import { confirm } from '../shell/openScreen.ts'
import { bridge } from '../store/bridge.ts'
import { t, useText } from '../store/interfaceLanguage.ts'
import { isFileGone } from '../store/mail/mailboxOrMailProgram.ts'
import { updateReportDraft } from '../store/reports/reportDrafts.ts'
import { tellSending } from '../store/reports/issueReport.ts'
import { recipientsAgain } from '../store/reports/reportRecipients.ts'
import { useDesk } from '../store/state.ts'
import { DraftBar } from './DraftBar.tsx'
import { retryPdf, retrySend } from './issueAndSend.ts'
import { OtherReaders, Recipients, useUnreachableFirms } from './Recipients.tsx'
import { unfiledParts } from './recordMeeting.ts'
import { ReportDocument } from './ReportDocument.tsx'
import { pdfGone } from './reportMail.ts'
import { storedDocument } from './reportOnPaper.ts'
import { isWorking, useUnderWay } from './reportUnderWay.ts'
import { UnsavedRecording } from './UnsavedRecording.tsx'

/** The issued report itself, and what became of its PDF and its mail. */
export function IssueOutcome({ draft, onClose }: { draft: ReportDraft; onClose: () => void }) {
  const t = useText()
  const { site, firm, reports, microsoftAccount } = useDesk((state) => state)
  const working = useUnderWay(() => isWorking(site.id))
  const { frozenReport, pdf, pdfError, sending } = draft
  const reference = frozenReport?.reference ?? ''
  const report = reports.find(({ id }) => id === frozenReport?.id)
  const shown = useMemo(() => report && storedDocument(report, { site, firm }, []), [report, site, firm])
  const mailbox = microsoftAccount?.email ?? t('report.gate.yourMailbox')
  const recipients = report ? recipientsAgain(report) : []
  // An address may have been given since to a report that was for nobody.
  const unsent = sending.state === 'failed' || (sending.state === 'none' && recipients.length > 0)
  const failed = Boolean(pdfError) || unsent
  const forNobody = !report?.recipients?.length

  /** No other screen holds the parts that could not be written. */
  async function close(): Promise<void> {
    const losses = [
      sending.state === 'failed' && t('report.gate.closeUnsent'),
      unfiledParts(site.id) > 0 && t('report.gate.discardUnfiled'),
    ].filter(Boolean)
    const question = { title: t('report.gate.closeTitle'), text: losses.join(' '), yes: t('common.close') }
    if (losses.length > 0 && !(await confirm(question))) return
    // Earlier versions left it to the draft alone.
    if (report) tellSending(site.id, report.id, sending)
    onClose()
  }

  return (
    <>
      <DraftBar
        draft={draft}
        headline={t('report.gate.issued', { reference })}
        hint={[pdfState(draft, reference), mailState(draft, mailbox, recipients.length)].filter(Boolean).join(' · ')}
        // Another attempt goes to the same people, at their addresses of now.
        more={
          (unsent || sending.state === 'none') && (
            <>
              <Recipients of={recipients} undecided={forNobody} />
              {forNobody && <ReadersToFind />}
            </>
          )
        }
      >
        {pdfError && (
          <Button ref={handOnFocus} kind="main" busy={working} onClick={() => void retryPdf()}>
            {t('report.gate.retryPdf')}
          </Button>
        )}
        {unsent && (
          <Button
            ref={handOnFocus}
            kind={pdfError ? 'ordinary' : 'main'}
            busy={working}
            onClick={() => void retrySend()}
          >
            {t('report.gate.retrySend')}
          </Button>
        )}
        {pdf && (
          <Button
            onClick={() =>
              void bridge()
                .reveal(pdf)
                .catch((error) => isFileGone(error) && updateReportDraft(site.id, pdfGone(), draft.id))
            }
          >
            {t('report.gate.showPdf')}
          </Button>
        )}
        <Button kind={failed ? 'plain' : 'main'} busy={working} onClick={() => void close()}>
          {t('common.close')}
        </Button>
      </DraftBar>
      <UnsavedRecording siteId={site.id} />
      <div className="draft-preview">{shown && <ReportDocument {...shown} />}</div>
    </>
  )
}

const NOTHING_OPENED: never[] = []

function ReadersToFind() {
  return <OtherReaders unreachable={useUnreachableFirms(NOTHING_OPENED)} />
}

function pdfState({ pdf, pdfError }: ReportDraft, reference: string): string {
  if (pdf) return t('report.gate.pdfSaved', { file: reportFile(reference) })
  return pdfError ? t('report.gate.pdfFailed', { reason: pdfError }) : t('report.gate.pdfPending')
}

function mailState({ sending, pdf }: ReportDraft, from: string, waiting: number): string {
  const { state, n, reason = '', perhapsSent } = sending
  const recipients = t('report.recipient', { count: n })
  return {
    none: t(waiting > 0 ? 'report.gate.neverSent' : 'report.gate.noRecipient'),
    due: '',
    'in-progress': t('report.gate.sendingTo', { recipients, from }),
    ok: t('report.gate.sentTo', { recipients, from }),
    'mail-client': t(pdf ? 'report.gate.mailClientOpen' : 'report.gate.mailClientOpenBare'),
    failed: t(perhapsSent ? 'report.gate.sendUnconfirmed' : 'report.gate.sendFailed', { reason }),
  }[state]
}
