// How a workbook writes its dates. 03/09/2026 is never guessed: either another cell of the same register settles it, or
// the user does.

import { isValidIsoDate, isoDay } from '../dates.ts'
import type { DateConvention, RegisterDates, RegisterRow } from '../intakeRecords.ts'
import type { IsoDay } from '../siteRecords.ts'

export type DateEvidence = 'none' | 'ambiguous' | DateConvention

export type ConventionVerdict =
  | { kind: 'resolved'; convention: DateConvention }
  | RegisterDates
  | { kind: 'nothing-to-decide' }

/** What the deadlines of a register say, together, about the order of day and month. */
export function readDateConvention(rows: RegisterRow[]): ConventionVerdict {
  const cells = rows.map((row) => row.deadlineCell?.trim() ?? '')
  const first = (evidence: DateEvidence) => cells.find((cell) => evidenceOf(cell) === evidence)

  const dayFirst = first('day-first')
  const monthFirst = first('month-first')
  if (dayFirst && monthFirst) {
    return { kind: 'undecidable', reason: 'conflicting', samples: [dayFirst, monthFirst] }
  }
  if (dayFirst) return { kind: 'resolved', convention: 'day-first' }
  if (monthFirst) return { kind: 'resolved', convention: 'month-first' }

  const ambiguous = first('ambiguous')
  return ambiguous ? { kind: 'undecidable', reason: 'ambiguous', samples: [ambiguous] } : { kind: 'nothing-to-decide' }
}

/** What one cell says about the order of day and month. */
export function evidenceOf(cell: string): DateEvidence {
  const numbers = /^(\d{1,2})\D(\d{1,2})\D/.exec(cell.trim())
  const dayFirst = workbookDate(cell, 'day-first')
  const monthFirst = workbookDate(cell, 'month-first')
  if (!numbers || !dayFirst) return 'none'
  if (dayFirst !== monthFirst) return 'ambiguous'
  // Both conventions agree: either the two numbers are the same, or one of them is too high for a month.
  if (Number(numbers[1]) === Number(numbers[2])) return 'none'
  return Number(numbers[1]) > 12 ? 'day-first' : 'month-first'
}

/** The same rows with every deadline read again from its cell. */
export function applyDateConvention<Row extends RegisterRow>(rows: readonly Row[], convention: DateConvention): Row[] {
  return rows.map((row) => ({
    ...row,
    deadline: row.deadlineCell ? workbookDate(row.deadlineCell, convention) : '',
  }))
}

const SEPARATOR = '[/.-]'
const TIME_SUFFIX = String.raw`(?:[\sT]+\d{1,2}[:h]\d{2}(?::\d{2})?\s*(?:[aApP][mM])?)?\s*$`
const YEAR_FIRST = new RegExp(String.raw`^(\d{4})${SEPARATOR}(\d{1,2})${SEPARATOR}(\d{1,2})${TIME_SUFFIX}`)
const DAY_MONTH_YEAR = new RegExp(String.raw`^(\d{1,2})${SEPARATOR}(\d{1,2})${SEPARATOR}(\d{2,4})${TIME_SUFFIX}`)

/** The day that a workbook's date cell holds, or '' when it holds none. A time after the day is accepted and ignored. */
export function workbookDate(cell: string, convention: DateConvention): IsoDay | '' {
  const text = cell.trim()
  if (/^\d{4}-\d\d-\d\d/.test(text)) return isValidIsoDate(text) ?? ''

  const yearFirst = YEAR_FIRST.exec(text)
  if (yearFirst) return workbookDay(yearFirst[1], yearFirst[2], yearFirst[3])

  const numbers = DAY_MONTH_YEAR.exec(text)
  if (!numbers) return ''
  const dayFirst = workbookDay(numbers[3], numbers[2], numbers[1])
  const monthFirst = workbookDay(numbers[3], numbers[1], numbers[2])
  return convention === 'day-first' ? dayFirst || monthFirst : monthFirst || dayFirst
}

function workbookDay(year = '', month = '', day = ''): IsoDay | '' {
  return isValidIsoDate(isoDay(year.length === 2 ? `20${year}` : year, month, day)) ?? ''
}
