/*
 * Draws one mail as a row, whether it is a piece of the site or an email of the demonstration.
 * PieceMail and MailboxMail each turn their own record into the same props, decide when a
 * commitment counts as settled and supply the buttons. MailRow lays these out and labels each
 * commitment through dispositionLabel. Sorting a demonstration mail goes through integrate,
 * whereas a piece can only be opened or brought up in a question.
 */
import { Check, CircleDashed } from 'lucide-react'
import { memo, type ReactNode, type Ref, useRef } from 'react'
import type { Commitment, MailboxEmail, Piece } from '../../../core/siteRecords.ts'
import { isPromise } from '../../../core/register/pendingCommitments.ts'
import type { Translate } from '../../../locales/text.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Icon } from '../../look/Icon.tsx'
import { Tag } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { ask, openPiece } from '../../shell/openScreen.ts'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useWaiting } from '../../store/register/usePendingCommitments.ts'
import { integrate } from '../shared/integrateMail.ts'
import './MailRow.css'

/**
 * In UTF-16 units: a text of exactly 320 stays whole, one of 321 loses its last unit and gains an
 * ellipsis.
 */
const EXCERPT = 320

/** A mail that lies in the site's folder. */
export const PieceMail = memo(function PieceMail({ piece }: { piece: Piece }) {
  const t = useText()
  const { id, ref, title, author, date, text, inProgress } = piece
  // Stays undefined where the piece carries no list at all. That differs from an empty list, for
  // which the row says that there are no commitments.
  const commitments = piece.commitments?.filter(isPromise)
  // A hook has to run on every render, so an empty list stands in for a missing one. The predicate
  // it returns serves twice: what does not wait is ticked as done, and one that waits is enough
  // for the review button.
  const waits = useWaiting(commitments ?? [])
  return (
    <MailRow
      day={date}
      title={title}
      second={`${author || t('inbox.unknownSender')} · ${ref}`}
      excerpt={text.length > EXCERPT ? `${text.slice(0, EXCERPT)}…` : text}
      commitments={commitments ?? []}
      done={(commitment) => !waits(commitment)}
      // Without a model nobody has looked for any, and nothing is said.
      none={inProgress ? t('inbox.reading') : commitments && t('inbox.noCommitments')}
    >
      {commitments?.some(waits) && (
        <Button
          small
          title={t('inbox.reviewTitle')}
          aria-label={`${t('inbox.review')} — ${ref}`}
          onClick={() => ask(t('dossier.ask.workflowQuestion.delta'), 'delta')}
        >
          {t('inbox.review')}
        </Button>
      )}
      <Button kind="plain" small aria-label={`${t('inbox.openPiece')} — ${ref}`} onClick={() => openPiece(id)}>
        {t('inbox.openPiece')}
      </Button>
    </MailRow>
  )
})

/** A mail of the demonstration's mailbox. */
export const MailboxMail = memo(function MailboxMail({ email }: { email: MailboxEmail }) {
  const t = useText()
  // Points at the row itself, which outlives the button inside it.
  const row = useRef<HTMLLIElement>(null)
  const { id, subject, from, company, receivedAt, excerpt, commitments, status } = email
  // Three outcomes come from the status: 'to-sort' offers the button, 'integrated' ticks the
  // commitments, and anything else reads as ignored. The last two both mark the row as handled.
  const toSort = status === 'to-sort'
  // Older documents also hold mails that were ignored.
  const done = status === 'integrated'

  // The row can take the focus from a script because its tabIndex is -1, which also keeps it out
  // of the Tab order.
  function add(): void {
    integrate(id)
    // Its button goes, and the next Tab leads to the next mail.
    row.current?.focus({ preventScroll: true })
  }

  return (
    <MailRow
      row={row}
      day={receivedAt}
      title={subject}
      second={`${from} — ${company}`}
      excerpt={excerpt}
      commitments={commitments}
      done={() => done}
      handled={!toSort}
    >
      {toSort ? (
        <Button small aria-label={`${t('inbox.integrate')} — ${subject}`} onClick={add}>
          {t('inbox.integrate')}
        </Button>
      ) : (
        <p className={classes('mail-outcome', done && 'done')}>{t(done ? 'inbox.integrated' : 'inbox.ignored')}</p>
      )}
    </MailRow>
  )
})

interface MailRowProps {
  row?: Ref<HTMLLIElement>
  /** A day or a moment. */
  day: string
  title: string
  second: string
  /**
   * Shown as it comes: a long text has to be cut by the caller.
   */
  excerpt: string
  /**
   * May be empty, and then none is shown if it holds a text.
   */
  commitments: Commitment[]
  /** Whether a commitment has been settled. */
  done: (commitment: Commitment) => boolean
  /** What stands where there are no commitments. */
  none?: string | undefined
  /**
   * Left out for pieces, whose rows never get the handled look.
   */
  handled?: boolean
  /** Its buttons. */
  children: ReactNode
}

/**
 * The first ten characters of day are kept, so '2026-07-24T08:15' and '2026-07-24' show the same
 * date. The function done is called twice for each commitment while rendering, so it must answer
 * without side effects.
 */
function MailRow({ row, day, title, second, excerpt, commitments, done, none, handled, children }: MailRowProps) {
  const t = useText()
  return (
    <li ref={row} className={classes('mail', handled && 'handled')} tabIndex={-1}>
      <p className="mail-day">{formatDateShort(day.slice(0, 10))}</p>
      <div>
        <h2 className="mail-title">{typeset(title)}</h2>
        <p className="second-line">{second}</p>
        <p className="quoted mail-excerpt">{typeset(excerpt)}</p>
        {commitments.length > 0 ? (
          <ul className="mail-commitments">
            {commitments.map((commitment, index) => (
              <li key={index} className={classes(done(commitment) && 'done')}>
                <Icon of={done(commitment) ? Check : CircleDashed} />
                <p>
                  <strong>{dispositionLabel(t, commitment)}</strong>
                  {commitment.tradeCode && <Tag>{commitment.tradeCode}</Tag>}
                  {typeset(commitment.description)}
                </p>
              </li>
            ))}
          </ul>
        ) : (
          none && <p className="mail-none">{none}</p>
        )}
      </div>
      <div className="mail-buttons">{children}</div>
    </li>
  )
}

/** What a commitment asks of the register. */
export function dispositionLabel(t: Translate, { disposition, actionRef: ref, deadline }: Commitment): string {
  // A disposition counts only with what it needs. 'close-action' on 'A-104' names that action;
  // without a reference it falls through to the last line.
  if (disposition === 'close-action' && ref) return t('inbox.disposition.close', { ref })
  // Both the reference and the new day are required, as the sentence names them both.
  if (disposition === 'postpone-deadline' && ref && deadline) {
    return t('inbox.disposition.postpone', { ref, date: formatDateShort(deadline) })
  }
  // Reached by 'new-action', even when it carries a reference, and by the incomplete cases above.
  return t('inbox.disposition.create')
}
