import { expect, test } from 'vitest'
import { readingTime } from './Reading.tsx'

const list = (length: number) => Array.from({ length }, (_, i) => ({ n: i + 1, pieceId: `p${i}`, excerpts: [] }))

test.each([
  [0, 700],
  [3, 970],
  [20, 1420],
])('a worksheet that read %s pieces shows the reading for %s ms', (pieces, ms) => {
  expect(readingTime({ readPieces: list(pieces).map(({ pieceId }) => pieceId) })).toBe(ms)
})
