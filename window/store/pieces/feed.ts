import { sortFeed } from '../../../core/pieces.ts'
import type { Piece } from '../../../core/records.ts'
import { textOf, type TextKey } from '../../../locales/text.ts'
import type { DeskState } from '../state.ts'

/** Puts a piece into the dossier, at its place in the feed. Part of a write. */
export function addPiece(state: Pick<DeskState, 'pieces'>, piece: Piece): Piece {
  state.pieces = sortFeed([piece, ...state.pieces])
  return piece
}

/** A text that was written into the document, in whichever language the interface had then. */
export function inEitherLanguage(key: TextKey): string[] {
  return [textOf(key, 'fr'), textOf(key, 'en')]
}
