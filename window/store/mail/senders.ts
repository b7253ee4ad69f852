import type { Piece, Stakeholder } from '../../../core/records.ts'
import { formatDateShort } from '../days.ts'
import { fingerprint } from '../fingerprint.ts'
import { journal } from '../journal.ts'
import { t } from '../language.ts'
import { freeId, slugId } from '../register/stakeholders.ts'
import type { DeskState } from '../state.ts'
import { amongParticulars } from '../writings.ts'
import { plainAddress } from './addresses.ts'

// What a mail that is new to the dossier tells about the site's people and about reminders. All of it is part of a write.

/** An address there names no company. */
const WEBMAIL = /^(?:gmail|googlemail|outlook|hotmail|live|yahoo|icloud|orange|wanadoo|free|sfr|neuf|laposte|bbox)\./

/** The stakeholder who wrote a mail, found by address or created; none when the author holds no plain address. */
export function stakeholderFromAuthor(
  state: Pick<DeskState, 'site' | 'stakeholders'>,
  author: string,
): Stakeholder | undefined {
  const named = /^\s*"?([^"<>]*)"?\s*<([^<>]*)>\s*$/.exec(author)
  const address = plainAddress(named?.[2] ?? author).toLowerCase()
  if (!address) return undefined
  const [local = '', domain = ''] = address.split('@')
  const name = named?.[1]?.trim() || local.replace(/[._-]+/g, ' ').trim()
  const is = (text: string) => text.toLowerCase() === name.toLowerCase()

  const known = state.stakeholders.find(({ email }) => email.trim().toLowerCase() === address)
  if (known) return known
  const nameless = state.stakeholders.find(({ email, contact, company }) => !email && (is(contact) || is(company)))
  if (nameless) {
    const reachable = { ...nameless, email: address }
    state.stakeholders = state.stakeholders.map((entry) => (entry === nameless ? reachable : entry))
    return reachable
  }
  const label = WEBMAIL.test(domain) ? '' : (domain.split('.')[0] ?? '')
  const stakeholder: Stakeholder = {
    id: freeId(state, `int-${state.site.id}-${slugId(named?.[1]?.trim() || label)}-${fingerprint(address)}`),
    siteId: state.site.id,
    tradeCode: 'TCE',
    company: label ? label.charAt(0).toUpperCase() + label.slice(1) : name,
    contact: name,
    email: address,
    summoned: false,
  }
  state.stakeholders = [...state.stakeholders, stakeholder]
  return stakeholder
}

const ANSWERED = amongParticulars('store.piece.replyReceived')

/** Marks the reminder that a new mail answers. */
export function detectAnswer(state: DeskState, mail: Piece): void {
  const subject = normalizedSubject(mail.title)
  if (!subject) return
  const reminder = state.pieces.find(
    (piece) =>
      piece.kind === 'reminder' &&
      !ANSWERED.test(piece.meta) &&
      // A folder also brings the mails of before the reminder.
      piece.date.slice(0, 10) <= mail.date.slice(0, 10) &&
      normalizedSubject(piece.title) === subject,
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

/** A subject without what replies and forwards put before it. */
export function normalizedSubject(text: string): string {
  return text
    .replace(/^(?:\s*(?:re|tr|fwd?)\s*:)+/i, '')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .trim()
}
