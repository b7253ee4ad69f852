/*
 * Checks how deadline cells become days, from what one cell tells about the order of day and
 * month, through the verdict on a whole register, to the day read once an order is chosen. Cases
 * are tables of written cells with expected results, in French and English. Days without a year
 * depend on a reference day, passed explicitly, so the results don't change with the date of the
 * run.
 */
import { expect, test } from 'vitest'
import type { RegisterRow } from '../../intakeRecords.ts'
import { applyDateConvention, evidenceOf, isWordsForDay, readDateConvention, workbookDate } from './workbookDates.ts'

// Evidence needs two readings that differ: 05/05 gives the same day both ways, 31/02 gives none
// either way, and a year in front fixes the order.
test.each([
  ['25/03/2024', 'day-first'],
  ['03/25/2024', 'month-first'],
  ['12/03/2024', 'ambiguous'],
  ['12.03.24 14h30', 'ambiguous'],
  ['05/05/2024', 'none'],
  ['31/02/2024', 'none'],
  ['2024/3/9', 'none'],
  ['2024-03-25', 'none'],
  ['12/03/2024 (à confirmer)', 'none'],
  ['', 'none'],
])('the cell "%s" is evidence of %s', (cell, evidence) => {
  expect(evidenceOf(cell)).toBe(evidence)
})

// Days with a year decide first: 25/03/2024 outweighs 06/15, while 25/06 counts only because
// 12/03/2024 settles nothing. Ambiguous days without a year raise no question. Conflicting samples
// come day-first first, whatever the order of the cells.
test.each([
  [['12/03/2024', '05/06/2024'], { kind: 'undecidable', reason: 'ambiguous', samples: ['12/03/2024'] }],
  [['12/03/2024', '25/03/2024'], { kind: 'resolved', convention: 'day-first' }],
  [['12/03/2024', '03/25/2024'], { kind: 'resolved', convention: 'month-first' }],
  [['03/25/2024', '25/03/2024'], { kind: 'undecidable', reason: 'conflicting', samples: ['25/03/2024', '03/25/2024'] }],
  [['2024-03-12', 'dès que possible', undefined], { kind: 'nothing-to-decide' }],
  [['12/03', '05/06'], { kind: 'nothing-to-decide' }],
  [['12/03/2024', 'avant le 25/06'], { kind: 'resolved', convention: 'day-first' }],
  [['avant le 12/03/2024'], { kind: 'undecidable', reason: 'ambiguous', samples: ['avant le 12/03/2024'] }],
  [['25/03/2024', '06/15'], { kind: 'resolved', convention: 'day-first' }],
])('the deadlines %j are %o', (cells, verdict) => {
  expect(readDateConvention(cells.map(dueOn))).toEqual(verdict)
})

test('a chosen convention reads every deadline anew', () => {
  // Month-first is a preference: 25/04/2026 has no month 25, so it falls back to 25 April.
  const rows = applyDateConvention(['03/04/2026', '25/04/2026', undefined].map(dueOn), 'month-first')
  expect(rows.map((row) => row.deadline)).toEqual(['2026-03-04', '2026-04-25', ''])
})

test.each([
  // cell                 day first     month first
  ['03/09/2026', '2026-09-03', '2026-03-09'],
  ['17/07/2026', '2026-07-17', '2026-07-17'],
  ['7/17/2026 9:30 PM', '2026-07-17', '2026-07-17'],
  ['  17.07-26 ', '2026-07-17', '2026-07-17'],
  ['01/01/99', '2099-01-01', '2099-01-01'],
  ['2026/7/17T09h30', '2026-07-17', '2026-07-17'],
  ['2026-07-17T08:30:00Z', '2026-07-17', '2026-07-17'],
  ['2026-13-01', '', ''],
  ['31/02/2026', '', ''],
  ['17/07/202', '', ''],
  ['17/07/2026 (prévisionnel)', '', ''],
  ['', '', ''],
])('the cell "%s" holds %s or %s', (cell, dayFirst, monthFirst) => {
  expect([workbookDate(cell, 'day-first'), workbookDate(cell, 'month-first')]).toEqual([dayFirst, monthFirst])
})

// The nearest year wins: from 20 November 2026, 1 June 2026 is 172 days back and 1 June 2027 is
// 193 ahead. "lundi 4" stays empty because no 4th within 31 days is a Monday.
test.each([
  // Read in a list that was saved on 20 November 2026.
  ['2026-12-03', '3/12|03.12|le 3 décembre|jeu. 3 déc|3rd of Dec|December 3rd|3-Dec-26|au plus tard le 03/12 à 17h'],
  ['2027-02-10', '10/02|10 févr.|Wednesday 10 February|10/02/27 (2 portes)|du 8 au 10/02|8-10/02|8/10 février'],
  ['2026-06-01', '01/06|1er juin|June 1, 2026'],
  ['2026-12-04', 'vendredi 4|ven. 4|pour le vendredi 4|by Fri 4th'],
  ['2027-01-14', '17/12, repoussé au 14/01|14/01 au lieu du 17/12|was 17 Dec, now 14 Jan|14/01 (relancé le 18/11)'],
  [
    '',
    'fin mars|S7|semaine du 08/02|mi-mars 27|Mar 27|03/27|10/15 jours|1.2|relancé le 12/11 et le 19/11|31/04|vendredi|lundi 4|vendredi 4 portes',
  ],
  ['', 'pas avant le 14/01|from 14 Jan|14/01 à confirmer|14/01 reporté|CR du 12/11|bientôt|'],
])('the day %s is read in %s', (day, cells) => {
  // Collects the cells that miss the day, so that a failure names them.
  const others = cells.split('|').filter((cell) => workbookDate(cell, 'day-first', '2026-11-20') !== day)
  expect(others).toEqual([])
})

test('a day without a year is none where nobody knows when it was written, or which number is the month', () => {
  expect(workbookDate('15/01', 'day-first')).toBe('')
  const read = (cell: string) => workbookDate(cell, undefined, '2026-11-20')
  // "8 Jan" has a certain order and 08/08 reads alike both ways, so only 01/08 stays undecided.
  expect(['01/08', '15/01', '01/15', '8 Jan', '08/08'].map(read)).toEqual([
    '',
    '2027-01-15',
    '2027-01-15',
    '2027-01-08',
    '2026-08-08',
  ])
})

test('words that stand in place of a day are told from days and from nothing', () => {
  const cells = ['fin mars', 'S7', '01/08', '3 décembre', '-', '']
  expect(cells.filter(isWordsForDay)).toEqual(['fin mars', 'S7'])
})

function dueOn(deadlineCell: string | undefined): RegisterRow {
  // No reading yields "?", so a deadline left untouched would show.
  const row: RegisterRow = {
    ref: '',
    description: 'Poser',
    tradeCode: 'TCE',
    owner: 'X',
    deadline: '?',
    status: 'open',
  }
  return deadlineCell === undefined ? row : { ...row, deadlineCell }
}
