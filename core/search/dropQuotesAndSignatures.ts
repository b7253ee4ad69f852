// Whose words a piece holds. A reply carries older mails whose promises it may withdraw, and what the application wrote
// itself proves nothing.

import type { Piece } from '../siteRecords.ts'
import { patternOf } from '../wording/patternOfText.ts'
import { FORMER_SUBJECTS } from '../wording/reminders.ts'
import { WORDING } from '../wording/wording.ts'
import { normalize } from './withoutAccents.ts'

type Writing = Pick<Piece, 'text'> & Partial<Pick<Piece, 'kind' | 'title'>>

/** Up to the first reference: what follows names the actions. */
const SUBJECT_BEGINNINGS = [
  ...Object.values(WORDING).map(
    ({ reminder }) => reminder.subject('{{site}}', '{{ref}}', '', 1).split(/(?<={{ref}})/)[0]!,
  ),
  ...FORMER_SUBJECTS,
].map((text) => patternOf(text, { site: String.raw`\w{1,4}`, ref: String.raw`[A-Z]{1,3}-\d` }))

const REMINDER_SUBJECT = new RegExp(`^(?:${SUBJECT_BEGINNINGS.join('|')})`)
/** Behind "RE: " and "[EXTERNE] " too. */
const REMINDER_NAMED = new RegExp(String.raw`(?:^|[:\]]\s*)(?:${SUBJECT_BEGINNINGS.join('|')})`)

/** Whether a subject is that of a reminder, of any site, or of an answer to one. */
export function isOfReminder(subject: string): boolean {
  return REMINDER_NAMED.test(subject)
}

/** A sent reminder, also as the mail that was saved into the folder; a filed worksheet or agenda. */
export function isOwnWriting({ kind, title, author, file }: Piece): boolean {
  if (kind === 'email') return REMINDER_SUBJECT.test(title)
  return kind === 'reminder' || kind === 'worksheet' || (author === 'Quillbeam' && !file)
}

const QUOTED = /^[ \t]*>.*\n?/gm
/** "Le 12 mars 2026 à 09:15, Paul Petit <paul@petit.fr> a écrit :", on up to three lines. */
const ANNOUNCEMENT =
  /^[ \t]*(?:(?:Le|On) (?=.*(?:\d{4}|\d:\d\d))(?:.{0,200}[^.\n]\n(?!(?:Le|On) )){0,2}?)?.{0,200}?(?:\ba\s+écrit|\bwrote)\s*:[ \t]*(?:\n|$)/m
/** Other programs put the older mail's head above it, and mark none of its lines. */
const OLDER_HEAD =
  /^[ \t]*(?:-{2,} ?(?:message d.origine|original message|mail original|message original)|(?:_{8,}\s*)?\*?(?:de|from) ?:.*\n+(?:.*\n+){0,2}?[ \t]*\*?(?:envoyé|sent|date) ?:)/im

/** A piece's text without the older mails that it quotes. What is forwarded is the very thing that a mail says. */
export function ownText(piece: Writing): string {
  const { kind, text } = piece
  if (kind !== 'email') return text
  let own = isForward(piece) ? unmarkedForward(text) : before(text, OLDER_HEAD)
  for (let found = ANNOUNCEMENT.exec(own); found; found = ANNOUNCEMENT.exec(own)) {
    const rest = own.slice(found.index + found[0].length)
    if (!/^\s*>/.test(rest)) {
      if (!isForward(piece) && /^\s*(?:Le|On) .*\d/s.test(found[0])) own = own.slice(0, found.index)
      break
    }
    own = own.slice(0, found.index) + rest
  }
  return own.replace(QUOTED, '\n').trim()
}

/** Some programs mark a forwarded mail as they mark a quoted one. What it quotes itself then has two marks. */
function unmarkedForward(text: string): string {
  return /^[ \t]*\*?(?:de|from) ?:/im.test(text) ? text : text.replace(/^[ \t]*> ?/gm, '')
}

const GREETING =
  /^(?:bonjour|bonsoir|madame|monsieur|messieurs|ch[eè]re?|hello|hi|dear)\b[^,.!?\n]{0,40}[,.!]?[ \t]*\n/i
const FAREWELL =
  /^[ \t]*(?:(?:bien |très )?cordialement|cdl?t|bien à (?:vous|toi)|(?:sincères |meilleures )?salutations|(?:best |kind )?regards|--)(?:[,.].{0,40})?[ \t]*$/im

/** What a piece says: of a mail neither the greeting nor the signature and its legal notice. */
export function statementOf(piece: Writing): string {
  const text = ownText(piece)
  if (piece.kind !== 'email' || isForward(piece)) return text
  const body = before(text, FAREWELL)
  const postscript = /^P\.?-?S\b.*(?:\n.+)*/m.exec(text.slice(body.length))?.[0] ?? ''
  return `${body.replace(GREETING, '')}\n${postscript}`.trim()
}

/** What may answer a question: of a mail neither the greeting nor its writer's mere name at the end. */
export function answerOf(piece: Writing & Pick<Piece, 'author'>): string {
  const text = ownText(piece)
  if (piece.kind !== 'email') return text
  const lastLine = text.lastIndexOf('\n') + 1
  const names = normalize(piece.author ?? '').split(' ')
  const isName = normalize(text.slice(lastLine))
    .split(' ')
    .every((word) => names.some((name) => name.startsWith(word)))
  return (isName ? text.slice(0, lastLine) : text).replace(GREETING, '')
}

/** What stands below a mail's farewell. */
export function signatureOf(piece: Writing): string {
  const text = ownText(piece)
  return isForward(piece) ? '' : text.slice(before(text, FAREWELL).length)
}

function isForward({ title = '' }: Writing): boolean {
  return /^\s*(?:tr|fwd?)\s*:/i.test(title)
}

function before(text: string, mark: RegExp): string {
  const at = text.search(mark)
  return at < 0 ? text : text.slice(0, at)
}
