// In which order the sheets of a workbook were written: some people put the last meeting's in front, and others a copy of the
// sheet that they work in behind it.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { daysFromToday } from '../../dates.ts'
import { continuedLines } from '../../register/continuedLines.ts'
import type { IsoDay } from '../../siteRecords.ts'
import type { KnownList } from '../../siteState.ts'
import { isCopyOfSheet } from './copyNames.ts'
import { areStates } from './listStates.ts'
import { dayInName, isUnnamed, numbersIn } from './momentsInNames.ts'
import { type SavedTable, tablesOf } from './savedTables.ts'

/** The tables of a workbook, the oldest state of a list first. `known` are the folder's lists. */
export function oldestFirst(
  file: IndexedFile,
  known: readonly Pick<KnownList, 'headings' | 'lines'>[] = [],
): SavedTable[] {
  const dated: DatedTable[] = []
  for (const table of tablesOf(file, known)) {
    const states = dated.filter((one) => areStates(one.table, table))
    dated.push(datedAfter(states, table, file.date.slice(0, 10)))
  }
  const ordered: SavedTable[][] = []
  for (const some of Map.groupBy(dated, ({ series }) => series).values()) {
    const series = some.toSorted((one, other) => one.moment - other.moment).map(({ table }) => table)
    const newest = series.at(-1)!
    const later = ordered.findIndex((one) => areStates(one.at(-1)!, newest) && saysLater(one.at(-1)!, newest))
    ordered.splice(later < 0 ? ordered.length : later, 0, series)
  }
  return ordered.flat()
}

/** A table, and when its sheet was written: so many days or weeks after the first one of its series. */
interface DatedTable {
  table: SavedTable
  day: IsoDay | ''
  moment: number
  series: WorkbookList
}

/** Over a year "08-06" lies as near before as behind "07-12": only from one sheet to the next do names tell the order. */
function datedAfter(states: readonly DatedTable[], table: SavedTable, near: IsoDay): DatedTable {
  for (const last of states.toReversed()) {
    const day = dayInName(table.sheet, last.day || near)
    const days = day && last.day && daysFromToday(day, last.day)
    const step = day || last.day ? days : roundsBetween(last.table, table)
    if (typeof step === 'number') return { table, day, moment: last.moment + step, series: last.series }
  }
  return { table, day: dayInName(table.sheet, near), moment: 0, series: table }
}

/** By the first number that two sheets don't have in common. After week 52 comes week 1, but "Feuil1" is no week. */
function roundsBetween(one: WorkbookList, next: WorkbookList): number | undefined {
  // There may be several tables on a sheet.
  if (one.sheet === next.sheet) return 0
  const [count, after] = [one, next].map(({ sheet }) => countWithYear(sheet))
  if (count && after) return after - count
  const [numbers, others] = [one.sheet, next.sheet].map(numbersIn) as [string[], string[]]
  const at = numbers.findIndex((number, nth) => number !== others[nth])
  if (numbers.length !== others.length || at < 0) return undefined
  const step = Number(others[at]) - Number(numbers[at])
  const areRounds = ![one, next].some(({ sheet }) => isUnnamed(sheet))
  return areRounds && Math.abs(step) >= 40 ? step - Math.sign(step) * 53 : step
}

/** "CR 1-27" comes after "CR 14-26", and "T1 2027" after "T4 2026". */
function countWithYear(sheet: string): number | undefined {
  const [, number, year] = /^\D*(\d\d?)[\W_]+(?:20)?([2-4]\d)\W*$/.exec(sheet) ?? []
  return year ? Number(year) * 53 + Number(number) : undefined
}

/** Whether more is done or put off on a sheet than on another one. If they say the same, a copy was put aside. */
function saysLater(one: WorkbookList, other: WorkbookList): boolean {
  const before = continuedLines(one.rows, other.rows)
  const steps = one.rows.map((line, at) => {
    const older = other.rows[before[at] ?? -1] ?? line
    return stepsBetween(older, line) - stepsBetween(line, older)
  })
  const sum = steps.reduce((all, step) => all + step, 0)
  return sum === 0 ? isCopyOfSheet(other.sheet, one.sheet) : sum > 0
}

function stepsBetween(older: RegisterRow, line: RegisterRow): number {
  return Number(line.status === 'closed') + Number(older.deadline < line.deadline)
}
