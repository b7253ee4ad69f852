import { addDaysIso } from '../../../core/dates.ts'
import type { IsoDay, Piece, PieceKind } from '../../../core/records.ts'
import type { Translate } from '../../../locales/text.ts'
import { formatDateLong } from '../../store/days.ts'

/** The order of the kinds above the feed. */
const KIND_ORDER: readonly PieceKind[] = [
  'report',
  'email',
  'teams',
  'note',
  'photos',
  'plan',
  'schedule',
  'contract',
  'pv',
  'doe',
  'reminder',
  'worksheet',
]

/** How many pieces there are of each kind; those without any are left out. */
export function kindCounts(pieces: readonly Piece[]): { kind: PieceKind; count: number }[] {
  const counts = new Map<PieceKind, number>()
  for (const { kind } of pieces) counts.set(kind, (counts.get(kind) ?? 0) + 1)
  return KIND_ORDER.flatMap((kind) => {
    const count = counts.get(kind)
    return count ? [{ kind, count }] : []
  })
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
