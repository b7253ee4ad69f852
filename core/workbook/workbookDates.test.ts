import { expect, test } from 'vitest'
import type { RegisterRow } from '../intakeRecords.ts'
import { applyDateConvention, evidenceOf, readDateConvention, workbookDate } from './workbookDates.ts'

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

test.each([
  [['12/03/2024', '05/06/2024'], { kind: 'undecidable', reason: 'ambiguous', samples: ['12/03/2024'] }],
  [['12/03/2024', '25/03/2024'], { kind: 'resolved', convention: 'day-first' }],
  [['12/03/2024', '03/25/2024'], { kind: 'resolved', convention: 'month-first' }],
  [['03/25/2024', '25/03/2024'], { kind: 'undecidable', reason: 'conflicting', samples: ['25/03/2024', '03/25/2024'] }],
  [['2024-03-12', 'dès que possible', undefined], { kind: 'nothing-to-decide' }],
])('the deadlines %j are %o', (cells, verdict) => {
  expect(readDateConvention(cells.map(dueOn))).toEqual(verdict)
})

test('a chosen convention reads every deadline anew', () => {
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

function dueOn(deadlineCell: string | undefined): RegisterRow {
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
