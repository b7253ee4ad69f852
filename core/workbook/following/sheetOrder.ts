// In which order the sheets of a workbook were written: some people put the last meeting's in front, and others a copy of the
// sheet that they work in behind it.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { daysFromToday } from '../../dates.ts'
import { continuedLines } from '../../register/continuedLines.ts'
import type { IsoDay } from '../../siteRecords.ts'
import type { KnownList, ListLine } from '../../siteState.ts'
import { isCopyOfSheet } from './copyNames.ts'
import { areStates } from './listStates.ts'
import { dayInName, isUnnamed, numbersIn } from './momentsInNames.ts'

export interface SheetTable extends WorkbookList {
  /** Its own rows, where it has a part with what is done. */
  openRows?: WorkbookList['rows']
}

/** The tables of a workbook, the oldest state of a list first. `known` are the folder's lists. */
export function oldestFirst(
  { path, date, lists = [] }: IndexedFile,
  known: readonly Pick<KnownList, 'headings' | 'lines'>[] = [],
): SheetTable[] {
  const areOfOne = (one: WorkbookList, other: WorkbookList) => areStates(path, one.sheet, other)
  const dated: DatedTable[] = []
  for (const table of withDoneParts(lists, known)) {
    const states = dated.filter((one) => areOfOne(one.table, table))
    dated.push(datedAfter(states, table, date.slice(0, 10)))
  }
  const ordered: SheetTable[][] = []
  for (const some of Map.groupBy(dated, ({ series }) => series).values()) {
    const series = some.toSorted((one, other) => one.moment - other.moment).map(({ table }) => table)
    const newest = series.at(-1)!
    const later = ordered.findIndex((one) => areOfOne(one.at(-1)!, newest) && saysLater(one.at(-1)!, newest))
    ordered.splice(later < 0 ? ordered.length : later, 0, series)
  }
  return ordered.flat()
}

/**
 * What is done may stand on its sheet below what is open, under headings of its own. It is a part of the same list, unless
 * something under these headings was ever open.
 */
function withDoneParts(
  tables: readonly WorkbookList[],
  known: readonly Pick<KnownList, 'headings' | 'lines'>[],
): SheetTable[] {
  const wasOpen = ({ status, taken }: ListLine) => status === 'open' || taken?.status === 'open'
  const ofOpen = new Set(known.flatMap(({ headings, lines }) => (lines.some(wasOpen) ? headings : [])))
  const joined: SheetTable[] = []
  for (const table of tables) {
    const last = joined.at(-1)
    const isDone = !ofOpen.has(table.headings) && table.rows.every(({ status }) => status === 'closed')
    if (isDone && last?.sheet === table.sheet && last.kind === table.kind) {
      const { openRows = last.rows } = last
      joined[joined.length - 1] = { ...last, rows: [...last.rows, ...table.rows], openRows }
    } else joined.push(table)
  }
  return joined
}

/** A table, and when its sheet was written: so many days or weeks after the first one of its series. */
interface DatedTable {
  table: SheetTable
  day: IsoDay | ''
  moment: number
  series: WorkbookList
}

/** Over a year "08-06" lies as near before as behind "07-12": only from one sheet to the next do names tell the order. */
function datedAfter(states: readonly DatedTable[], table: SheetTable, near: IsoDay): DatedTable {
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
  const [numbers, others] = [one.sheet, next.sheet].map(numbersIn) as [string[], string[]]
  const at = numbers.findIndex((number, nth) => number !== others[nth])
  if (numbers.length !== others.length || at < 0) return undefined
  const step = Number(others[at]) - Number(numbers[at])
  const areRounds = ![one, next].some(({ sheet }) => isUnnamed(sheet))
  return areRounds && Math.abs(step) >= 40 ? step - Math.sign(step) * 53 : step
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
