import { memo } from 'react'
import type { Piece } from '../../../core/siteRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'
import { Choice, Choices } from '../../look/Choice.tsx'
import { useText } from '../../store/interfaceLanguage.ts'

interface KindFiltersProps {
  pieces: readonly Piece[]
  filter: PieceKind | null
  onFilter: (kind: PieceKind | null) => void
}

/** The kinds above the feed, with how many pieces each holds. */
export const KindFilters = memo(function KindFilters({ pieces, filter, onFilter }: KindFiltersProps) {
  const t = useText()
  return (
    <Choices underlined label={t('dossier.feed.filterByKind')} className="feed-kinds">
      <Choice text={t('dossier.feed.all')} chosen={filter === null} onClick={() => onFilter(null)} />
      {kindCounts(pieces).map(({ kind, count }) => (
        <Choice
          key={kind}
          text={`${t(`labels.pieceTag.${kind}`)} ${count}`}
          title={t(`labels.pieceKind.${kind}`)}
          chosen={filter === kind}
          onClick={() => onFilter(filter === kind ? null : kind)}
        />
      ))}
    </Choices>
  )
})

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
