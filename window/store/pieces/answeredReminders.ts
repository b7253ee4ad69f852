import type { Piece } from '../../../core/siteRecords.ts'
import { ownHost } from '../../../core/register/firmAddresses.ts'
import { writersOf } from '../../../core/register/whoHasWritten.ts'
import { remindersOf } from '../../../core/worksheets/remindersOf.ts'
import { formatDateShort } from '../interfaceDates.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import type { DeskState } from '../state.ts'
import { amongParticulars } from '../inEitherLanguage.ts'

const ANSWERED = amongParticulars('store.piece.replyReceived')

/** Marks the reminder that a new mail answers: one from the firm to which the letter went. Part of a write. */
export function detectAnswer(state: DeskState, mail: Piece): void {
  const subject = normalizedSubject(mail.title)
  const author = writersOf([mail])[0]?.address
  if (!subject || !author) return
  const isTheirs = (address: string) =>
    address.toLowerCase() === author || (ownHost(address) !== '' && ownHost(address) === ownHost(author))
  const wentTo = ({ title }: Piece) =>
    remindersOf(state.worksheets).some((letter) => letter.sentAt && letter.subject === title && isTheirs(letter.to))
  const reminder = state.pieces.find(
    (piece) =>
      piece.kind === 'reminder' &&
      !ANSWERED.test(piece.meta) &&
      // A folder also brings the mails of before the reminder.
      piece.date.slice(0, 10) <= mail.date.slice(0, 10) &&
      normalizedSubject(piece.title) === subject &&
      wentTo(piece),
  )
  if (!reminder) return
  const received = t('store.piece.replyReceived', { date: formatDateShort(mail.date).slice(0, 5) })
  const answered = {
    ...reminder,
    meta: `${reminder.meta} · ${received}`,
    refs: [...new Set([...reminder.refs, ...mail.refs])],
  }
  state.pieces = state.pieces.map((piece) => (piece === reminder ? answered : piece))
  journal(state, {
    kind: 'email',
    title: t('store.journal.replyReceived', { ref: reminder.ref }),
    link: { type: 'piece', id: mail.id },
    detail: `${mail.author ?? t('inbox.unknownSender')} — ${mail.title}`,
    tools: ['Dossier'],
  })
}

/** A subject without what replies, forwards and the reader's mail server put before it. */
export function normalizedSubject(text: string): string {
  return text
    .replace(/^(?:\s*(?:(?:re|tr|fwd?)\s*:|\[[^\]]*\]))+/i, '')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .trim()
}
