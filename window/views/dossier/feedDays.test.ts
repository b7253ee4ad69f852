/*
 * Runs five dates, latest first, through the French headings of the feed, and checks headings and
 * pieces as one flat list.
 */
import { expect, test } from 'vitest'
import { DOSSIER } from '../../../core/demo/demoDossier.ts'
import { translator } from '../../../locales/text.ts'
import { byDay } from './feedDays.ts'

test('the pieces stand under the day that they are of', () => {
  const dates = ['2026-07-16', '2026-07-15T09:12:00', '2026-07-15', '2026-07-14', '2026-07-10']
  const pieces = dates.map((date) => ({ ...DOSSIER.pieces[0]!, date }))
  const lines = byDay(pieces, translator('fr'), '2026-07-15')
  // The piece with a time, 2026-07-15T09:12:00, and the one without share a single heading, since
  // the first ten characters alone decide the day.
  expect(lines.map((line) => ('heading' in line ? line.heading : line.date))).toEqual([
    'À venir — jeudi 16 juillet',
    dates[0],
    'Aujourd’hui',
    dates[1],
    dates[2],
    'Hier',
    dates[3],
    'vendredi 10 juillet',
    dates[4],
  ])
})
