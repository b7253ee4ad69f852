/*
 * Lays headings between the pieces of the feed in a single pass. Each piece is compared with the
 * one before it and nothing is sorted here, so a day that turns up again further down gets its
 * heading again.
 */
import { addDaysIso } from '../../../core/dates.ts'
import type { IsoDay, Piece } from '../../../core/siteRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { formatDateLong } from '../../store/interfaceDates.ts'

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
      // Two days may be worded alike; the heading then isn't repeated, though `last` still moves
      // on to the new day.
      if (heading !== last?.heading) lines.push(next)
      last = next
    }
    lines.push(piece)
  }
  return lines
}

/** The heading of a piece's day. */
function labelDay(translate: Translate, date: string, today: IsoDay): string {
  const day = date.slice(0, 10)
  // This must come first: an empty day sorts before every other and would end up being formatted
  // as a date.
  if (!day) return translate('labels.noDeadline')
  if (day === today) return translate('dossier.feed.today')
  // ISO days order as plain strings, so '2026-07-16' > '2026-07-15' holds without parsing.
  if (day > today) return translate('dossier.feed.upcoming', { day: formatDateLong(day) })
  return day === addDaysIso(today, -1) ? translate('dossier.feed.yesterday') : formatDateLong(day)
}
