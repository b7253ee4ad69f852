import type { Piece } from '../../../core/siteRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'

/** The place of each kind above the feed. */
const KIND_PLACE: Record<PieceKind, number> = {
  report: 1,
  email: 2,
  teams: 3,
  note: 4,
  photos: 5,
  plan: 6,
  schedule: 7,
  contract: 8,
  pv: 9,
  doe: 10,
  reminder: 11,
  worksheet: 12,
}

/** How many pieces there are of each kind; those without any are left out. */
export function kindCounts(pieces: readonly Piece[]): { kind: PieceKind; count: number }[] {
  const counts = new Map<PieceKind, number>()
  for (const { kind } of pieces) counts.set(kind, (counts.get(kind) ?? 0) + 1)
  return Array.from(counts, ([kind, count]) => ({ kind, count })).toSorted(
    (a, b) => KIND_PLACE[a.kind] - KIND_PLACE[b.kind],
  )
}
