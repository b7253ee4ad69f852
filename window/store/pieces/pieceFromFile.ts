import { compareRevisions, dossierFile, revisionOf } from '../../../core/fileRevision.ts'
import { ERROR_TOO_HEAVY, MAX_INDEXING_SIZE } from '../../../core/fileSizeLimits.ts'
import type { FileSource, IndexedFile } from '../../../core/intakeRecords.ts'
import { sortFeed } from '../../../core/feedOrder.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { isPromise } from '../../../core/register/pendingCommitments.ts'
import { patternOf } from '../../../core/wording/patternOfText.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import { PIECE_REF_PREFIX } from '../../../core/pieceKinds.ts'
import { isOutOfReach } from '../../../core/outOfReach.ts'
import { formatDateShort } from '../interfaceDates.ts'
import { fingerprint } from '../../../core/fingerprint.ts'
import { t } from '../interfaceLanguage.ts'
import { registerText } from '../register/takeWorkbooks.ts'
import { knownRefs } from '../siteContext.ts'
import type { DeskState } from '../state.ts'
import { inEitherLanguage } from '../inEitherLanguage.ts'
import { commitmentCount, keptPromises } from './keepCommitments.ts'
import { failureWords } from './fileFailures.ts'
import { readableLimit, readableSize } from './formatFileSize.ts'
import { isUnread, isUnreadable } from './unreadableFiles.ts'
import { nextRef } from './addPiece.ts'
import { dateOf, metaOf, titleOf } from './pieceTitleDateDetails.ts'

// How a file stands in the dossier.

/** The piece of a file. One that the dossier already holds in the same state stays the same record. */
export function pieceFromFile(state: DeskState, file: IndexedFile, source: FileSource, shelf: Shelf): Piece {
  const revision = file.path ? revisionOf(file) : undefined
  const before = shelf.byPath.get(file.path)
  const wasMisread = Boolean(before && file.subject && EMPTY.test(before.text))
  if (before && !wasMisread && file.toRead && file.error && !before.inProgress && !isUnread(before)) {
    // Another program holds the file just now, or this same file was read before: what was read of it stays.
    if (isOutOfReach(file.error)) return before.outOfReach ? before : { ...before, outOfReach: true }
    const filed = dossierFile(before)
    if (filed?.date === file.date && filed.size === file.size) return before
  }

  const change = before && revision && !wasMisread ? changeOf(before, file, revision) : 'different'
  if (before && change === 'same') return sameFile(before, file, revision, shelf)

  const name = file.name.slice(0, 160)
  const title = titleOf(name, file.subject)
  const text = textOf(state, file, name, source)
  const ref = before?.ref ?? nextPieceRef(state, PIECE_REF_PREFIX[file.kind], shelf)
  const kept =
    before && change === 'same-text'
      ? keptOf(before)
      : { kind: file.kind, ...(before && keptPromises(state, before, text)) }
  const promises = (kept.commitments ?? []).filter(isPromise)
  const found = refsIn(`${title} ${text}`, shelf.knownRefs)
  const piece: Piece = {
    id: before?.id ?? `pc-${state.site.id}-${ref.toLowerCase()}-${fingerprint(file.path || `${name}:${Date.now()}`)}`,
    siteId: state.site.id,
    ref,
    title,
    date: dateOf(state, file, source),
    meta: [metaOf(state, file, source), commitmentCount(promises)].filter(Boolean).join(' · '),
    text,
    refs: [...new Set([...found, ...promises.flatMap(({ actionRef }) => actionRef ?? [])])],
    inProgress: file.toRead && !isUnreadable(file),
    ...(isOutOfReach(file.error) && { outOfReach: true }),
    file: name,
    ...(file.author && { author: file.author.replace(/^<([^<>]+)>$/, '$1') }),
    ...(revision && { href: file.path, revision }),
    ...(file.modified && { modified: file.modified }),
    ...kept,
  }
  if (!before) shelf.newest.set(PIECE_REF_PREFIX[file.kind], piece)
  return piece
}

/** Earlier versions said so of messages too that are encrypted, or hold only files. */
const EMPTY = new RegExp(
  `^(?:${inEitherLanguage('store.piece.emptyFile')
    .map((text) => patternOf(text))
    .join('|')})$`,
)

function changeOf(before: Piece, file: IndexedFile, revision: string): ReturnType<typeof compareRevisions> {
  if (before.outOfReach && isUnread(before) && !isOutOfReach(file.error)) return 'different'
  if (before.revision) {
    const change = compareRevisions(before.revision, revision)
    // Two scans without a text have nothing in common.
    return change === 'same-text' && (!file.text || before.inProgress) ? 'different' : change
  }
  // Pieces of earlier versions do not tell which state of the file they come from.
  if (before.inProgress) return 'different'
  return (file.text ? file.text === before.text : file.toRead && before.text) ? 'same' : 'different'
}

/** The register may have grown since, the folder moved, and a mail been saved again. */
function sameFile(before: Piece, { modified }: IndexedFile, revision: string | undefined, { knownRefs }: Shelf): Piece {
  const found = refsIn(`${before.title} ${before.text}`, knownRefs)
  const refs = [...new Set([...before.refs, ...found])].filter((ref) => !knownRefs || knownRefs.includes(ref))
  const { outOfReach, ...reached } = before
  const kept = outOfReach && !isUnread(before) ? reached : before
  if (refs.join() === before.refs.join() && revision === before.revision && modified === before.modified) return kept
  return { ...kept, refs, ...(revision && { revision }), ...(modified && { modified }) }
}

/** What has been found out about a text holds for it wherever it stands, and so does what is still to be found out. */
function keptOf(before: Piece): Pick<Piece, 'kind'> & Partial<Piece> {
  const { kind, commitments, commitmentsProcessed, aboutSite, commitmentsOwed, searchedText } = before
  return {
    kind,
    ...(commitmentsOwed && { commitmentsOwed }),
    ...(searchedText !== undefined && { searchedText }),
    ...(commitments && { commitments }),
    ...(commitments && commitmentsProcessed !== undefined && { commitmentsProcessed }),
    ...(aboutSite !== undefined && { aboutSite }),
  }
}

function nextPieceRef(state: DeskState, tag: string, { newest }: Shelf): string {
  const last = newest.get(tag)
  return nextRef(last ? { pieces: [last] } : state, tag)
}

function textOf(state: DeskState, file: IndexedFile, name: string, source: FileSource): string {
  const size = readableSize(file.size)
  if (file.error === ERROR_TOO_HEAVY) {
    return t('store.piece.tooHeavy', { name, size, limit: readableLimit(MAX_INDEXING_SIZE) })
  }
  const text = registerText(state, file) ?? file.text
  if (text) return text
  if (file.attachments) return t('store.piece.onlyAttachments', { names: file.attachments.join(', ') })
  if (!file.toRead && file.subject) return t('store.piece.emptyMessage')
  if (!file.toRead) return t('store.piece.emptyFile', { name, size })

  const photo = file.kind === 'photos'
  const arrival =
    source === 'drop' ? (photo ? 'photoDropped' : 'pieceDropped') : photo ? 'photoArrived' : 'pieceArrived'
  return [
    t(`store.piece.${arrival}`, { day: formatDateShort(state.today), name, size }),
    t(isUnreadable(file) ? 'store.piece.notReadable' : 'store.piece.willBeRead'),
    ...(file.error ? [t('store.piece.readError', { error: failureWords(file.error) })] : []),
  ].join(' ')
}

/** The dossier while many files come into it: nothing is looked for from the start at each of them. */
interface Shelf {
  byPath: Map<string, Piece>
  /** The newest piece of each kind's tag. */
  newest: Map<string, Piece>
  /** What is new since the dossier was shelved, by id. */
  changed: Map<string, Piece>
  knownRefs: string[] | undefined
}

/** The shelf as the last files left it, by the list of pieces that it stands for. */
const shelves = new WeakMap<Piece[], Shelf>()

export function shelve(state: Pick<DeskState, 'pieces' | 'actions'>): Shelf {
  const { byPath, newest } = shelves.get(state.pieces) ?? { byPath: filesOf(state.pieces), newest: new Map() }
  shelves.delete(state.pieces)
  return { byPath, newest, changed: new Map(), knownRefs: knownRefs(state) }
}

function filesOf(pieces: Piece[]): Map<string, Piece> {
  return new Map(pieces.flatMap((piece) => (piece.href ? [[piece.href, piece]] : [])))
}

export function put({ byPath, changed }: Shelf, piece: Piece): void {
  changed.set(piece.id, piece)
  if (piece.href) byPath.set(piece.href, piece)
}

/** Brings what is new into the dossier, each piece in the place of the one that it follows. Part of a write. */
export function unshelve(state: Pick<DeskState, 'pieces'>, shelf: Shelf): void {
  const { changed } = shelf
  if (changed.size > 0) {
    const added = new Map(changed)
    const pieces = state.pieces.map((piece) => {
      added.delete(piece.id)
      return changed.get(piece.id) ?? piece
    })
    state.pieces = sortFeed([...pieces, ...added.values()])
  }
  shelves.set(state.pieces, shelf)
}
