import { expect, test } from 'vitest'
import { nextActionRef } from './actionNumbers.ts'

// X-5 does not parse as a number and counts as 0; padding to three digits leaves 1201 whole.
test.each([
  [[], 'A-001'],
  [['A-009', 'A-010', 'X-5'], 'A-011'],
  [['A-1200'], 'A-1201'],
])('after %j comes %s', (given, next) => {
  expect(nextActionRef(given.map((ref) => ({ ref })))).toBe(next)
})
