/*
 * Walks from a worksheet to its pieces and back: a place keeps one step at most, so a piece opened
 * from another piece has lost the worksheet.
 */
import { expect, test } from 'vitest'
import { HOME, stepBack, toPiece } from './dossierNavigation.ts'

test('a piece leads back to the worksheet that it was opened from, and nothing else does', () => {
  const worksheet = { view: { type: 'worksheet', id: 'f-3', fresh: true }, back: null } as const
  const piece = toPiece(worksheet, 'pc-1')
  // `fresh` is gone after the return, so the worksheet doesn't arrive part by part a second time.
  expect(stepBack(piece)).toEqual({ view: { type: 'worksheet', id: 'f-3' }, back: null })
  expect(stepBack(stepBack(piece))).toBe(HOME)
  expect(stepBack(toPiece(piece, 'pc-2'))).toBe(HOME)
  expect(stepBack(toPiece(HOME, 'pc-1'))).toBe(HOME)
})
