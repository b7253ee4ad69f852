import { sortFeed } from '../../../core/feedOrder.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import type { DeskState } from '../state.ts'

/** Puts a piece into the dossier, at its place in the feed. Part of a write. */
export function addPiece(state: Pick<DeskState, 'pieces'>, piece: Piece): Piece {
  state.pieces = sortFeed([piece, ...state.pieces])
  return piece
}

/** The reference of the next piece of a kind: PH-13 after PH-07 and PH-12. */
export function nextRef(state: Pick<DeskState, 'pieces'>, tag: string): string {
  const numbers = state.pieces
    .filter((piece) => piece.ref.startsWith(`${tag}-`))
    .map((piece) => Number.parseInt(piece.ref.slice(tag.length + 1), 10) || 0)
  return `${tag}-${String(Math.max(0, ...numbers) + 1).padStart(2, '0')}`
}
