// The lines of a list as rows for the register.

import type { RegisterRow } from '../../intakeRecords.ts'
import type { Language } from '../../siteRecords.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { wordingFor } from '../../wording/wording.ts'
import type { Column, Columns } from './chooseColumns.ts'
import { isNoted, saysNotDone } from './doneWords.ts'
import { type DayReading, stateOfLine } from './lineState.ts'
import { firmsAmong, isName, isTitleOrNote, isTrade, NO_PART, type Part, partUnder, within } from './partTitles.ts'
import { workbookDate } from './workbookDates.ts'
import { isValue, isWide, type SheetLine, type Table, textUnder, widthOf } from './workbookTables.ts'

export interface ListReading extends DayReading {
  language: Language
  /** What the sheet is called. */
  sheet: string
  isAboutDefects: boolean
}

export function rowsOf(table: Table, columns: Columns, reading: ListReading): RegisterRow[] {
  const { titles, written } = table
  const lines = withTitlesOfParts(table.lines, columns)
  const numbers = lines.map((line) => numberOf(line, columns))
  const nobody = wordingFor(reading.language).register.unassignedOwner
  const hasFirms = columns.who.some(({ field }) => field !== 'trade')
  const whole = partOfAll(titles, reading.sheet, hasFirms)
  const titlesOfParts = lines.filter(({ isTitle: isSure }) => isSure).map(textOf)
  const firms = hasFirms ? [] : firmsAmong(titlesOfParts)
  let part = whole
  let places: string[] = []
  return lines.flatMap((line, at) => {
    const row = rowOf(line, numbers[at]!, columns, reading)
    if (line.isTitle || isTitle(row, lines, numbers, at)) {
      const title = row.description || textOf(line)
      part = partUnder(title, part, firms.includes(title) ? { ...whole, owner: title } : whole)
      places = []
      return []
    }
    if (!row.description || NOTHING.test(row.description) || isNoted(row.owner)) return []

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
  const deadlineCell = firstUnder(columns.deadline, dayIn) || firstUnder(columns.deadline)
  const { isDone, statusCell } = stateOfLine(line, columns, reading)
  const about = columns.what.find((column) => textUnder(line, column))
  const isStruck = about !== undefined && line.struck?.includes(about.at)
  return {
    ref,
    ...(number && !ref && { refCell: number }),
    description: about ? textUnder(line, about) : '',
    tradeCode: firstUnder(columns.trade).toUpperCase().slice(0, 6) || 'TCE',
    // Neither a cross under "Entreprise" nor the number of a lot names anybody.
    owner: firstUnder(columns.who, (cell) => cell.length > 1 && /\p{L}/u.test(cell)),
    deadline: dayIn(deadlineCell),
    ...(deadlineCell && { deadlineCell }),
    status: isDone || isStruck ? 'closed' : 'open',
    ...(statusCell && { statusCell }),
  }
}

/**
 * A list that begins with a title, and has more names alone above fuller lines, consists of parts, whoever or whatever these
 * are called after. Where the lines themselves say no more than "Nacelle", nobody can tell.
 */
function withTitlesOfParts(lines: SheetLine[], { deadline, state, end }: Columns): SheetLine[] {
  const answers = [...deadline, ...state, ...end]
  const isAlone = (line: SheetLine) => !isWide(line) && !answers.some((column) => textUnder(line, column))
  const isAboveLine = (at: number) => lines.slice(at + 1, at + 2).some((line) => isWide(line) && !isName(textOf(line)))
  const titles = new Set(
    lines.filter((line, at) => {
      const text = textOf(line)
      return isAlone(line) && (isTitleOrNote(text) || (isName(text) && isAboveLine(at)))
    }),
  )
  if (titles.size < 2 || !titles.has(lines[0]!)) return lines
  return lines.map((line) => (titles.has(line) ? { ...line, isTitle: true } : line))
}

/** Nothing but a text that is worded like a title, or that stands above numbered lines without a number of its own. */
function isTitle(row: RegisterRow, lines: SheetLine[], numbers: string[], at: number): boolean {
  const number = numbers[at]!
  const text = row.description
  const isAlone = widthOf(lines[at]!) === (number ? 2 : 1)
  if (!isAlone || row.deadlineCell || row.statusCell) return false
  const below = numbers.slice(at + 1).find(Boolean) ?? ''
  if (number) return isTrade(text) || below.startsWith(`${number.replace(/\.0$/, '')}.`)
  // Some people write all of it in capitals.
  const isLoud = isInCapitals(text) && !isInCapitals(textOf(lines[at + 1] ?? lines[at]!))
  return !text || below !== '' || isLoud || isTitleOrNote(text)
}

function isInCapitals(text: string): boolean {
  return /\p{Lu}{2}/u.test(text) && text === text.toUpperCase()
}

/** What the titles above the headings and the name of the sheet say of all lines. A sheet's place is its list's. */
function partOfAll(titles: SheetLine[], sheet: string, hasFirms: boolean): Part {
  const ofSheet = { ...partUnder(sheet, NO_PART, NO_PART), place: '' }
  const whole = titles.reduce((part, title) => partUnder(textOf(title), part, part), ofSheet)
  return hasFirms ? { ...whole, owner: '' } : whole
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

function textOf({ cells }: SheetLine): string {
  return cells.filter(Boolean).join(' ')
}

/** Of a room without defects. */
const NOTHING = /^(?:r\.?a\.?s\.?|n[ée]ant|rien(?: [àa] signaler)?|none|nil|nothing(?: to report)?)\W*$/i

/** "a12" is written A-12. A plain number is no reference: the register gives its own. */
function referenceOf(cell: string): string {
  const parts = /^([a-z]{1,3})-?(\d{1,4})$/i.exec(cell)
  return parts ? `${parts[1]}-${parts[2]}`.toUpperCase() : ''
}
