import { expect, test } from 'vitest'
import { HOME, stepBack, toPiece } from './dossierNavigation.ts'
import { citationWalk } from './showCitationsInTurn.ts'

const list = (length: number) => Array.from({ length }, (_, i) => ({ n: i + 1, pieceId: `p${i}`, excerpts: [] }))

test('the first eight citations are shown one after the other, once the sections have arrived', () => {
  const sections = list(3).map(() => ({ title: '', blocks: [] }))
  const steps = citationWalk({ sections, citations: list(12) })
  expect(steps[0]).toEqual({ at: 1120, n: 1 })
  expect(steps[7]).toEqual({ at: 1120 + 7 * 380, n: 8 })
  expect(steps[8]).toEqual({ at: 1120 + 7 * 380 + 580, n: null })
  expect(steps).toHaveLength(9)
  expect(citationWalk({ sections, citations: [] })).toEqual([])
})

test('a piece leads back to the worksheet that it was opened from, and nothing else does', () => {
  const worksheet = { view: { type: 'worksheet', id: 'f-3', fresh: true }, back: null } as const
  const piece = toPiece(worksheet, 'pc-1')
  expect(stepBack(piece)).toEqual({ view: { type: 'worksheet', id: 'f-3' }, back: null })
  expect(stepBack(stepBack(piece))).toBe(HOME)
  expect(stepBack(toPiece(piece, 'pc-2'))).toBe(HOME)
  expect(stepBack(toPiece(HOME, 'pc-1'))).toBe(HOME)
})
