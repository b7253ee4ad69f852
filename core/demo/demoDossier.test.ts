/*
 * Pins what the hand-written dossier yields once the register, the reports and the feed are
 * derived from it. The register is derived once from the dossier's own actions and day, and the
 * tests below share it and only read it. Any edit to the demonstration data that shifts a count,
 * an order or a text length shows up here.
 */
import { expect, test } from 'vitest'
import { deriveRegister, reportRefs, sortOpen } from '../register/register.ts'
import { registerStats } from '../register/countActions.ts'
import { nextActionRef } from '../register/actionNumbers.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { nextMeeting } from '../worksheets/nextMeeting.ts'
import { DOSSIER } from './demoDossier.ts'

const { actions, emails, pieces, reports, site, today } = DOSSIER
const register = deriveRegister(actions, today)

// Report 18 is an online meeting, yet the site meeting that follows is number 19: both kinds share
// one numbering.
test('the open site is the demonstration site, on the morning of its meeting no. 19', () => {
  expect(site.id).toBe(DEMO_SITE_ID)
  expect(DOSSIER.sites[0]).toEqual(site)
  expect(nextMeeting({ ...DOSSIER, language: 'fr', register, processed: new Set() })).toEqual({
    number: 19,
    date: today,
    time: '9h00',
    place: 'Bungalow OPC — base vie',
  })
})

// Days count from 15 July, so a deadline of 10 July gives -5. The 3 late and the 4 due within 1 to
// 6 days leave A-127, at 9 days, as the eighth open action.
test('the register shows every urgency', () => {
  expect(registerStats(register)).toEqual({ open: 8, late: 3, dueThisWeek: 4, closed: 4, postponed: 1 })
  expect(sortOpen(register).map((action) => `${action.ref} ${action.daysRemaining}`)).toEqual([
    'A-104 -5',
    'A-118 -5',
    'A-121 -1',
    'A-126 1',
    'A-098 2',
    'A-124 2',
    'A-125 6',
    'A-127 9',
  ])
  expect(nextActionRef(actions)).toBe('A-128')
})

// The carried-over column follows the order of sortOpen and leaves out actions since closed:
// A-101, opened in 12 and closed in 17, is in none of its rows. Report 18 is empty because it is
// no site meeting.
test.each([
  // report, what it opened, closed or postponed, and what it carried over
  [18, '', ''],
  [17, 'A-098 A-101 A-115 A-125 A-126 A-127', 'A-104 A-118 A-121 A-098 A-124'],
  [16, 'A-092 A-104 A-113 A-121 A-124', 'A-104 A-118 A-098'],
  [15, 'A-098 A-118', 'A-104 A-098'],
  [14, 'A-092 A-113 A-115', 'A-104 A-098'],
  [13, 'A-098', 'A-104 A-098'],
  [12, 'A-101 A-104', 'A-098'],
  [11, 'A-092 A-098', ''],
  [10, '', ''],
  [9, '', ''],
])('report %i touched %s and carried over %s', (number, touched, carriedOver) => {
  // Without frozenActions the carried-over text is undefined, not '', so even an empty row would
  // fail.
  const report = reports.find((each) => each.number === number)!
  expect(reportRefs(report, register).join(' ')).toBe(touched)
  expect(report.frozenActions?.carriedOver.map((action) => action.ref).join(' ')).toBe(carriedOver)
})

// 10 reports, 3 e-mails, 2 online meetings and 10 filed pieces make the 25.
test('the feed holds 25 pieces, newest first, four of them read for commitments', () => {
  expect(pieces.map((piece) => piece.ref).join(' ')).toBe(
    'TM-02 EM-03 NT-09 PH-22 EM-02 EM-01 PL-14 KPR-018 TM-01 DO-01 KPR-017 PH-21 PG-07 PL-12 KPR-016 PV-04 ' +
      'KPR-015 KPR-014 KPR-013 KPR-012 KPR-011 KPR-010 KPR-009 MA-03 MA-05',
  )
  // An empty commitments array would pass this filter too, so a piece without commitments must
  // leave the field out.
  expect(pieces.filter((piece) => piece.commitments).map((piece) => piece.ref)).toEqual([
    'EM-03',
    'NT-09',
    'EM-02',
    'EM-01',
  ])
  // The e-mail's excerpt opens with a greeting, which the piece drops.
  expect(pieces.find((piece) => piece.ref === 'EM-03')?.text).toMatch(/^Les plans de réservation/)
})

test.each([
  ['an action', actions.map((action) => action.description), 38, 77],
  ['a subject', emails.map((email) => email.subject), 32, 38],
  ['the start of an e-mail', emails.map((email) => email.excerpt), 189, 193],
  ['a commitment', emails.flatMap((email) => email.commitments.map((each) => each.description)), 64, 77],
  ['the title of an online meeting', DOSSIER.teams.map((meeting) => meeting.title), 34, 36],
  ['the summary of an earlier report', reports.slice(2).map((report) => report.summary), 57, 77],
])('%s fits its place on the screen', (_, texts, shortest, longest) => {
  // Comparing the misfits with an empty list makes a failure print the offending texts.
  expect(texts.filter(({ length }) => length < shortest || length > longest)).toEqual([])
})

test('the mailbox holds only the start of each e-mail', () => {
  expect(emails.map(({ excerpt }) => excerpt.at(-1))).toEqual(['…', '…', '…'])
})

test('the texts keep French typography', () => {
  expect(JSON.stringify(DOSSIER)).not.toMatch(/\p{L}'|\.\.\.|\u00a0|\u202f/u)
})
