import { COMPANIES, PEOPLE } from '../../../core/demo/demoPeople.ts'
import { emailPiece } from '../../../core/reportsAndMailsInFeed.ts'
import type { Commitment, IsoDay, MailboxEmail, Piece } from '../../../core/siteRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'
import { REVISED_DRAWINGS } from '../../../core/demo/demoReports.ts'
import { fieldPieces } from '../../../core/demo/demoPieces.ts'
import { time } from '../interfaceDates.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { addPiece, nextRef } from '../pieces/addPiece.ts'
import { type DeskState, edit } from '../state.ts'

// What arrives on the demonstration site when its scenes play. Its texts are French, like the rest of its dossier.

/** The pieces of this morning's visit that were not there yet. */
export function fieldArrival(): Piece[] {
  const arrived = edit((state) => {
    const known = new Set(state.pieces.map(({ id }) => id))
    const added = fieldPieces(state.site.id, state.today)
      .filter(({ id }) => !known.has(id))
      .map((piece) => addPiece(state, { ...piece, ref: freeRef(state, piece.ref) }))
    if (added.length === 0) return added
    journal(state, {
      kind: 'field',
      title: t('shell.toast.fieldArrived'),
      detail: t('store.journal.fieldDetail', { refs: added.map(({ ref }) => ref).join(' + ') }),
      tools: ['Quillbeam Mobile'],
    })
    return added
  })
  return arrived ?? []
}

/** The designer's mail; null when it was there already. */
export function emailArrival(): Piece | null {
  return edit((state) => {
    const email = emailArrived(state.site.id, state.today)
    if (state.emails.some(({ id }) => id === email.id)) return null
    state.emails = [...state.emails, email]
    const piece = addPiece(state, emailPiece(email, state.emails.length, t('store.piece.toSort')))
    journal(state, {
      kind: 'email',
      title: t('store.journal.emailRead'),
      link: { type: 'piece', id: piece.id },
      detail: `${email.from} — ${email.subject}`,
      tools: ['Outlook'],
    })
    return piece
  })
}

/** The designer's answer about the drawings. */
function emailArrived(siteId: string, today: IsoDay): MailboxEmail {
  return {
    id: `em-${siteId}-4`,
    siteId,
    from: PEOPLE.designer,
    company: COMPANIES.designer,
    subject: 'RE: Plans EXE réservations gaines R+3 — visa',
    receivedAt: `${today}T09:12:00`,
    excerpt:
      'Bonjour Hélène, Les plans de réservation du R+3, indice C, sont visés avec une observation : la trémie CVC du palier C est à décaler de 15 cm. Merci de nous faire parvenir un indice D sous 8 jours.',
    commitments: [
      {
        description: REVISED_DRAWINGS,
        owner: PEOPLE.CVC,
        deadline: '2026-07-23',
        tradeCode: 'CVC',
        disposition: 'new-action',
      },
    ],
    status: 'to-sort',
  }
}

/** A photographed page, as its scene reads it. */
export interface OcrSample {
  id: 'note' | 'slip'
  title: string
  /** The photo's name. */
  file: string
  kind: PieceKind
  /** Given to the piece while no other has it. */
  ref: string
  meta: string
  author: string
  rows: OcrRow[]
  commitments: Commitment[]
  refs: string[]
}

/** A line of the page: where it stands on it, in a drawing of 600 by 800, and how surely it was read. */
export interface OcrRow {
  x: number
  y: number
  w: number
  h: number
  text: string
  confidence: number
}

/** The piece that comes of a page that was read; null on a read-only site. */
export function addOcr(sample: OcrSample): Piece | null {
  return edit((state) => {
    const { kind, title, meta, author, file, refs, commitments, rows } = sample
    const ref = freeRef(state, sample.ref)
    const piece = addPiece(state, {
      ...writtenNow(state, ref),
      kind,
      title,
      meta,
      author,
      file,
      text: rows.map(({ text }) => text).join(' '),
      refs,
      commitments,
      commitmentsProcessed: false,
    })
    journal(state, {
      kind: 'ocr',
      title: t('store.journal.ocrRead', { ref }),
      link: { type: 'piece', id: piece.id },
      detail: t('store.journal.ocrDetail', { rows: rows.length, commitments: commitments.length }),
      tools: ['OCR'],
    })
    return piece
  })
}

/** A note that the application writes by itself; null on a read-only site. */
export function addNote(title: string, text: string, refs: string[], meta: string): Piece | null {
  return edit((state) =>
    addPiece(state, {
      ...writtenNow(state, nextRef(state, 'NT')),
      kind: 'note',
      title,
      meta: `${meta} · Quillbeam`,
      author: 'Quillbeam',
      text,
      refs,
    }),
  )
}

/** The reference that a scene has in mind for its piece, or the next of its kind when another piece has it. */
function freeRef(state: DeskState, ref: string): string {
  return state.pieces.some((piece) => piece.ref === ref) ? nextRef(state, ref.split('-')[0]!) : ref
}

function writtenNow({ site, today }: DeskState, ref: string): Pick<Piece, 'id' | 'siteId' | 'ref' | 'date'> {
  const id = `pc-${site.id}-${ref.toLowerCase()}-${Date.now().toString(36)}`
  return { id, siteId: site.id, ref, date: time(today) }
}
