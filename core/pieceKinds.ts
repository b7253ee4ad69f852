/**
 * Every piece has one of these kinds, and the record below gives each its reference prefix; a kind
 * added without one fails type checking.
 */
export type PieceKind =
  | 'report'
  | 'email'
  | 'teams'
  | 'plan'
  | 'schedule'
  | 'contract'
  | 'pv'
  | 'doe'
  | 'photos'
  | 'note'
  | 'reminder'
  | 'worksheet'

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
