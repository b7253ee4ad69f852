/*
 * Takes a typed message and sends it through one of two channels, after exporting a diagnostics
 * file if the user wants one attached. Sending and preview both pass through run, which marks the
 * work as busy and turns a rejection into a notice. For a sending, endOf sorts the outcome, and
 * the field is emptied only once the message has been sent. The path of the last export stays
 * below the buttons, also when the sending fails afterwards.
 */
import { useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { FEEDBACK_ADDRESS } from '../../core/makerAddresses.ts'
import { Button } from '../look/Button.tsx'
import { Check } from '../look/Check.tsx'
import { Choice, Choices } from '../look/Choice.tsx'
import { TextArea } from '../look/Field.tsx'
import { typeset } from '../look/typeset.tsx'
import { reasonWithCode } from '../store/explainFailure.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { endOf } from '../store/mail/mailboxOrMailProgram.ts'
import { useDesk } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { Section } from './Section.tsx'
import './Feedback.css'

/**
 * 'graph' is the user's own mailbox, 'mail' the mail client. Both values also end a translation
 * key in label, so a new channel needs its text too.
 */
type Channel = 'mail' | 'graph'
const KINDS = ['bug', 'idea'] as const

/** A problem or an idea for the maker, by the user's own mailbox or mail client. */
export function FeedbackSection({ api }: { api: Bridge }) {
  const t = useText()
  const hasInstallId = useDesk((state) => state.settings.telemetryInstallId !== null)
  const hasMailbox = useDesk((state) => state.microsoftAccount !== null)
  const [kind, setKind] = useState<(typeof KINDS)[number]>('bug')
  const [message, setMessage] = useState('')
  const [attach, setAttach] = useState(true)
  const [includeInstallId, setIncludeInstallId] = useState(false)
  // Names the action under way rather than just saying that there is one: any value disables the
  // three buttons, but only the channel at work reads as sending.
  const [busy, setBusy] = useState<Channel | 'export' | null>(null)
  const [exportedPath, setExportedPath] = useState<string | null>(null)

  async function run(action: Channel | 'export', work: () => Promise<void>): Promise<void> {
    setBusy(action)
    // The rejection is caught here, so busy goes back to null after a failure as well and the
    // buttons can be used again.
    await work().catch((error: unknown) => toast(t('settings.feedback.failed'), reasonWithCode(error)))
    setBusy(null)
  }

  async function exportDiagnostics(): Promise<string> {
    const { path } = await api.exportDiagnostics(includeInstallId)
    setExportedPath(path)
    return path
  }

  async function sendFeedback(channel: Channel): Promise<void> {
    // Spaces and line breaks alone count as empty and end here, before anything is exported.
    // Otherwise the message goes out as typed, not trimmed.
    if (!message.trim()) return toast(t('settings.feedback.empty'))
    await run(channel, async () => {
      // The export comes first because composeFeedback needs its path. If it rejects, run reports
      // that and nothing is composed.
      const exportPath = attach ? await exportDiagnostics() : null
      // Not awaited here: endOf takes the promise itself, so a rejection can be told apart as
      // perhaps sent or refused instead of ending in run's general notice.
      const sending = api.composeFeedback({ kind, channel, message, includeInstallId, exportPath })
      // An ending other than the three named below keeps the message and shows the exported file,
      // if there is one.
      const { ended, reason } = await endOf(channel === 'graph' ? 'mailbox' : 'mail-client', sending)
      if (ended === 'perhaps-sent') toast(t('store.mailEnd.unconfirmed'), reason)
      else if (ended === 'refused') toast(t('settings.feedback.failed'), reason ?? t('report.gate.mailClientFailed'))
      else if (ended === 'sent') {
        toast(t('settings.feedback.sent'), t('settings.feedback.sentDetail'), 'ok')
        // What was typed since the click has not been sent.
        setMessage((now) => (now === message ? '' : now))
      } else if (exportPath) void api.reveal(exportPath)
    })
  }

  // Each preview exports afresh, so the file follows the present choice about the install id.
  const preview = () => run('export', async () => void (await api.reveal(await exportDiagnostics())))
  // With busy at 'graph', the mailbox button reads as sending and the mail button keeps its own
  // text; during an export both keep theirs.
  const label = (channel: Channel) => t(`settings.feedback.${busy === channel ? 'sending' : channel}`)

  return (
    <Section id="settings-feedback" title={t('settings.feedback.title')} tagline={FEEDBACK_ADDRESS}>
      <div className="feedback">
        <Choices label={t('settings.feedback.title')}>
          {KINDS.map((one) => (
            <Choice key={one} text={t(`settings.feedback.${one}`)} chosen={one === kind} onClick={() => setKind(one)} />
          ))}
        </Choices>
        <TextArea
          aria-label={t('settings.feedback.title')}
          placeholder={t('settings.feedback.placeholder')}
          rows={5}
          value={message}
          onChange={(event) => setMessage(event.target.value)}
        />
        <Check
          text={t('settings.feedback.attach')}
          hint={t('settings.feedback.attachHint')}
          on={attach}
          onCheck={setAttach}
        />
        <Check
          text={t('settings.feedback.includeId')}
          hint={t('settings.feedback.includeIdHint')}
          on={includeInstallId}
          disabled={!hasInstallId}
          onCheck={setIncludeInstallId}
        />
      </div>
      <div className="settings-buttons">
        <Button kind="main" disabled={busy !== null || !api.native} onClick={() => void sendFeedback('mail')}>
          {label('mail')}
        </Button>
        {hasMailbox && (
          <Button disabled={busy !== null} onClick={() => void sendFeedback('graph')}>
            {label('graph')}
          </Button>
        )}
        {attach && api.native && (
          <Button kind="plain" disabled={busy !== null} onClick={() => void preview()}>
            {t('settings.feedback.preview')}
          </Button>
        )}
      </div>
      <p className="settings-hint">{typeset(t('settings.feedback.mailHint'))}</p>
      {exportedPath && (
        <p className="file-name cut feedback-file" title={exportedPath}>
          {exportedPath}
        </p>
      )}
    </Section>
  )
}
