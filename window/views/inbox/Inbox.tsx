/*
 * Shows the open site's mails, newest first, from one of two sources. In real mode they are the
 * site's pieces of kind 'email', under a panel for the Microsoft mailbox unless the site is the
 * tutorial; otherwise they are the demonstration's emails. Both lists are sorted by the same
 * comparison and hand their rows to MailRow.tsx.
 */
import { useDeferredValue, useMemo } from 'react'
import { Empty, PageHead } from '../../look/Page.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { isTutorial } from '../../store/site/catalogEntry.ts'
import { useDesk } from '../../store/state.ts'
import { MailboxMail, PieceMail } from './MailRow.tsx'
import { MicrosoftMailbox } from './MicrosoftMailbox.tsx'
import './Inbox.css'

/** The mailbox that belongs to the demonstration site. */
const DEMO_ADDRESS = 'kerprigent@lanvaux-coordination.example'

/** The site's mails, with what was committed to in writing. */
export function InboxView() {
  const t = useText()
  const { id, code, name } = useDesk((state) => state.site)
  const real = useDesk((state) => state.mode === 'real')
  // Nobody follows the mail of the tutorial's example.
  const tutorial = useDesk(isTutorial)
  return (
    <div className="scroller">
      <div className="page">
        <PageHead
          over={real ? t('inbox.eyebrow.real', { code }) : t('inbox.eyebrow.demo', { code, address: DEMO_ADDRESS })}
          title={t('inbox.title')}
          intro={t(real ? 'inbox.intro.real' : 'inbox.intro.demo')}
        />
        {real && !tutorial && <MicrosoftMailbox key={id} siteId={id} code={code} name={name} />}
        {real ? <PieceMails /> : <MailboxMails />}
      </div>
    </div>
  )
}

/** More than a window shows at once: the others follow when these are there. */
const FIRST_ROWS = 12

function PieceMails() {
  const t = useText()
  const pieces = useDesk((state) => state.pieces)
  // The filter makes a new array, so the in-place sort leaves the store's pieces in their order.
  const mails = useMemo(
    () => pieces.filter(({ kind }) => kind === 'email').sort((a, b) => newestFirst(a.date, b.date)),
    [pieces],
  )
  // The first render draws at most 12 rows, and React then renders the full list at lower
  // priority.
  const shown = useDeferredValue(mails, mails.slice(0, FIRST_ROWS))
  if (mails.length === 0) {
    return (
      <div className="mails">
        <Empty sentence={t('inbox.empty')} />
      </div>
    )
  }
  return (
    <ul className="mails">
      {shown.map((piece) => (
        <PieceMail key={piece.id} piece={piece} />
      ))}
    </ul>
  )
}

function MailboxMails() {
  const emails = useDesk((state) => state.emails)
  // toSorted copies: the emails belong to the store and must not be reordered there.
  const sorted = useMemo(() => emails.toSorted((a, b) => newestFirst(a.receivedAt, b.receivedAt)), [emails])
  return (
    <ul className="mails">
      {sorted.map((email) => (
        <MailboxMail key={email.id} email={email} />
      ))}
    </ul>
  )
}

function newestFirst(a: string, b: string): number {
  // Compares as text, so both dates need the same year-first form: '2026-07-24' against
  // '2026-07-20' gives -1 and comes first. Equal dates give -0, which counts as zero and keeps
  // their order.
  return a < b ? 1 : Number(a > b) * -1
}
