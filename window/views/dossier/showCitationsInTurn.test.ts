/*
 * Checks the timetable by which a fresh worksheet shows its citations, including the cut after
 * eight and the empty list.
 */
import { expect, test } from 'vitest'
import { citationWalk } from './showCitationsInTurn.ts'

const list = (length: number) => Array.from({ length }, (_, i) => ({ n: i + 1, pieceId: `p${i}`, excerpts: [] }))

test('the first eight citations are shown one after the other, once the sections have arrived', () => {
  const sections = list(3).map(() => ({ title: '', blocks: [] }))
  const steps = citationWalk({ sections, citations: list(12) })
  // Three sections give 700 + 3 × 140 = 1120.
  expect(steps[0]).toEqual({ at: 1120, n: 1 })
  expect(steps[7]).toEqual({ at: 1120 + 7 * 380, n: 8 })
  // The closing step follows the eighth citation by 380 + 200 = 580, and clears the mark with
  // null.
  expect(steps[8]).toEqual({ at: 1120 + 7 * 380 + 580, n: null })
  expect(steps).toHaveLength(9)
  expect(citationWalk({ sections, citations: [] })).toEqual([])
})
