import { hasOwnText } from '../../../core/fileRevision.ts'
import { ERROR_TOO_HEAVY, MAX_PAGES_SIZE } from '../../../core/fileSizeLimits.ts'
import type { PieceReading } from '../../../core/intakeRecords.ts'
import { sortFeed } from '../../../core/feedOrder.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import { isOutOfReach } from '../../../core/outOfReach.ts'
import { bridge, failureText } from '../bridge.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { treatmentPossible } from '../models/modelStatus.ts'
import { modelOf } from '../models/describeConnection.ts'
import { loadNumber } from '../site/loadNumber.ts'
import { knownRefs, offTopicOf } from '../siteContext.ts'
import { type DeskState, getState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { amongParticulars, inEitherLanguage } from '../inEitherLanguage.ts'
import { isAskedInVain } from './findCommitmentsIn.ts'
import { failureWords } from './fileFailures.ts'
import { readableLimit } from './formatFileSize.ts'

// Scans and photos are read from their page images, by a model or by text recognition on this machine.

/** The reading state among a piece's particulars. */
const TO_READ = amongParticulars('store.piece.stateToRead')

/** It takes that place once a piece was read and gave no text. */
const WITHOUT_TEXT = amongParticulars('store.piece.noText')

/** Whether a piece is still on its way to be read. One that gave no text waits for a model, and is not. */
export function isBeingRead({ inProgress, meta }: Piece): boolean {
  return inProgress === true && !WITHOUT_TEXT.test(meta)
}

/** Whether a piece should be read. In a file that gave no text only another model may see more, until the file changes. */
export function wantsReading({ settings }: Pick<DeskState, 'settings'>, piece: Piece): boolean {
  if (isBeingRead(piece)) return true
  if (!piece.inProgress || !treatmentPossible(settings, 'document_reading')) return false
  return !isAskedInVain(settings, 'document_reading', piece)
}

/** Reads a piece that is still in progress when its turn comes; "pending" when that has to be done again. */
export async function readPiece({ id }: Pick<Piece, 'id'>): Promise<'read' | 'pending' | void> {
  const { site } = getState()
  const piece = find(id)
  if (!bridge().native || !piece?.href || !piece.inProgress) return
  const asked = loadNumber
  // The user may have opened another site, or replaced the file under the same name.
  const isCurrent = () => loadNumber === asked && !getState().frozen && find(id)?.revision === piece.revision
  try {
    const reading = await bridge().readPiece(site.id, piece.href, offTopicOf(getState()).has(piece))
    if (!isCurrent()) return
    if (reading === 'pending') return reading
    if (!reading) return noteWithoutText(piece)
    addReading(id, reading)
    return 'read'
  } catch (error) {
    if (isCurrent()) giveUp(piece, failureText(error))
  }
}

const NOTE_MS = 500
/** Pieces that have just given no text, and the state of their files. Photos come by the hundred and are noted together. */
const withoutText = new Map<string, string | undefined>()

/** The piece stays in progress, for whoever sees more in it. */
function noteWithoutText({ id, revision }: Piece): void {
  if (withoutText.size === 0) setTimeout(noteAll, NOTE_MS)
  withoutText.set(id, revision)
}

function noteAll(): void {
  const isMeant = ({ id, revision }: Piece) => withoutText.has(id) && withoutText.get(id) === revision
  set((state) => {
    state.pieces = state.pieces.map((piece) => (isMeant(piece) ? withoutMoreText(piece, state) : piece))
  })
  withoutText.clear()
}

function withoutMoreText(piece: Piece, { settings }: Pick<DeskState, 'settings'>): Piece {
  const stated = (state: string) => piece.meta.replace(TO_READ, ` · ${state}`)
  if (hasOwnText(piece)) return { ...piece, inProgress: false, meta: stated(t('store.piece.stateIndexed')) }
  const askedInVain = treatmentPossible(settings, 'document_reading') && modelOf(settings, 'document_reading')
  const meta = stated(t('store.piece.noText'))
  return { ...piece, meta, text: withoutPromise(piece.text), ...(askedInVain && { askedInVain }) }
}

/** A piece's text without the sentence that it will be read. */
function withoutPromise(text: string): string {
  return inEitherLanguage('store.piece.willBeRead').reduce((rest, promise) => rest.replace(` ${promise}`, ''), text)
}

/** The few words that a PDF holds as text are exact, which what is read from its images is not. */
function withOwnText(piece: Piece, read: string): string {
  const spaced = (text: string) => text.replace(/\s+/g, ' ')
  if (!piece.inProgress || !hasOwnText(piece) || spaced(read).includes(spaced(piece.text))) return read
  return `${piece.text}\n\n${read}`
}

function find(id: string): Piece | undefined {
  return getState().pieces.find((piece) => piece.id === id)
}

/** Applies what a piece was read to say. */
export function addReading(pieceId: string, reading: PieceReading): void {
  const { readable, text, nature, date, model, pages, kindPending } = reading
  set((state) => {
    const piece = state.pieces.find(({ id, siteId }) => id === pieceId && siteId === state.site.id)
    if (!piece) return
    const others = state.kindPending.filter((id) => id !== pieceId)
    state.kindPending = kindPending ? [...others, pieceId] : others
    const pageCount = t('store.piece.pageCount', { count: pages })
    const meta = [
      piece.meta.replace(TO_READ, '').replace(WITHOUT_TEXT, ''),
      t(readable ? 'store.piece.readBy' : 'store.piece.describedBy', { model }),
      ...(pages > 1 && !piece.meta.startsWith(pageCount) ? [pageCount] : []),
    ]
    const { askedInVain: _, ...read } = piece
    const after: Piece = {
      ...read,
      text: withOwnText(piece, text),
      inProgress: false,
      ...(readable && treatmentPossible(state.settings, 'commitment_extraction') && { commitmentsOwed: true }),
      ...(date && { date: `${date}T${piece.date.split('T')[1] ?? '12:00:00'}` }),
      meta: meta.join(' · '),
      refs: [...new Set([...piece.refs, ...refsIn(text, knownRefs(state))])],
    }
    state.pieces = sortFeed(state.pieces.map((entry) => (entry === piece ? after : entry)))
    journal(state, {
      kind: 'ocr',
      title: t(`store.journal.${readingTitle(readable, model)}`, { ref: piece.ref }),
      link: { type: 'piece', id: piece.id },
      detail: t('store.journal.pieceReadDetail', { nature, n: text.length }),
      tools: [model],
    })
  })
}

/** The text recognition on this machine is no model, and the journal says so. */
function readingTitle(readable: boolean, model: string): 'pieceRead' | 'pieceDescribed' | 'ocrRead' {
  if (model.startsWith('tesseract:')) return 'ocrRead'
  return readable ? 'pieceRead' : 'pieceDescribed'
}

/** A file that will never be read says so; one whose reader failed is read when its folder is read again. */
function giveUp(piece: Piece, reason: string): void {
  if (reason.includes(ERROR_TOO_HEAVY)) {
    const limit = readableLimit(MAX_PAGES_SIZE)
    leaveUnread(piece, t('store.piece.stateNotRead'), t('store.piece.tooHeavyToRead', { limit }))
    const name = piece.file ?? piece.title
    toast(t('store.toast.pieceNotRead'), t('store.toast.pieceTooHeavyPages', { name, limit }))
  } else if (!isPassing(reason)) {
    const error = failureWords(reason)
    // What was dropped from elsewhere may not be opened after a restart, until it is dropped again.
    // What took too long may have met a busy machine.
    const outOfReach = isOutOfReach(reason) || ['chemin_non_autorise', 'reading_timeout'].includes(reason)
    leaveUnread(piece, t('store.piece.stateUnreadable'), t('store.piece.couldNotOpen', { error }), outOfReach)
  }
}

/** The application itself could not go on: one of its parts was away, or its database could not note the call. */
const OWN_TROUBLE = /indexer_stopped|app_closing|^bridge_|^database |disk I\/O error/

/** Whether something failed that may be in order the next time, and not the file. A model's failures are no error. */
function isPassing(reason: string): boolean {
  return (isOutOfReach(reason) && !/^E(?:ACCES|PERM)/.test(reason)) || OWN_TROUBLE.test(reason)
}

function leaveUnread({ id }: Piece, reading: string, explanation: string, outOfReach = false): void {
  set((state) => {
    state.pieces = state.pieces.map((piece) =>
      piece.id === id
        ? {
            ...piece,
            inProgress: false,
            ...(outOfReach && { outOfReach }),
            meta: piece.meta.replace(TO_READ, ` · ${reading}`),
            text: `${withoutPromise(piece.text)} ${explanation}`,
          }
        : piece,
    )
  })
}
