import { useEffect } from 'react'
import type { MailAccount } from '../../../bridge/bridgeRecords.ts'
import { formatTime } from '../../../core/dates.ts'
import type { WorksheetProposal } from '../../../core/worksheetRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Field, TextArea } from '../../look/Field.tsx'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { unreadMailbox } from '../../store/mail/microsoftAccount.ts'
import { keepLetter, movedSinceDrafted, reminderAddress } from '../../store/mail/sendReminder.ts'
import { deliveryOf, type Reminder } from '../../store/mail/reminderDelivery.ts'
import { leftToday } from '../../store/mail/remindedToday.ts'
import { useDemo } from '../../store/state.ts'
import { protectWorksheet } from '../../store/worksheets/reviewWorksheet.ts'
import { AddressOffers } from '../shared/AddressOffers.tsx'
import type { Draft } from './reminderDrafts.ts'
import './ReminderEditor.css'

interface AddressProps {
  worksheetId: string
  reminder: Reminder
  draft: Draft
  onDraft: (change: Partial<Draft>) => void
}

/** Where a reminder will go, and the way to its text. */
export function Address({ worksheetId, reminder, draft, onDraft }: AddressProps) {
  const t = useText()
  const demo = useDemo((state) => state.mode === 'demo')
  const account = useDemo((state) => state.microsoftAccount)
  const address = useDemo((state) => reminderAddress(state, reminder))
  const unread = useDemo(unreadMailbox)
  const { left, moved } = useCautions(worksheetId, reminder)
  // What the mailbox has not confirmed of this very letter is told by its advice.
  const advice = [reminder.result ?? left, moved, unread].filter(Boolean).join(' ')
  const { open } = draft
  const { company, to, toName } = reminder
  const drafted = to !== '' && { name: toName, address: to, subject: '' }
  const channel = channelOf(demo, account, t)
  const toggle = (): void => {
    // The user works with this version now: no model's takes its place.
    protectWorksheet(worksheetId)
    onDraft({ open: !open })
  }
  return (
    <div className="proposal-way">
      {advice && <p className="proposal-advice">{typeset(advice)}</p>}
      <p className={classes('proposal-address', !address && 'missing')}>
        {typeset(
          address
            ? t('dossier.proposal.toAddress', { address, channel })
            : `${t('dossier.proposal.addressMissing')} · ${channel}`,
        )}
      </p>
      {!address && <AddressOffers companies={[company]} {...(drafted && { also: drafted })} />}
      <Button kind="link" about={company} aria-expanded={open} onClick={toggle}>
        {t(open ? 'dossier.proposal.foldDraft' : 'dossier.proposal.editDraft')}
      </Button>
    </div>
  )
}

/**
 * What to know before a letter leaves: that the same firm was reminded of the same today, and that the register has moved
 * on since it was drafted.
 */
export function useCautions(worksheetId: string, reminder: WorksheetProposal): { left?: string; moved?: string } {
  const t = useText()
  const letter = useDemo((state) => (reminder.kind === 'reminder' ? leftToday(state, reminder) : undefined))
  const refs = useDemo((state) =>
    reminder.kind === 'reminder' ? movedSinceDrafted(state, worksheetId, reminder).join(', ') : '',
  )
  const ended = letter?.status === 'sent' ? deliveryOf(letter) : 'perhaps-sent'
  return {
    ...(letter && {
      left: t(`dossier.proposal.left.${ended}`, { refs: letter.refs.join(', '), time: formatTime(letter.sentAt!) }),
    }),
    ...(refs && { moved: t('dossier.proposal.moved', { refs }) }),
  }
}

interface LetterEditorProps {
  worksheetId: string
  id: string
  draft: Draft
  onDraft: (change: Partial<Draft>) => void
}

export function LetterEditor({ worksheetId, id, draft: { subject, body }, onDraft }: LetterEditorProps) {
  const t = useText()
  // What was written while the site stood still is kept once it may change again.
  const frozen = useDemo((state) => state.frozen !== null)
  useEffect(() => {
    if (frozen) return
    const pause = setTimeout(() => keepLetter(worksheetId, id, { subject, body }), 50)
    return () => clearTimeout(pause)
  }, [worksheetId, id, subject, body, frozen])
  return (
    <div className="proposal-letter" onBlur={() => keepLetter(worksheetId, id, { subject, body })}>
      <Field
        id={`${id}-objet`}
        label={t('dossier.proposal.subject')}
        value={subject}
        onChange={(event) => onDraft({ subject: event.target.value })}
      />
      <TextArea
        id={`${id}-corps`}
        label={t('dossier.proposal.message')}
        value={body}
        onChange={(event) => onDraft({ body: event.target.value })}
      />
    </div>
  )
}

function channelOf(demo: boolean, account: MailAccount | null, t: Translate): string {
  if (demo) return t('dossier.proposal.viaOutlook')
  return account ? t('dossier.proposal.fromMailbox', { email: account.email }) : t('dossier.proposal.viaMailClient')
}

/** The message that left, folded. */
export function SentLetter({ reminder }: { reminder: Reminder }) {
  const t = useText()
  const { subject, body } = reminder
  return (
    <details className="proposal-sent">
      <summary>{t(DELIVERY[deliveryOf(reminder)])}</summary>
      <p>{`${t('dossier.proposal.subjectLine', { subject })}\n\n${body}`}</p>
    </details>
  )
}

const DELIVERY = {
  'handed-over': 'dossier.proposal.messageHandedOver',
  sending: 'dossier.proposal.messageSending',
  sent: 'dossier.proposal.messageSent',
} as const
