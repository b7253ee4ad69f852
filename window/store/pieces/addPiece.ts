import { sortFeed } from '../../../core/feedOrder.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import type { DeskState } from '../state.ts'

/** Puts a piece into the dossier, at its place in the feed. Part of a write. */
export function addPiece(state: Pick<DeskState, 'pieces'>, piece: Piece): Piece {
  state.pieces = sortFeed([piece, ...state.pieces])
  return piece
}
