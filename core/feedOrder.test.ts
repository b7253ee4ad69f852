import { expect, test } from 'vitest'
import { sortFeed } from './feedOrder.ts'
import type { Piece } from './siteRecords.ts'

test('a moment of a day comes before the bare day, and after any later one', () => {
  const feed = ['2026-07-13', '2026-07-13T10:00:00', '2026-07-14'].map((date) => ({ date }) as Piece)
  expect(sortFeed(feed).map((piece) => piece.date)).toEqual(['2026-07-14', '2026-07-13T10:00:00', '2026-07-13'])
})
