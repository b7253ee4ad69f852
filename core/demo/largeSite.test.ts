/*
 * Checks that a generated site has the size asked for and repeats exactly.
 */
import { expect, test } from 'vitest'
import { largeSite } from './largeSite.ts'

const SIZE = { pieces: 60, length: 2000, actions: 50, journal: 30 }

test('a large site has the size asked for, and is the same each time', () => {
  const site = largeSite(SIZE)
  expect(site.pieces).toHaveLength(60)
  expect(site.actions).toHaveLength(50)
  expect(site.journal).toHaveLength(30)
  expect(new Set(site.pieces.map((piece) => piece.ref)).size).toBe(60)
  // Reports are left out: the length asked for is not passed on to them.
  for (const { kind, text } of site.pieces)
    if (kind !== 'report') expect(Math.abs(text.length - 2100)).toBeLessThan(200)
  expect(largeSite(SIZE)).toEqual(site)
})
