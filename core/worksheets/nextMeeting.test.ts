import { expect, test } from 'vitest'
import { aReport, aSite, inDays, TODAY } from './testSite.ts'
import { meetingTime, nextMeeting } from './nextMeeting.ts'

test.each([
  ['le mardi à 9h00', 'fr', '9h00'],
  ['every Tuesday at 2 pm', 'en', '14:00'],
  ['réunion de 2h à 14h30', 'fr', '14h30'],
  ['le mardi à 9h (durée 1h30)', 'fr', '9h00'],
  ['vers 8h30 ou 9h', 'fr', '8h30'],
  ['mardi 14 heures 15, bungalow 3', 'fr', '14h15'],
  ['9.30 am', 'en', '9:30'],
  ['9.30 a.m.', 'fr', '9h30'],
  ['12 am', 'fr', '0h00'],
  ['depuis 2026, le 14', 'fr', undefined],
  ['25h', 'en', undefined],
  ['', 'fr', undefined],
] as const)('meetings held "%s" (%s) start at %s', (cadence, language, time) => {
  expect(meetingTime(cadence, language)).toBe(time)
})

test.each([
  [inDays(2), { number: 20, date: inDays(2), time: '8h00', place: 'Hall A' }],
  [TODAY, { number: 20, date: TODAY, time: '8h00', place: 'Hall A' }],
  [inDays(-1), undefined],
])('a meeting announced for %s', (date, expected) => {
  const reports = [
    aReport(18, { nextMeeting: { date, time: '8h00', place: 'Hall A' } }),
    aReport(19, { status: 'draft' }),
  ]
  expect(nextMeeting(aSite({ reports }))).toEqual(expected)
})
