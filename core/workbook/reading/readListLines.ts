// The lines of a list as rows for the register.

import { workbookDate } from './workbookDates.ts'
import type { DateConvention, RegisterRow } from '../../intakeRecords.ts'
import type { IsoDay, Language } from '../../siteRecords.ts'
import { comparable } from '../../search/withoutAccents.ts'
import { wordingFor } from '../../wording/wording.ts'
import type { Column, Columns } from './chooseColumns.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { fieldOf } from './columnHeadings.ts'
import { givesAnswer, isDoneAnywhere, isNoted, saysAnswered, saysNotDone, saysRefused } from './doneWords.ts'
import { isDoneUnder } from './lineState.ts'
import { isInCapitals, isRoom, isTitleOrNote, isTrade, type Part, partUnder, within } from './partTitles.ts'
import { isDate, isValue, isWide, type SheetLine, type Table } from './workbookTables.ts'

export interface RowReading {
  language: Language
  today: IsoDay
  /** The day near which a day without a year is. */
  savedOn: IsoDay
  /** Undefined where nobody knows which number of 03/09 is the month. */
  convention?: DateConvention
  /** What the sheet is called. */
  sheet: string
  /** The sheet is that firm's, '' for nobody's. */
  firm: string
  /** Those that the workbook names, comparable. */
  firms: ReadonlySet<string>
}

export function rowsOf({ titles, lines, written, key }: Table, columns: Columns, reading: RowReading): RegisterRow[] {
  const numbers = lines.map((line) => {
    const number = columns.number ? textAt(line, columns.number) : ''
    // "Appartement 3" alone is a title.
    return isValue(number) && (isWide(line) || !placeIn(number)) ? number : ''
  })
  const isNumbered = numbers.some(Boolean)
  const wide = lines.filter(isWide)
  // Some people write all of it in capitals.
  const shouted = wide.filter((line) => columns.what[0] && isInCapitals(textAt(line, columns.what[0])))
  const isTitleHere = (text: string) => isTitleOrNote(shouted.length * 2 > wide.length ? text.toLowerCase() : text)
  // Of several columns of places, one that says the same everywhere tells nothing.
  const telling = columns.place.filter(({ cells }) => new Set(cells).size > 1)
  const places = telling.length > 0 ? telling : columns.place
  // Beside "Cuisine" and "Séjour", "Tout" and "Placard" are in the flat, too.
  const areRooms = telling.some(({ cells }) => cells.filter(isRoom).length * 2 > cells.length)
  // So is what tells lines apart without being a place.
  const areThings = places.length > 0 && places.every(({ field }) => field !== 'place')
  // Each place may stand once, in front of its first line.
  const once = places.filter(({ cells }) => new Set(cells).size === cells.length && cells.length + 1 < wide.length)
  const placeAbove = new Map<Column, string>()
  // So may each firm, on the left of what it has to do. Where only the last lines have none, nobody is named there yet.
  const isOnce = (column: Column) => {
    const { length } = column.cells
    const named = lines.map((line) => textAt(line, column) !== '')
    const below = named.flatMap((isNamed, at) => (isNamed && named[at + 1] === false ? at : []))
    return (
      column.at < (columns.what[0]?.at ?? 0) &&
      new Set(column.cells).size === length &&
      length * 2 <= lines.length &&
      below.length * 2 >= length &&
      below.some((at) => at < named.lastIndexOf(true))
    )
  }
  const firms = columns.who.length === 1 ? columns.who.find(isOnce) : undefined
  let firmAbove = ''
  /** "12" under "N° de logement" is "logement 12". */
  function placeAt(line: SheetLine, column: Column): string {
    const text = textAt(line, column) || (placeAbove.get(column) ?? '')
    if (once.includes(column)) placeAbove.set(column, text)
    const numbered = `${(written[column.at] ?? '').replace(/^n[°º]\s*(?:d[eu] )?/i, '')} ${text}`
    return /^(?:\d+|[a-z])$/i.test(text) && placeIn(numbered) === numbered ? numbered : text
  }

  const dayIn = (cell: string) => workbookDate(cell, reading.convention, reading.savedOn)

  // The titles above the headings speak together, and for all lines. So does the sheet's name, but its place is the list's.
  const none: Part = { isDone: false, owner: reading.firm, trade: '', place: '' }
  let whole = { ...partUnder(reading.sheet, none, none), place: '' }
  for (const title of titles) whole = partUnder(textOf(title), whole, whole)
  if (columns.who.length > 0) whole.owner = ''
  whole.isDone ||= isDoneAnywhere(reading.sheet)
  let part = whole
  const nobody = wordingFor(reading.language).register.unassignedOwner
  const rows: RegisterRow[] = []
  let isInLegend = false
  for (const [at, line] of lines.entries()) {
    const number = numbers[at]!
    isInLegend = isLegendTitle(line) || (isInLegend && isColour(line))
    if (isInLegend || isSum(line) || isLegend(line)) continue
    const about = columns.what.find((column) => textAt(line, column))
    const description = about ? textAt(line, about) : ''
    // A cross under "Entreprise" names nobody.
    const named = firstIn(line, columns.who, ({ length }) => length > 1)
    const owner = named || firmAbove
    if (firms) firmAbove = owner
    const deadlineCell = firstIn(line, columns.deadline, dayIn) || firstIn(line, columns.deadline)
    const { isDone, statusCell } = stateOf(line, columns, about, reading, key)

    const isFirm = (text: string) => reading.firms.has(comparable(text))
    if (!named && !deadlineCell && !statusCell) {
      const text = description || textOf(line)
      const below = numbers.slice(at + 1, at + 4).find(Boolean)
      const isTitle = number
        ? (isTrade(text) && line.cells.filter(Boolean).length === 2) ||
          below?.startsWith(`${number.replace(/\.0$/, '')}.`)
        : isWide(line)
          ? isNumbered && isTitleHere(text)
          : !about || isNumbered || isTitleHere(text) || isFirm(text)
      if (isTitle) {
        part = partUnder(text, part, whole)
        if (isFirm(text)) part.owner = text
        // "FAIT" above what is done, but not beside a line.
        if (!isWide(line) && line.cells.findIndex(Boolean) <= (columns.what[0]?.at ?? 0)) {
          part.isDone ||= isDoneAnywhere(text)
        }
        placeAbove.clear()
        firmAbove = ''
        continue
      }
    }
    if (!about || NOTHING.test(description) || isNoted(named)) continue

    const ref = referenceOf(number)
    // "02" names nobody either.
    const trade = firstIn(line, columns.trade, (cell) => /\p{L}{2}/u.test(cell)) || part.trade
    const where = places.flatMap((column) => placeAt(line, column) || []).join(', ')
    // "Cuisine" is a room of the flat that the title above names.
    const isInside = where !== '' && (areRooms || areThings || isRoom(where)) && part.place !== whole.place
    const place = isInside ? within(part.place, where) : where || part.place
    const isStruck = line.struck?.includes(about.at)
    rows.push({
      ref,
      ...(number && !ref && { refCell: number }),
      description,
      tradeCode: firstIn(line, columns.trade).toUpperCase().slice(0, 6) || 'TCE',
      owner: owner || part.owner || (columns.who.length === 0 && trade) || nobody,
      deadline: dayIn(deadlineCell),
      ...(deadlineCell && { deadlineCell }),
      status: isStruck || isDone || (part.isDone && !saysNotDone(statusCell)) ? 'closed' : 'open',
      ...(statusCell && { statusCell }),
      ...(place && { place }),
    })
  }
  return rows
}

function textAt({ cells }: SheetLine, { at }: Column): string {
  const text = cells[at]?.trim() ?? ''
  return /[\p{L}\p{N}✓✔☑✅]/u.test(text) ? text : ''
}

function firstIn(line: SheetLine, columns: Column[], holds: (cell: string) => unknown = Boolean): string {
  return columns.map((column) => textAt(line, column)).find(holds) ?? ''
}

function textOf({ cells }: SheetLine): string {
  return cells.filter(Boolean).join(' ')
}

/**
 * What a line says of its state: the designer's word comes first, then a refusal, then the state that somebody wrote,
 * then a day or a tick under its end, then a remark that says nothing else.
 */
function stateOf(
  line: SheetLine,
  { deadline, state, end, beside }: Columns,
  about: Column | undefined,
  reading: RowReading,
  key?: Table['key'],
): { isDone: boolean; statusCell: string } {
  const isQuestion = /^(?:question|query|rfi|decision|choix)\b/.test(about?.heading ?? '')
  // What has been decided is still to be done, if that is what the line asks for.
  const isDecided = ({ heading }: Column) =>
    heading.startsWith('decision') && about?.field !== 'task' && about?.field !== 'defect'
  const said = (columns: Column[]) =>
    columns.flatMap((column) => {
      const text = textAt(line, column)
      const statusCell = key?.get(text) ?? text
      // "Répondu : non" is no answer, and neither are a state and a comment.
      const holdsAnswer = /^(?!answered|repondu).*(?:answer|respon[sd]|repon[sd]|reply|decision|choix|choice)/.test(
        column.heading,
      )
      const isAnswered = () => saysAnswered(statusCell) || (holdsAnswer && givesAnswer(statusCell))
      const isDone = isDoneUnder(column, statusCell, reading) || ((isQuestion || isDecided(column)) && isAnswered())
      return statusCell ? { statusCell, isDone, at: column.at } : []
    })
  const designers = end.filter(({ heading }) => /\b(?:moe|archi(?:tecte?)?|maitre d.oeuvre)\b/.test(heading))
  const [verdict] = said(designers)
  if (verdict) return verdict

  // "Bât A | Bât B": it is done once it is done in both.
  const parts = state.filter(({ heading }) => heading && fieldOf(heading) !== 'state')
  const open = parts.length > 1 && parts.find((column) => !isDoneUnder(column, textAt(line, column), reading))
  if (open) return { isDone: false, statusCell: textAt(line, open) }

  const [written] = said(state)
  // "Vu le" may be the day on which a defect was found; "Contrôlé le" too, where another column tells its state.
  const isLook = ({ heading }: Column) =>
    /^(?:vue?|seen)\b/.test(heading) ||
    (state.length + end.length > 1 && /^(?:controle|verifie|checked|verified|inspected)/.test(heading))
  const marks = said(end.filter((column) => !(isLook(column) && isDate(textAt(line, column)))))
  const first = written ?? marks[0]
  const { statusCell = '' } = first ?? {}
  // What the firm calls done is done once the designer says so.
  if (designers.length > 0) return { isDone: written?.isDone ?? false, statusCell }
  /** What is done stays done, unless somebody refuses it behind its state. */
  const isRefused = (at: number) =>
    beside.some((column) => column !== about && column.at > at && saysRefused(textAt(line, column)))
  if (first) {
    const isDone = written?.isDone ?? marks.some((mark) => mark.isDone)
    return { isDone: isDone && !isRefused(first.at) && !marks.some((mark) => saysNotDone(mark.statusCell)), statusCell }
  }
  const remarks = beside.filter((column) => {
    const { field, heading } = column
    return field === 'remark' || field === 'note' || /^(?:suivi)?$/.test(heading) || isDecided(column)
  })
  // "Fait" in place of its day, or under no heading, says as much.
  const notes = [...remarks, ...deadline].map((column) => ({ ...column, field: 'note' as const }))
  const noted = said(notes.filter(({ at }) => at !== about?.at)).find(({ isDone }) => isDone)
  if (noted) return { isDone: !isRefused(noted.at), statusCell: noted.statusCell }
  // "Refixer la clôture - FAIT"
  const [, behind = ''] = / [-–—] ([^-–—]+)$/.exec(about ? textAt(line, about) : '') ?? []
  return isDoneAnywhere(behind) ? { isDone: true, statusCell: behind } : { isDone: false, statusCell }
}

/** Of a room without defects. */
const NOTHING = /^(?:r\.?a\.?s\.?|n[ée]ant|rien(?: [àa] signaler)?|none|nil|nothing(?: to report)?)\W*$/i

/** "Total réserves | 14" */
function isSum({ cells }: SheetLine): boolean {
  return /^total\b/i.test(cells.find(Boolean) ?? '') && cells.some((cell) => /^[\d.,]+ ?%?$/.test(cell.trim()))
}

function isLegendTitle(line: SheetLine): boolean {
  return !isWide(line) && /^(?:l[ée]gende|legend|key)\W*$/i.test(textOf(line))
}

/** "Vert | Fait", "Rouge | En retard" */
function isColour({ cells }: SheetLine): boolean {
  const [colour = '', state = '', ...others] = cells.filter(Boolean)
  return /^\S+$/.test(colour) && state !== '' && others.length === 0
}

/** "PLB = Durand | ELEC = Watt" */
function isLegend({ cells }: SheetLine): boolean {
  const texts = cells.filter(Boolean)
  return texts.length > 1 && texts.every((text) => /^[^=]{1,20} = /.test(text))
}

/** "a12" is written A-12. A plain number is no reference: the register gives its own. */
function referenceOf(cell: string): string {
  const parts = /^([a-z]{1,3})-?(\d{1,4})$/i.exec(cell)
  return parts ? `${parts[1]}-${parts[2]}`.toUpperCase() : ''
}
