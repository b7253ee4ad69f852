import type { FileLeftEvent } from '../../../core/intakeRecords.ts'
import { sortFeed } from '../../../core/feedOrder.ts'
import { cameByMail, liesWithMail } from '../../../core/siteFolderNames.ts'
import { saidTwice } from '../../../core/register/pendingCommitments.ts'
import type { Commitment, Piece } from '../../../core/siteRecords.ts'
import { type PieceKind, PIECE_REF_PREFIX } from '../../../core/pieceKinds.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { workbooksGone } from '../register/takeWorkbooks.ts'
import { type DeskState, set } from '../state.ts'
import { titleOf } from './pieceTitleDateDetails.ts'
import { nextRef } from './addPiece.ts'

// A piece is its file, wherever that lies: it follows it to another place with all that it remembers, and leaves the
// dossier with it.

/** The pieces that have left the open site's dossier in this session, by the paths of their files. */
const gone = new Map<string, Piece>()

/** Takes over that files of the open site have been renamed, moved or deleted. */
export function filesLeft(left: FileLeftEvent[]): void {
  if (left.length === 0) return
  const moves = new Map(left.flatMap(({ path, to, kind }) => (to ? [[path, { to, kind }]] : [])))
  const lost = new Set(left.flatMap(({ path, to }) => (to ? [] : path)))
  set((state) => {
    if (moves.size > 0) moveWithFiles(state, moves)
    const pieces = state.pieces.filter(({ href }) => href && lost.has(href))
    if (pieces.length === 0) return
    takeOut(state, pieces)
    const names = pieces.slice(0, 5).map(({ file, title }) => file ?? title)
    journal(state, {
      kind: 'dossier',
      title: t('store.journal.filesGone', { count: pieces.length }),
      detail: [...names, ...(pieces.length > names.length ? ['…'] : [])].join(' · '),
      tools: ['Indexeur'],
    })
  })
}

/** Everything that names a file by its path names the new one. */
function moveWithFiles(state: DeskState, moves: Map<string, { to: string; kind: PieceKind | undefined }>): void {
  const arrived = new Set(Array.from(moves.values(), ({ to }) => to))
  for (const path of arrived) gone.delete(path)
  state.pieces = state.pieces.flatMap((piece) => {
    const move = moves.get(piece.href ?? '')
    if (move) return { ...movedTo(piece, move.to), ...(move.kind && { kind: move.kind }) }
    // Whatever lay there before is not there any more.
    return arrived.has(piece.href ?? '') ? [] : piece
  })
  const moved = <Entry extends { path: string }>(entry: Entry): Entry => {
    const move = moves.get(entry.path)
    return move ? { ...entry, path: move.to } : entry
  }
  if (state.folderLists.some(({ files }) => files.some(({ path }) => moves.has(path)))) {
    state.folderLists = state.folderLists.flatMap((list) => {
      // A workbook that the user takes out of a mail is read anew: its lines may be for the register now.
      const isTakenOut = ({ path }: { path: string }) =>
        moves.has(path) && liesWithMail(path) && !liesWithMail(moves.get(path)!.to)
      const files = list.files.filter((file) => list.isIn || !isTakenOut(file)).map(moved)
      return files.length > 0 || list.files.length === 0 ? { ...list, files } : []
    })
  }
}

function movedTo({ aboutSite, ...piece }: Piece, path: string): Piece {
  const { href = '', file = '', title, revision } = piece
  const name = path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1).slice(0, 160)
  return {
    ...piece,
    href: path,
    file: name,
    ...(title === titleOf(file) && { title: titleOf(name) }),
    // A mail that the user files by hand is about the site.
    ...(aboutSite !== undefined && cameByMail(path) && { aboutSite }),
    ...(revision && { revision: path + revision.slice(href.length) }),
  }
}

/** Takes pieces out of the dossier whose files are gone. Part of a write. */
export function takeOut(state: DeskState, pieces: Piece[]): void {
  const left = new Set(pieces)
  const stay = state.pieces.filter((piece) => !left.has(piece))
  const answered = answeredInCopy(state.pieces)
  state.pieces = stay.map((piece) => {
    if (!piece.commitments?.some((one) => answered.has(one))) return piece
    const commitments = piece.commitments.map((one) => (answered.has(one) ? { ...one, processed: true } : one))
    return { ...piece, commitments }
  })
  for (const [path, { siteId }] of gone) if (siteId !== state.site.id) gone.delete(path)
  for (const piece of pieces) if (piece.href) gone.set(piece.href, piece)
  // Nothing is asked about a workbook that is gone.
  const paths = new Set(pieces.map(({ href = '' }) => href))
  workbooksGone(state, paths)
}

/** The promises that the user has answered in the other copy of their mail, which may be the one that goes. */
function answeredInCopy(pieces: readonly Piece[]): Set<Commitment> {
  const said = pieces.flatMap((piece) => (piece.commitments ?? []).map((commitment) => ({ piece, commitment })))
  return new Set(
    saidTwice(said).flatMap(([{ commitment: one }, { commitment: other }]) => {
      if (one.processed) return other
      return other.processed ? one : []
    }),
  )
}

/** A deletion was undone, or a drive is there again: these files find their pieces as they left them. Part of a write. */
export function bringBack(state: DeskState, paths: string[]): void {
  if (gone.size === 0) return
  for (const path of paths) {
    const piece = gone.get(path)
    if (!piece || !gone.delete(path) || piece.siteId !== state.site.id) continue
    const isTaken = state.pieces.some(({ ref }) => ref === piece.ref)
    const ref = isTaken ? nextRef(state, PIECE_REF_PREFIX[piece.kind]) : piece.ref
    state.pieces = sortFeed([...state.pieces, { ...piece, ref }])
  }
}
