// The lines of a list as rows for the register.

import type { RegisterRow } from '../../intakeRecords.ts'
import type { Language } from '../../siteRecords.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { tradeCodeOf } from '../../register/trades.ts'
import { wordingFor } from '../../wording/wording.ts'
import { type Column, type Columns, nameFirms } from './chooseColumns.ts'
import { isNoted, isOfDoneLines, saysNotDone } from './doneWords.ts'
import { kindsOf } from './lineKinds.ts'
import { type DayReading, stateOfLine } from './lineState.ts'
import { isTrade } from './namesInTitles.ts'
import { partsOfLines } from './partsOfLists.ts'
import { NO_PART, type Part, partUnder } from './partTitles.ts'
import { within } from './titlesOfPlaces.ts'
import { dayMovedTo, workbookDate } from './workbookDates.ts'
import { isValue, isWide, type SheetLine, type Table, textOf, textUnder } from './workbookTables.ts'

interface ListReading extends DayReading {
  language: Language
  /** What the sheet is called. */
  sheet: string
  isAboutDefects: boolean
}

export function rowsOf(table: Table, columns: Columns, reading: ListReading): RegisterRow[] {
  const { titles, lines, written } = table
  const numbers = lines.map((line) => numberOf(line, columns))
  const nobody = wordingFor(reading.language).register.unassignedOwner
  const hasFirms = nameFirms(columns)
  const whole = partOfAll(titles, reading.sheet, hasFirms)
  const kinds = kindsOf(lines, numbers, columns, reading.isAboutDefects)
  const texts = lines.map((line, at) => textOf({ cells: line.cells.filter((cell) => cell.trim() !== numbers[at]) }))
  const parts = partsOfLines({ kinds, texts, whole, hasFirms, isAboutDefects: reading.isAboutDefects })
  let places: string[] = []
  return lines.flatMap((line, at) => {
    if (kinds[at] === 'title') {
      places = []
      return []
    }
    const part = parts[at]!
    const row = rowOf(line, numbers[at]!, columns, reading)
    if (!/\p{L}/u.test(row.description) || NOTHING.test(row.description) || isNoted(row.owner)) return []

    const own = columns.place.map((column) => placeInColumn(line, column, written))
    // A defect is where the one above is, unless its line says otherwise: "B12 | Séjour", and below it " | Cuisine".
    const isThere = (nth: number) => reading.isAboutDefects && !own.slice(0, nth).some(Boolean)
    places = own.map((text, nth) => text || (isThere(nth) && places[nth]) || '')
    const place = within(part.place, places.filter(Boolean).join(', '))
    // A firm does it rather than a trade. Where a column names the firms, a trade above them names nobody.
    const firmAbove = isTrade(part.owner) ? '' : part.owner
    const owner = hasFirms ? row.owner || firmAbove : firmAbove || row.owner || part.owner
    const isDone = row.status === 'closed' || (part.isDone && !saysNotDone(row.statusCell ?? ''))
    return { ...row, owner: owner || nobody, status: isDone ? 'closed' : 'open', ...(place && { place }) }
  })
}

/** What a line says itself under the headings of its list. */
function rowOf(line: SheetLine, number: string, columns: Columns, reading: ListReading): RegisterRow {
  const firstUnder = (some: Column[], holds: (cell: string) => unknown = Boolean) =>
    some.map((column) => textUnder(line, column)).find(holds) ?? ''
  const dayIn = (cell: string) => workbookDate(cell, reading.convention, reading.savedOn)
  const ref = referenceOf(number)
  const agreed = firstUnder(columns.deadline, dayIn) || firstUnder(columns.deadline)
  // "Reporté au 15/01, reporté au 22/01" is noted under the state or a remark, and the first day often stays.
  const noted = [...columns.state, ...columns.end, ...columns.beside].flatMap((column) =>
    textUnder(line, column).split(/[,;]/),
  )
  const deadlineCell = noted
    .map((note) => dayMovedTo(note.trim()))
    .reduce((latest, cell) => (dayIn(cell) > dayIn(latest) ? cell : latest), agreed)
  const { isDone, statusCell } = stateOfLine(line, columns, reading)
  const about = columns.what.find((column) => textUnder(line, column))
  const isStruck = about !== undefined && line.struck?.includes(about.at)
  return {
    ref,
    ...(number && !ref && { refCell: number }),
    description: about ? textUnder(line, about) : '',
    tradeCode: tradeCodeOf(firstUnder(columns.trade)) || 'TCE',
    // Neither a cross under "Entreprise" nor the number of a lot names anybody.
    owner: firstUnder(columns.who, (cell) => cell.length > 1 && /\p{L}/u.test(cell)),
    deadline: dayIn(deadlineCell),
    ...(deadlineCell && { deadlineCell }),
    status: isDone || isStruck ? 'closed' : 'open',
    ...(statusCell && { statusCell }),
  }
}

/** What the titles above the headings and the name of the sheet say of all lines. A sheet's place is its list's. */
function partOfAll(titles: SheetLine[], sheet: string, hasFirms: boolean): Part {
  const ofSheet = { ...partUnder(sheet, NO_PART), place: '' }
  const whole = titles.reduce((part, title) => partUnder(textOf(title), part), ofSheet)
  const names = [sheet, ...titles.map(textOf)]
  const isDone = names.reduce((isSo, name) => isOfDoneLines(name) || (isSo && !saysNotDone(name)), ofSheet.isDone)
  return { ...whole, isDone, ...(hasFirms && { owner: '' }) }
}

/** "Appartement 3" under "N°" is a title. */
function numberOf(line: SheetLine, { number }: Columns): string {
  const text = number ? textUnder(line, number) : ''
  return isValue(text) && (isWide(line) || !placeIn(text)) ? text : ''
}

/** "12" under "N° de logement" is "logement 12". */
function placeInColumn(line: SheetLine, column: Column, written: string[]): string {
  const text = textUnder(line, column)
  const numbered = `${(written[column.at] ?? '').replace(/^n[°º]\s*(?:d[eu] )?/i, '')} ${text}`
  return /^(?:\d+|[a-z])$/i.test(text) && placeIn(numbered) === numbered ? numbered : text
}

/** Of a room without defects. */
const NOTHING = /^(?:r\.?a\.?s\.?|n[ée]ant|rien(?: [àa] signaler)?|none|nil|nothing(?: to report)?)\W*$/i

/** "a12" is written A-12. A plain number is no reference: the register gives its own. */
function referenceOf(cell: string): string {
  const parts = /^([a-z]{1,3})-?(\d{1,4})$/i.exec(cell)
  return parts ? `${parts[1]}-${parts[2]}`.toUpperCase() : ''
}
