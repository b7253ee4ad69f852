// Which columns of a list say what is to be done, who does it, where, until when, and whether it is done.

import type { IsoDay } from '../../siteRecords.ts'
import { type Field, fieldOf, isBesideThePoint, isPaper } from './columnHeadings.ts'
import { saysDone, saysFinished, saysNotDone } from './doneWords.ts'
import { isTrade } from './namesInTitles.ts'
import { isRoom } from './titlesOfPlaces.ts'
import { workbookDate } from './workbookDates.ts'
import { isDate, isStateTitle, isValue, isWide, type SheetLine, type Table, textUnder } from './workbookTables.ts'

export interface Column {
  at: number
  heading: string
  field?: Field
  /** Its filled cells. */
  cells: string[]
}

/** For each question the columns that answer it, the best first. Where its cell is empty, the next one speaks. */
export interface Columns {
  number?: Column
  what: Column[]
  who: Column[]
  trade: Column[]
  place: Column[]
  deadline: Column[]
  state: Column[]
  end: Column[]
  /** What others say of it: remarks, and columns that nobody knows. */
  beside: Column[]
  /** A planning tells when works begin, or how far they are, and not until when they have to be done. */
  planning?: 'of works' | 'of progress'
  /** It tells for each firm or flat what is done or still missing, and nowhere what is to be done. */
  isGrid: boolean
}

export function columnsOf(table: Table, savedOn: IsoDay): Columns {
  const columns = columnsIn(table)
  const about = columnsOfActions(columns)
  const action = about[0]
  const who = columnsOfFirms(columns, table.lines, action)
  const what = about.filter((column) => !who.includes(column))
  const behind = columns.filter(({ at }) => at > (action?.at ?? 0))
  const answers = columns.filter(holdsStates)
  return {
    number: columnOfNumbers(columns, action),
    what: what.length > 0 ? what : columns.toSorted((one, other) => textIn(other) - textIn(one)),
    who,
    trade: named(columns, 'trade'),
    place: columnsOfPlaces(columns, what[0]),
    deadline: columnsOfDays(columns, behind, action, savedOn),
    state: columnsOfStates(columns, behind),
    end: columnsOfEnds(columns, behind, what[0]),
    beside: behind.filter(({ field }) => !field || !['state', 'end', 'number', 'period', ...DAYS].includes(field)),
    planning: planningIn(columns),
    isGrid: answers.length > 2 && answers.some(({ cells }) => cells.length > (action?.cells.length ?? 0) * 2),
  }
}

function named(columns: Column[], ...fields: Column['field'][]): Column[] {
  return columns.filter(({ field }) => fields.includes(field))
}

/** Puts the columns of which something is true first. */
function firstThose(isTrue: (column: Column) => boolean) {
  return (one: Column, other: Column) => Number(isTrue(other)) - Number(isTrue(one))
}

function columnsIn({ headings, lines: all }: Table): Column[] {
  // The titles between the lines stand in a column, and are none of its cells.
  const wide = all.filter(isWide)
  const lines = wide.length * 2 > all.length ? wide : all.filter((line) => !isStateTitle(line))
  // The last column is often left without a heading.
  const width = Math.max(headings.length, ...lines.map((line) => line.cells.length))
  const columns = Array.from({ length: width }, (_, at): Column => {
    const heading = headings[at] ?? ''
    const cells = lines.flatMap((line) => line.cells[at]?.trim() || [])
    return { at, heading, field: fieldBy(heading, cells), cells }
  })
  if (named(columns, 'who').length > 0) return columns
  // "Points | Action | Pour le" only names who has to act.
  const said = Math.max(0, ...named(columns, 'defect', 'subject', 'remark', undefined).map(textIn))
  const isWho = (column: Column) => column.field === 'task' && textIn(column) * 2 < said && holdsNames(column)
  return columns.map((column) => (isWho(column) ? { ...column, field: 'who' } : column))
}

/** The columns of a planning, with crosses or men below: "S48", "Lundi" */
const WEEK =
  /^(?:(?:s|sem|semaine|w|wk|week)[. ]*\d+|(?:lun|mar|mercre|jeu|vendre)di|(?:mon|tue|wed|thu|fri)(?:[a-z]*day)?)$/

/** What a column is by its heading, unless its cells say otherwise: in minutes "By" may hold days. */
function fieldBy(heading: string, cells: string[]): Field | undefined {
  if (WEEK.test(heading) && cells.every(({ length }) => length < 3)) return 'period'
  const field = /.\b(?:comment|commentaire|remark|response|reply)s?$/.test(heading) ? 'note' : fieldOf(heading)
  // "Bât A | Bât B", "Contractor | Architect"
  const mayHoldStates = [undefined, 'place', 'who', 'trade'].includes(field)
  if (mayHoldStates && holdsStates({ cells }) && cells.some(saysFinished)) return 'state'
  const isUntil = /\bby\b|^(?:pour|for|to)$|\b(?:avant|before)$/.test(heading)
  return isUntil && holdsDays({ cells }) ? 'deadline' : field
}

/** Those that may say what is to be done, the best first. */
function columnsOfActions(columns: Column[]): Column[] {
  const texts = named(columns, undefined, 'note', 'remark', 'subject', 'task', 'defect').filter(
    (column) => holdsText(column) && !holdsStates(column) && (column.field || !isBesideThePoint(column.heading)),
  )
  const fullest = Math.max(...texts.map(({ cells }) => cells.length))
  // Behind who does it, the day and the state stands what people remark on it.
  const answers = named(columns, 'who', 'deadline', 'state', 'end').filter(({ at }) => at > (texts[0]?.at ?? 0))
  const isRemark = ({ at, field }: Column) =>
    field === 'note' || (field !== 'subject' && at > (answers[0]?.at ?? Infinity))
  // "Escalier A" under "Objet" names what "Garde-corps trop bas" is about.
  const weight = (column: Column) => textIn(column) * (column.field === 'subject' ? 2 : 1)
  function rank(column: Column): number {
    const { field, cells } = column
    const telling = field === 'defect' ? 3 : field === 'task' ? 2 : isRemark(column) ? 0 : 1
    // Words that are filled in here and there would make other actions of the lines that get them later.
    return cells.length * 2 < fullest ? telling - 4 : telling
  }
  return texts.sort((one, other) => rank(other) - rank(one) || weight(other) - weight(one))
}

/** A firm comes before its man. */
function columnsOfFirms(columns: Column[], lines: SheetLine[], action?: Column): Column[] {
  const inCharge = named(columns, 'who')
  // "From" asks where "To" answers.
  const asked = inCharge.length > 1 ? inCharge.filter(({ heading }) => heading !== 'from') : inCharge
  if (asked.length > 0) return asked.sort(firstThose(isFirm))
  // Where no heading tells who, the column behind the action that holds nothing but names does; without headings, any.
  const mayNameThem = (column: Column) =>
    column.heading ? column.at > (action?.at ?? 0) && !isBesideThePoint(column.heading) : column !== action
  const trades = named(columns, 'trade')
  const names = named(columns, undefined).filter(
    (column) => mayNameThem(column) && holdsNames(column) && trades.every((trade) => keepTo(trade, column, lines)),
  )
  return names.length > 0 ? names.slice(0, 1) : trades
}

/** Whether names keep to their trades, as those of firms do, though one may have two. "Mineure" comes with all of them. */
function keepTo(trade: Column, names: Column, lines: SheetLine[]): boolean {
  const both = lines.filter((line) => textUnder(line, names) && textUnder(line, trade))
  const ofNames = [...Map.groupBy(both, (line) => textUnder(line, names)).values()]
  const usual = ofNames.flatMap((own) => {
    const ofTrades = [...Map.groupBy(own, (line) => textUnder(line, trade)).values()]
    return ofTrades.toSorted((one, other) => other.length - one.length)[0]!
  })
  return usual.length * 3 >= both.length * 2
}

/** Whether a column tells of each line who does it, and not only of which trade it is. */
export function nameFirms({ who }: Columns): boolean {
  return who.some(({ field }) => field !== 'trade')
}

export function isFirm({ heading }: Column): boolean {
  return /entreprise|societe|intervenant|prestataire|traitant|titulaire|contractor|company|firm/.test(heading)
}

/** Under any heading, the numbers in front of the actions are theirs. "N° CR" is shared by many lines. */
function columnOfNumbers(columns: Column[], action?: Column): Column | undefined {
  const inFront = named(columns, undefined, 'subject', 'task').filter(({ at }) => at < (action?.at ?? 0))
  const numbers = inFront.filter(({ cells }) => cells.every((cell) => isValue(cell) && !isDate(cell)))
  return [...named(columns, 'number'), ...numbers].sort(firstThose(holdsEachOnce))[0]
}

function columnsOfPlaces(columns: Column[], action?: Column): Column[] {
  // Where lines say the same, what stands in front of them tells them apart.
  const isRepeated = action !== undefined && !holdsEachOnce(action)
  const tellsApart = (column: Column) =>
    column.at < action!.at && holdsText(column) && !isBesideThePoint(column.heading)
  return columns.filter((column) => column.field === 'place' || (isRepeated && !column.field && tellsApart(column)))
}

/** What tells until when, the surest first. */
const DAYS: Field[] = ['deadline', 'planned', 'completion']

/** The latest agreement stands on the right. */
function columnsOfDays(columns: Column[], behind: Column[], action: Column | undefined, savedOn: IsoDay): Column[] {
  /** Whether it tells until when, though its heading doesn't: "Action | Who | Date". */
  function isDeadline({ heading, field, cells }: Column): boolean {
    // A day that has yet to come is none on which something was seen or noted.
    const isToCome = cells.some((cell) => workbookDate(cell, 'day-first', savedOn) > savedOn)
    // "Réserve | Date" tells when it was found, and "Étape | Date" is a plan.
    const isKnown = action?.field !== undefined && action.field !== 'defect'
    if (heading === 'date') return isKnown || (isToCome && (action?.field === 'defect' || hasState))
    return holdsDays({ cells }) && (heading === '' || (isToCome && (!field || field === 'note')))
  }
  const hasState = named(columns, 'state', 'end').length > 0
  const ends = named(columns, 'period').filter(isEndOfWorks)
  const days = behind.filter(isDeadline)
  const found = [...DAYS.map((field) => named(columns, field)), ends, days]
  return found.find(({ length }) => length > 0)?.toReversed() ?? []
}

function isEndOfWorks({ heading, cells }: Column): boolean {
  return /\b(?:fin|finish)\b/.test(heading) && cells.some(isDate)
}

/** What is called a state, the latest on the right, and then what only holds some behind the action. */
function columnsOfStates(columns: Column[], behind: Column[]): Column[] {
  const states = named(columns, 'state').toReversed()
  const others = states.filter((column) => !isCalledState(column) && (behind.includes(column) || !column.heading))
  return [...states.filter(isCalledState), ...others]
}

export function isCalledState({ heading }: Column): boolean {
  return fieldOf(heading) === 'state'
}

/** What was asked for is done once it has been received. A remark isn't. */
function columnsOfEnds(columns: Column[], behind: Column[], action?: Column): Column[] {
  const isDue = named(columns, 'deadline').length > 0
  const isAsked = isDue || action?.field === 'task' || isPaper(action?.heading ?? '')
  const isReceipt = ({ heading }: Column) => /\b(?:recue?s?|received|remise)\b/.test(heading)
  const ends = named(columns, 'end')
  const isHandedIn = isAsked && ends.every((column) => isReceipt(column) && behind.includes(column))
  return [...ends.filter((column) => isHandedIn || !isReceipt(column)), ...(isDue ? named(columns, 'completion') : [])]
}

function planningIn(columns: Column[]): Columns['planning'] {
  const shares = named(columns, 'state').filter(holdsAmounts)
  const periods = named(columns, 'period').filter((column) => !isEndOfWorks(column))
  if (named(columns, ...DAYS).length > 0 || periods.length + shares.length === 0) return undefined
  // Where somebody notes in words how far they are, there may be more to it.
  const isOfWorks = periods.length > 0 || shares.length > 1
  return isOfWorks && named(columns, 'state', 'end').length === shares.length ? 'of works' : 'of progress'
}

/** The characters of a column, its values and crosses left out. */
function textIn({ cells }: Column): number {
  return cells.reduce((sum, cell) => (isValue(cell) || cell.length < 2 ? sum : sum + cell.length), 0)
}

function holdsEachOnce({ cells }: Column): boolean {
  return new Set(cells).size === cells.length
}

/** One word may have slipped in among days. */
function holdsText(column: Column): boolean {
  return textIn(column) > 0 && column.cells.filter(isValue).length * 2 < column.cells.length
}

function holdsDays({ cells }: Pick<Column, 'cells'>): boolean {
  return cells.filter(isDate).length * 2 > cells.length
}

/** Days, shares or sums. One of them may have slipped in among deadlines. */
function holdsAmounts({ cells }: Column): boolean {
  // "15.01" is a day.
  return cells.some((cell) => /^(?!\d\d\.\d\d$)[\d\s.,]+%?$/.test(cell)) && !cells.some(isDate)
}

/** "Reçu", "manque", "s.o." below each other say how far things are. */
function holdsStates({ cells }: Pick<Column, 'cells'>): boolean {
  const isState = (cell: string) => !isValue(cell) && (saysDone(cell) || (cell.length < 20 && saysNotDone(cell)))
  return cells.some(saysDone) && cells.filter(isState).length * 2 > cells.length
}

/** Names are short, begin with a capital unless they are trades, and come again and again. */
function holdsNames({ cells }: Column): boolean {
  const isName = (cell: string) => /^(?:\p{Lu} )?\p{Lu}[\p{L}\d.,&+/'’-]+(?: [\p{L}\d.,&+/'’-]+){0,3}$/u.test(cell)
  const names = cells.filter((cell) => (isName(cell) && !isRoom(cell)) || (cell.length < 30 && isTrade(cell)))
  const isRecurring = cells.length < 4 || new Set(cells).size < cells.length
  return names.length > 0 && names.length * 5 >= cells.length * 4 && isRecurring && !cells.some(saysDone)
}
