/*
 * Shows a reminder letter that waits to leave, with its address, its editor and its send button,
 * and also the folded text of one that has left. Letter joins the typed draft with the text that
 * the store works out, and hands the same result to the editor and to the button, so both hold the
 * same words. The address lines and the button each ask channelOf for their wording and
 * useCautions for their warnings, so advice and confirmation rest on the same facts. The
 * components hold no React state of their own: they read the store through useDesk and the draft
 * through useDraft.
 */
import { type ReactNode, useEffect } from 'react'
import type { MailAccount } from '../../../bridge/bridgeRecords.ts'
import { formatTime } from '../../../core/dates.ts'
import type { Translate } from '../../../locales/text.ts'
import type { Reminder } from '../../../core/worksheets/remindersOf.ts'
import { Button } from '../../look/Button.tsx'
import { Field, TextArea } from '../../look/Field.tsx'
import { typeset } from '../../look/typeset.tsx'
import { useFocusAfter } from '../../look/useFocusAfter.ts'
import { confirm, openFirm, openLists } from '../../shell/openScreen.ts'
import { formatDateLong } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { unreadMailbox } from '../../store/mail/microsoftAccount.ts'
import {
  isOutdated,
  keepLetter,
  movedSinceDrafted,
  reminderAddress,
  sendReminder,
  textToSend,
  waitsForLists,
} from '../../store/mail/sendReminder.ts'
import { deliveryOf } from '../../store/mail/reminderDelivery.ts'
import { earlierReminder } from '../../store/mail/earlierReminder.ts'
import { getState, useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { protectWorksheet } from '../../store/worksheets/reviewWorksheet.ts'
import { AddressOffers } from '../shared/AddressOffers.tsx'
import { type Draft, useDraft } from './reminderDrafts.ts'
import './ReminderEditor.css'

interface LetterProps {
  worksheetId: string
  reminder: Reminder
  /** What its buttons are called after. */
  name: string
  /** The way out. */
  children: ReactNode
}

/** A letter that waits: what it quotes, where it will go, then its text and its buttons. */
export function Letter({ worksheetId, reminder, name, children }: LetterProps) {
  const t = useText()
  // Whether the editor is unfolded is part of the draft, next to the subject and the body, and
  // changes through the same function.
  const [typed, changeDraft] = useDraft(reminder)
  // The body shown is what textToSend makes of the typed one, not the typed one itself. It is put
  // back into the draft below, so the editor and the send button cannot differ.
  const body = useDesk((state) => textToSend(state, reminder, typed.body))
  const draft = { ...typed, body }
  const { open } = draft
  const toggle = (): void => {
    // The user works with this version now: no model's takes its place.
    protectWorksheet(worksheetId)
    changeDraft({ open: !open })
  }
  // The quoted lines stand in for the text while the letter is folded and go once the editor shows
  // it. The send button stays in both cases, so a letter can leave without being opened.
  return (
    <>
      {!open && <Quoted lines={reminder.quoted} />}
      <Address worksheetId={worksheetId} reminder={reminder} />
      <div className="letter-foot">
        <Button kind="link" about={name} aria-expanded={open} onClick={toggle}>
          {t(open ? 'dossier.proposal.foldDraft' : 'dossier.proposal.editDraft')}
        </Button>
        {open && <LetterEditor worksheetId={worksheetId} id={reminder.id} draft={draft} onDraft={changeDraft} />}
        <Send {...{ worksheetId, reminder, name, draft }} />
        {children}
      </div>
    </>
  )
}

/** What a folded letter holds up to its reader. */
function Quoted({ lines = [] }: { lines: string[] | undefined }) {
  // A letter without quoted lines gives an empty list and draws nothing. Each line serves as its
  // own key, so the lines of one letter have to differ from each other.
  return lines.map((line) => (
    <p key={line} className="letter-quoted">
      {typeset(line)}
    </p>
  ))
}

function Address({ worksheetId, reminder }: { worksheetId: string; reminder: Reminder }) {
  const t = useText()
  const demo = useDesk((state) => state.mode === 'demo')
  const account = useDesk((state) => state.microsoftAccount)
  const address = useDesk((state) => reminderAddress(state, reminder))
  const unread = useDesk(unreadMailbox)
  // Only one account of an earlier sending is shown: the letter's own result comes first, then a
  // reminder sent today, then one from the days before. The notes on the register and on the
  // mailbox are added to it rather than replaced by it.
  const { left, leftBefore, moved } = useCautions(worksheetId, reminder)
  const waits = useDesk((state) => waitsForLists(state, reminder))
  // The ref goes on the address line, whose tabIndex of -1 lets code focus it while the Tab key
  // passes it by.
  const line = useFocusAfter<HTMLParagraphElement>(address)
  // What the mailbox has not confirmed of this very letter is told by its advice.
  const advice = [reminder.result ?? left ?? leftBefore, moved, unread].filter(Boolean).join(' ')
  const { company, to, toName } = reminder
  // The addressee named in the draft is offered along with the others, but only while the store
  // yields no address. When there is none, this is false, and spreading false adds no prop.
  const drafted = to !== '' && { name: toName, address: to, subject: '' }
  // Only the wording of the route is needed here; the button's label and the notice after sending
  // are used by Send.
  const { way } = channelOf(demo, account, t)
  return (
    <div className="proposal-way">
      {advice && <p className="proposal-advice">{typeset(advice)}</p>}
      <p ref={line} tabIndex={-1} className="proposal-address">
        {address ? (
          typeset(t('dossier.proposal.toAddress', { address, channel: way }))
        ) : (
          <>
            <Button kind="link" about={company} onClick={() => openFirm(company)}>
              {typeset(t('dossier.proposal.addressMissing'))}
            </Button>
            {typeset(` · ${way}`)}
          </>
        )}
      </p>
      {waits && (
        <p className="proposal-address">
          <Button kind="link" about={company} onClick={openLists}>
            {t('register.lists.sayFirst')}
          </Button>
        </p>
      )}
      {!address && <AddressOffers companies={[company]} {...(drafted && { also: drafted })} />}
    </div>
  )
}

interface SendProps {
  worksheetId: string
  reminder: Reminder
  name: string
  draft: Draft
}

function Send({ worksheetId, reminder, name, draft: { subject, body } }: SendProps) {
  const t = useText()
  // A reminder from the days before is left out on purpose here: it shows as advice above the
  // letter but asks for no confirmation.
  const { left, moved } = useCautions(worksheetId, reminder)
  const demo = useDesk((state) => state.mode === 'demo')
  const account = useDesk((state) => state.microsoftAccount)
  const channel = channelOf(demo, account, t)
  const send = async (): Promise<void> => {
    // Either warning may be missing. With neither, the text is empty and the letter leaves without
    // a question.
    const text = [left, moved].filter(Boolean).join(' ')
    // An earlier reminder of today decides the title even when the register has moved as well; the
    // text then tells both.
    const title = t(left ? 'dossier.proposal.again' : 'dossier.proposal.asDrafted')
    // The state is read at the moment of the click, not at the last render. For an outdated
    // reminder the question is skipped and the call goes straight to sendReminder.
    const asks = text && !isOutdated(getState(), reminder)
    // The question is awaited before anything is sent, so a refusal leaves the letter as it was.
    // Its yes button bears the same label as the button just clicked.
    if (asks && !(await confirm({ title, text, yes: channel.send }))) return
    const sent = sendReminder(worksheetId, reminder.id, { subject, body })
    // The string that comes back tells the outcome: one that ends in this code is announced as a
    // failure, while another non-empty one is passed on to the success notice. Without a string no
    // notice appears.
    if (sent?.endsWith('action_soldee')) toast(t('store.toast.reminderFailed'), t('dossier.proposal.refused.letter'))
    else if (sent) toast(channel.sent, sent, 'ok')
  }
  return (
    <Button small about={name} onClick={() => void send()}>
      {channel.send}
    </Button>
  )
}

/** How the way in which a reminder leaves is called. */
function channelOf(demo: boolean, account: MailAccount | null, t: Translate) {
  // The demonstration is tested first, so its wording holds even when an account is connected. The
  // account comes next, and the user's own mail program is what remains.
  if (demo) {
    return {
      way: t('dossier.proposal.viaOutlook'),
      send: t('dossier.proposal.send'),
      sent: t('dossier.proposal.reminderSent'),
    }
  }
  if (account) {
    return {
      way: t('dossier.proposal.fromMailbox', { email: account.email }),
      send: t('dossier.proposal.sendFromMailbox'),
      sent: t('dossier.proposal.sending'),
    }
  }
  // With neither, the notice speaks of a draft that was opened, not of a message that was sent.
  return {
    way: t('dossier.proposal.viaMailClient'),
    send: t('dossier.proposal.openInMailClient'),
    sent: t('dossier.proposal.draftOpened'),
  }
}

/**
 * What to know before a letter leaves: that the same firm was reminded of the same today, or in the days before, and that the
 * register has moved on since it was drafted.
 */
function useCautions(worksheetId: string, reminder: Reminder): { left?: string; leftBefore?: string; moved?: string } {
  const t = useText()
  const today = useDesk((state) => state.today)
  const letter = useDesk((state) => earlierReminder(state, reminder))
  // The references are joined inside the selector, so that it yields a string: equal strings
  // compare as equal, where a new array would differ at each reading.
  const changed = useDesk((state) => movedSinceDrafted(state, worksheetId, reminder).join(', '))
  // An empty string stays as it is here, and spreading it below adds no key, so a caller finds
  // moved undefined.
  const moved = changed && { moved: t('dossier.proposal.moved', { refs: changed }) }
  if (!letter?.sentAt) return { ...moved }
  const { refs, status, sentAt } = letter
  // Only a letter marked as sent has a delivery to ask about; for another status the sentence says
  // that it has perhaps left. The word becomes the end of the translation key, so each value needs
  // its text under both left and leftBefore.
  const ended = status === 'sent' ? deliveryOf(letter) : 'perhaps-sent'
  // The first ten characters of the moment are its date: '2026-07-15T10:00:00Z' gives
  // '2026-07-15'.
  const said = { refs: refs.join(', '), time: formatTime(sentAt), day: formatDateLong(sentAt.slice(0, 10)) }
  // Today is compared as the beginning of the moment, so both have to write the date in the same
  // form. Just one of left and leftBefore is ever set.
  return sentAt.startsWith(today)
    ? { ...moved, left: t(`dossier.proposal.left.${ended}`, said) }
    : { ...moved, leftBefore: t(`dossier.proposal.leftBefore.${ended}`, said) }
}

interface LetterEditorProps {
  worksheetId: string
  id: string
  draft: Draft
  onDraft: (change: Partial<Draft>) => void
}

function LetterEditor({ worksheetId, id, draft: { subject, body }, onDraft }: LetterEditorProps) {
  const t = useText()
  // What was written while the site stood still is kept once it may change again.
  const frozen = useDesk((state) => state.frozen !== null)
  // Each change starts the wait of 50 ms anew, so quick typing is kept once, with its last text.
  // While the site is frozen no timer starts; since frozen is a dependency, the end of the freeze
  // runs this again with what was written meanwhile.
  useEffect(() => {
    if (frozen) return
    const pause = setTimeout(() => keepLetter(worksheetId, id, { subject, body }), 50)
    return () => clearTimeout(pause)
  }, [worksheetId, id, subject, body, frozen])
  // React's blur event bubbles, so leaving either field keeps the letter at once, without waiting
  // for the timer.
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

/**
 * Gives each delivery state its summary line. It is read only when a sent letter is drawn, so it
 * may stand below the component that uses it.
 */
const DELIVERY = {
  'handed-over': 'dossier.proposal.messageHandedOver',
  sending: 'dossier.proposal.messageSending',
  sent: 'dossier.proposal.messageSent',
} as const
