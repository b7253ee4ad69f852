/*
 * Checks the number and id of each guide's last step, and the lookup of a guide by name.
 */
import { expect, test } from 'vitest'
import { guideFor, GUIDES } from './guides.ts'

test('every guide ends where the key is tried, and only providers have one', () => {
  const ends = Object.values(GUIDES).map(({ steps }) => `${steps.at(-1)?.number} ${steps.at(-1)?.id}`)
  expect(ends).toEqual(['05 test', '05 test', '03 test', '03 test', '02 test'])
  // Indexing `GUIDES` with "constructor" would give the function that plain objects inherit, so
  // the name is first sought in `GUIDE_PROVIDERS`.
  expect([guideFor('openrouter'), guideFor('constructor')]).toEqual([undefined, undefined])
})
