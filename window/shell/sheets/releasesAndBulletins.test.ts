/*
 * Checks which releases and bulletins a version is shown, and how versions, ranges, days and film
 * addresses are read. The release cases run on the real RELEASES, so their expected versions
 * depend on its entries.
 */
import { expect, test } from 'vitest'
import type { Bulletin } from '../../../bridge/bridgeRecords.ts'
import { affects, bulletinsFor, compareVersions, filmUrl, formatDay, notesSince } from './releasesAndBulletins.ts'
import { RELEASES } from './releaseNotes.ts'

const versions = (previous: string | null, current: string) =>
  notesSince(RELEASES, previous, current).map(({ version }) => version)

// Without a previous version only an equal one counts, so 0.9.9 shows nothing. The beta counts as
// 0.6.0, since the part after the dash is cut off.
test.each([
  ['0.3.4', '0.6.0', ['0.6.0', '0.5.0', '0.4.0', '0.3.6', '0.3.5']],
  ['0.6.0', '0.6.0', []],
  [null, '0.5.0', ['0.5.0']],
  [null, '0.9.9', []],
  ['0.5.0', '0.6.0-beta.2', ['0.6.0']],
  ['0.6.0', '0.5.0', []],
])('an update from %s to %s shows %j', (previous, current, expected) => {
  expect(versions(previous, current)).toEqual(expected)
})

// Parts compare as numbers, so 10 beats 9; a missing or unreadable part is 0.
test.each([
  ['0.6.0', '0.6.0-beta.2', 0],
  ['0.10.0', '0.9.9', 1],
  ['0.3', '0.3.1', -1],
  ['dev', '0.0.0', 0],
])('%s beside %s', (a, b, sign) => {
  expect(Math.sign(compareVersions(a, b))).toBe(sign)
})

// An unknown sign fails its term, and a space after the sign leaves ">=" alone without a number.
test.each([
  ['>=0.3.0 <0.5.0', '0.4.0', true],
  ['>=0.3.0 <0.5.0', '0.5.0', false],
  ['0.4.0', '0.4.0', true],
  ['~0.4.0', '0.4.0', false],
  ['>= 0.3.0', '0.4.0', false],
  ['', '0.4.0', false],
])('the range "%s" and %s', (range, version, holds) => {
  expect(affects(range, version)).toBe(holds)
})

test('bulletins of the installed version that were not read, the latest first', () => {
  const bulletin = (id: string, date: string, range = '>=0.6.0'): Bulletin => ({
    ...{ id, date, affects: range },
    ...{ fr: '', en: '', actionFr: '', actionEn: '' },
  })
  const all = [
    bulletin('a', '2026-10-01'),
    bulletin('b', '2026-10-03'),
    bulletin('read', '2026-10-04'),
    bulletin('old', '2026-10-05', '<0.6.0'),
  ]
  expect(bulletinsFor(all, '0.6.0', ['read']).map(({ id }) => id)).toEqual(['b', 'a'])
})

test('days and films', () => {
  expect([formatDay('2026-09-28'), formatDay('bientôt')]).toEqual(['lundi 28 septembre', 'bientôt'])
  expect(filmUrl('ocr', 'fr')).toMatch(/\/tutoriels#ocr$/)
  expect(filmUrl('ocr', 'en')).toMatch(/\/en\/tutorials#ocr$/)
})
