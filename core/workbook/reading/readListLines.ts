// The lines of a list as rows for the register.

import type { RegisterRow } from '../../intakeRecords.ts'
import type { Language } from '../../siteRecords.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { wordingFor } from '../../wording/wording.ts'
import type { Column, Columns } from './chooseColumns.ts'
import { isNoted, saysNotDone } from './doneWords.ts'
import { type DayReading, stateOfLine } from './lineState.ts'
import { isFlat, isRoom, isTitleOrNote, isTrade, NO_PART, type Part, partUnder, within } from './partTitles.ts'
import { workbookDate } from './workbookDates.ts'
import { isValue, isWide, type SheetLine, type Table, textUnder, widthOf } from './workbookTables.ts'

export interface ListReading extends DayReading {
  language: Language
  /** What the sheet is called. */
  sheet: string
  isAboutDefects: boolean
}

export function rowsOf({ titles, lines, written }: Table, columns: Columns, reading: ListReading): RegisterRow[] {
  const whole = partOfAll(titles, columns, reading)
  let part = whole
  // In a list of defects each place may stand once, in front of its first line.
  const isAgain = (column: Column, line: SheetLine, above = line) =>
    line !== above && textUnder(line, column) !== '' && textUnder(line, column) === textUnder(above, column)
  const once = columns.place.filter(
    (column) => reading.isAboutDefects && !lines.some((line, at) => isAgain(column, line, lines[at - 1])),
  )
  const placesAbove = new Map<Column, string>()
  const numbers = lines.map((line) => numberOf(line, columns))
  const isNumbered = numbers.some(Boolean)
  const nobody = wordingFor(reading.language).register.unassignedOwner

  return lines.flatMap((line, at) => {
    const number = numbers[at]!
    const about = columns.what.find((column) => textUnder(line, column))
    const description = about ? textUnder(line, about) : ''
    // A cross under "Entreprise" names nobody.
    const owner = firstUnder(line, columns.who, ({ length }) => length > 1)
    const dayIn = (cell: string) => workbookDate(cell, reading.convention, reading.savedOn)
    const deadlineCell = firstUnder(line, columns.deadline, dayIn) || firstUnder(line, columns.deadline)
    const { isDone, statusCell } = stateOfLine(line, columns, reading)

    const text = description || textOf(line)
    const isSaid = owner || deadlineCell || statusCell
    // Beside its number.
    const isAlone = widthOf(line) === (number ? 2 : 1)
    const below = numbers.slice(at + 1).find(Boolean)
    const isTitle = number
      ? isTrade(text) || below?.startsWith(`${number.replace(/\.0$/, '')}.`)
      : !about || isNumbered || isTitleOrNote(text)
    if (!isSaid && isAlone && isTitle) {
      part = partUnder(text, part, whole)
      placesAbove.clear()
      return []
    }
    if (!about || NOTHING.test(description) || isNoted(owner)) return []

    const places = columns.place.map((column) => {
      const place = placeUnder(line, column, written) || (placesAbove.get(column) ?? '')
      if (once.includes(column)) placesAbove.set(column, place)
      return place
    })
    const own = places.filter(Boolean).join(', ')
    // A room is in the flat that the title names. Elsewhere "B / hall" may stand below "BÂTIMENT A".
    const place = own && !isRoom(own) && !isFlat(part.place) ? own : within(part.place, own)
    const ref = referenceOf(number)
    // "02" names nobody.
    const trade = firstUnder(line, columns.trade, (cell) => /\p{L}{2}/u.test(cell)) || part.trade
    const isStruck = line.struck?.includes(about.at)
    return {
      ref,
      ...(number && !ref && { refCell: number }),
      description,
      tradeCode: firstUnder(line, columns.trade).toUpperCase().slice(0, 6) || 'TCE',
      owner: owner || part.owner || (columns.who.length === 0 && trade) || nobody,
      deadline: dayIn(deadlineCell),
      ...(deadlineCell && { deadlineCell }),
      status: isStruck || isDone || (part.isDone && !saysNotDone(statusCell)) ? 'closed' : 'open',
      ...(statusCell && { statusCell }),
      ...(place && { place }),
    }
  })
}

/** What the titles above the headings and the name of the sheet say of all lines. A sheet's place is its list's. */
function partOfAll(titles: SheetLine[], { who }: Columns, { sheet }: ListReading): Part {
  let whole = { ...partUnder(sheet, NO_PART, NO_PART), place: '' }
  for (const title of titles) whole = partUnder(textOf(title), whole, whole)
  return who.length > 0 ? { ...whole, owner: '' } : whole
}

/** "Appartement 3" under "N°" is a title. */
function numberOf(line: SheetLine, { number }: Columns): string {
  const text = number ? textUnder(line, number) : ''
  return isValue(text) && (isWide(line) || !placeIn(text)) ? text : ''
}

/** "12" under "N° de logement" is "logement 12". */
function placeUnder(line: SheetLine, column: Column, written: string[]): string {
  const text = textUnder(line, column)
  const numbered = `${(written[column.at] ?? '').replace(/^n[°º]\s*(?:d[eu] )?/i, '')} ${text}`
  return /^(?:\d+|[a-z])$/i.test(text) && placeIn(numbered) === numbered ? numbered : text
}

function firstUnder(line: SheetLine, columns: Column[], holds: (cell: string) => unknown = Boolean): string {
  return columns.map((column) => textUnder(line, column)).find(holds) ?? ''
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
