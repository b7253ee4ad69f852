import { addDaysIso } from '../../../core/dates.ts'
import type { IsoDay, Piece, PieceKind } from '../../../core/siteRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { formatDateLong } from '../../store/interfaceDates.ts'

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

/** The heading of a piece's day. */
function labelDay(translate: Translate, date: string, today: IsoDay): string {
  const day = date.slice(0, 10)
  if (!day) return translate('labels.noDeadline')
  if (day === today) return translate('dossier.feed.today')
  if (day > today) return translate('dossier.feed.upcoming', { day: formatDateLong(day) })
  return day === addDaysIso(today, -1) ? translate('dossier.feed.yesterday') : formatDateLong(day)
}

/** A heading of the feed. */
interface Day {
  day: IsoDay
  heading: string
}

/** The pieces in their order, with a heading wherever another day begins. */
export function byDay(pieces: readonly Piece[], t: Translate, today: IsoDay): (Day | Piece)[] {
  const lines: (Day | Piece)[] = []
  let last: Day | undefined
  for (const piece of pieces) {
    const day = piece.date.slice(0, 10)
    if (day !== last?.day) {
      const heading = labelDay(t, day, today)
      const next = { day, heading }
      if (heading !== last?.heading) lines.push(next)
      last = next
    }
    lines.push(piece)
  }
  return lines
}
