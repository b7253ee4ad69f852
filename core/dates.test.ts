/*
 * Checks how days are worded, validated and counted, with fixed inputs in place of the current
 * date.
 */
import { expect, test } from 'vitest'
import {
  addDaysIso,
  daysFromToday,
  formatDate,
  formatDateLong,
  formatDateShort,
  formatTime,
  isValidIsoDate,
} from './dates.ts'

// 2026 has no 29 February, so each format gives the dash.
test.each([
  ['2026-07-17', '17 juillet 2026', '17 July 2026', '17/07/2026', 'vendredi 17 juillet', 'Friday, 17 July'],
  ['2026-08-01T23:59:00', '1 août 2026', '1 August 2026', '01/08/2026', 'samedi 1 août', 'Saturday, 1 August'],
  ['2026-02-29', '—', '—', '—', '—', '—'],
  ['', '—', '—', '—', '—', '—'],
])('%s reads %s, %s, %s, %s, %s', (day, french, english, short, frenchDay, englishDay) => {
  expect([formatDate(day, 'fr'), formatDate(day, 'en')]).toEqual([french, english])
  expect([formatDateShort(day, 'fr'), formatDateShort(day, 'en')]).toEqual([short, short])
  expect([formatDateLong(day, 'fr'), formatDateLong(day, 'en')]).toEqual([frenchDay, englishDay])
})

test.each(['2024-02-29', '2000-02-29', '1900-01-01', '2200-12-31'])('%s is a day', (day) => {
  expect(isValidIsoDate(`${day} and more`)).toBe(day)
})

// 2100 divides by 100 but not by 400, so it is no leap year. `Date.UTC` would turn year 0026 into
// 1926, hence that row.
test.each([
  '2100-02-29',
  '1899-12-31',
  '0026-07-24',
  '2201-01-01',
  '2026-13-01',
  '2026-04-31',
  '2026-7-17',
  ' 2026-07-17',
  undefined,
])('%s is none', (text) => expect(isValidIsoDate(text)).toBeUndefined())

// European clocks change on 29 March 2026; counting from noon to noon in UTC still gives two whole
// days.
test.each([
  ['2026-03-28', 2, '2026-03-30'],
  ['2026-07-17', -1, '2026-07-16'],
  ['2026-12-28', 7, '2027-01-04'],
  ['2026-03-01', -1, '2026-02-28'],
  ['2024-02-28', 1, '2024-02-29'],
])('%s and %i days make %s', (day, days, later) => {
  expect(addDaysIso(day, days)).toBe(later)
  expect(daysFromToday(later, day)).toBe(days)
})

test('a time is the clock of the user', () => {
  // Without an offset the text is read as local time, so this holds in any time zone.
  expect(formatTime('2026-07-15T09:05:30')).toBe('09:05')
  expect(formatTime(new Date(2026, 6, 15, 21, 5))).toBe('21:05')
  expect(formatTime('soon')).toBe('—')
})
