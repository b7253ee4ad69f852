import type { PieceKind } from '../../../core/pieceKinds.ts'
import type { DeskState } from '../state.ts'

export const PIECE_REF_PREFIX: Record<PieceKind, string> = {
  report: 'CR',
  email: 'EM',
  teams: 'TM',
  plan: 'PL',
  schedule: 'PG',
  contract: 'MA',
  pv: 'PV',
  doe: 'DO',
  photos: 'PH',
  note: 'NT',
  reminder: 'RL',
  worksheet: 'FT',
}

/** PH-13 after PH-07 and PH-12. */
export function nextRef(state: Pick<DeskState, 'pieces'>, tag: string): string {
  const numbers = state.pieces
    .filter((piece) => piece.ref.startsWith(`${tag}-`))
    .map((piece) => Number.parseInt(piece.ref.slice(tag.length + 1), 10) || 0)
  return `${tag}-${String(Math.max(0, ...numbers) + 1).padStart(2, '0')}`
}
