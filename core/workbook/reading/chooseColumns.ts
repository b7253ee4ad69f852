// Which columns of a list say what is to be done, who does it, where, until when, and whether it is done.

import type { IsoDay } from '../../siteRecords.ts'
import { type Field, fieldOf, isBesideThePoint, isPaper } from './columnHeadings.ts'
import { isNoted, saysDone, saysFinished, saysNotDone } from './doneWords.ts'
import { isRoom, isTrade } from './partTitles.ts'
import { workbookDate } from './workbookDates.ts'
import { isDate, isStateTitle, isValue, isWide, type Table } from './workbookTables.ts'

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
  /** It tells when works end or how far they are, not until when they have to be done. */
  isSchedule: boolean
  /** It tells when works begin or how long they take, and nobody notes there in words how far they are. */
  isPlan: boolean
  /** It tells for each firm or flat what is done or still missing, and nowhere what is to be done. */
  isGrid: boolean
}

/** What may say what is to be done. */
const SAYING_WHAT: (Field | undefined)[] = [undefined, 'note', 'remark', 'subject', 'task', 'defect']

export function columnsOf(table: Table, savedOn: IsoDay): Columns {
  const columns = columnsIn(table)
  const named = (...fields: Column['field'][]) => columns.filter(({ field }) => fields.includes(field))
  const about = aboutActions(columns)
  const isBehind = ({ at }: Column) => at > (about[0]?.at ?? 0)

  // Where no heading tells who, the column behind the action that holds nothing but names does; without headings, any.
  const unnamed = named(undefined).filter(({ heading }) => !isBesideThePoint(heading))
  const names = unnamed.find(
    (column) => (isBehind(column) || !column.heading) && column !== about[0] && holdsNames(column),
  )
  const inCharge = named('who')
    // "From" asks where "To" answers.
    .filter(({ heading }, _, all) => heading !== 'from' || all.length === 1)
    .sort((one, other) => Number(isFirm(other)) - Number(isFirm(one)))
  const who = inCharge.length > 0 || !names ? inCharge : [names]
  const what = about.filter((column) => !who.includes(column))

  // Where lines say the same, what stands in front of them tells them apart.
  const isRepeated = what[0] !== undefined && new Set(what[0].cells).size < what[0].cells.length
  const tellsApart = (column: Column) => isRepeated && column.at < what[0]!.at && !column.cells.every(isValue)
  const places = columns.filter(
    (column) => column.field === 'place' || (unnamed.includes(column) && tellsApart(column)),
  )
  // Of several, one that says the same everywhere tells nothing.
  const telling = places.filter(({ cells }) => new Set(cells).size > 1)

  // "N° CR" is shared by many lines.
  const isInFront = ({ at, cells }: Column) => at < (about[0]?.at ?? 0) && cells.every(isNumber)
  const numbers = [...named('number'), ...named(...SAYING_WHAT).filter(isInFront)]
  const isOwn = ({ cells }: Column) => new Set(cells).size / (cells.length || 1)

  const due = named('deadline')
  // What was asked for is done once it has been received. A remark isn't.
  const isAsked = due.length > 0 || what[0]?.field === 'task' || isPaper(what[0]?.heading ?? '')
  const isReceipt = (column: Column) => /\b(?:recue?s?|received|remise)\b/.test(column.heading)
  const isHandedIn = isAsked && named('end').every((column) => isReceipt(column) && isBehind(column))
  const ends = named('period').filter(({ heading, cells }) => /\b(?:fin|finish)\b/.test(heading) && cells.some(isDate))
  const hasState = named('state', 'end').length > 0
  const days = columns.filter((column) => isBehind(column) && isDay(column, what[0], savedOn, hasState))
  const isDue = named('deadline', 'planned', 'completion').length > 0
  const shares = named('state').filter(holdsAmounts)
  const begins = named('period').length > ends.length || shares.length > 1
  const answers = columns.filter(({ cells }) => holdsStates(cells))
  const isKnown = ({ field }: Column) =>
    ['state', 'end', 'deadline', 'planned', 'completion', 'number', 'period'].includes(field!)
  return {
    number: numbers.sort((one, other) => isOwn(other) - isOwn(one))[0],
    what: what.length > 0 ? what : columns.toSorted((one, other) => textIn(other) - textIn(one)),
    who,
    trade: named('trade'),
    place: telling.length > 0 ? telling : places,
    // The latest agreement stands on the right.
    deadline:
      [due, named('planned'), named('completion'), ends, days].find(({ length }) => length > 0)?.toReversed() ?? [],
    // What is called a state comes before what only holds some.
    state: named('state')
      .toReversed()
      .sort((one, other) => Number(isCalledState(other)) - Number(isCalledState(one))),
    end: [
      ...named('end').filter((column) => !isReceipt(column) || isHandedIn),
      ...(due.length > 0 ? named('completion') : []),
    ],
    beside: columns.filter((column) => isBehind(column) && !isKnown(column)),
    isSchedule: !isDue && (begins || shares.length > 0),
    isPlan: !isDue && begins && named('state', 'end').length === shares.length,
    isGrid: answers.length > 2 && answers.some(({ cells }) => cells.length > (about[0]?.cells.length ?? 0) * 2),
  }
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
  if (columns.some(({ field }) => field === 'who')) return columns
  // "Points | Action | Pour le" only names who has to act.
  const said = Math.max(0, ...columns.filter(({ field }) => field === 'subject' || !field).map(textIn))
  return columns.map((column) =>
    column.field === 'task' && textIn(column) * 2 < said && namesFirms(column.cells)
      ? { ...column, field: 'who' }
      : column,
  )
}

/** Those that may say what is to be done, the best first. */
function aboutActions(columns: Column[]): Column[] {
  // One word may have slipped in among days.
  const isText = ({ cells }: Column) => cells.filter(isValue).length * 2 < cells.length && !holdsStates(cells)
  const about = columns.filter(
    (column) =>
      SAYING_WHAT.includes(column.field) &&
      textIn(column) > 0 &&
      isText(column) &&
      (column.field || !isBesideThePoint(column.heading)),
  )
  const fullest = Math.max(...about.map(({ cells }) => cells.length))
  // Behind the day and the state stands what people remark on it.
  const isAnswer = ({ at, field }: Column) => at > (about[0]?.at ?? 0) && ['deadline', 'state', 'end'].includes(field!)
  const answer = columns.find(isAnswer)?.at ?? Infinity
  function rank({ at, field, cells }: Column): number {
    // Words that are filled in here and there would make other actions of the lines that get them later.
    const isMain = cells.length * 2 >= fullest
    const telling = field === 'defect' ? 3 : field === 'task' ? 2 : Number(field !== 'note' && at < answer)
    return (isMain ? 10 : 0) + telling
  }
  // "Escalier A" under "Objet" names what "Garde-corps trop bas" is about.
  const weight = (column: Column) => textIn(column) * (column.field === 'subject' ? 2 : 1)
  return about.toSorted((one, other) => rank(other) - rank(one) || weight(other) - weight(one))
}

/**
 * Whether a column behind the action tells until when, though its heading doesn't: "Action | Who | Date". Under a heading
 * that nobody knows, a day that has yet to come is none on which something was seen or noted.
 */
function isDay(
  { heading, field, cells }: Column,
  what: Column | undefined,
  savedOn: IsoDay,
  hasState: boolean,
): boolean {
  const isToCome = cells.some((cell) => workbookDate(cell, 'day-first', savedOn) > savedOn)
  // "Étape | Date" is a plan, "Essai | Date | Résultat" tells until when, and "Réserve | Date" when it was found.
  if (heading === 'date')
    return what?.field === 'defect' ? isToCome : what?.field !== undefined || (hasState && isToCome)
  return (
    (heading === '' || ((!field || field === 'note') && isToCome)) && cells.filter(isDate).length * 2 > cells.length
  )
}

function isCalledState({ heading }: Column): boolean {
  return fieldOf(heading) === 'state'
}

export function isFirm({ heading }: Column): boolean {
  return /entreprise|societe|intervenant|traitant|titulaire|contractor|company|firm/.test(heading)
}

/** The columns of a planning, with crosses or men below: "S48", "Lundi" */
const WEEK =
  /^(?:(?:s|sem|semaine|w|wk|week)[. ]*\d+|(?:lun|mar|mercre|jeu|vendre)di|(?:mon|tue|wed|thu|fri)(?:[a-z]*day)?)$/

/** What a column is by its heading, unless its cells say otherwise: in minutes "Action | By" may hold initials and days. */
function fieldBy(heading: string, cells: string[]): Field | undefined {
  if (WEEK.test(heading) && cells.every(({ length }) => length < 3)) return 'period'
  const field = /.\b(?:comment|commentaire|remark|response|reply)s?$/.test(heading) ? 'note' : fieldOf(heading)
  const isMostly = (is: (cell: string) => boolean) => cells.filter(is).length * 2 > cells.length
  if ([undefined, 'place', 'who', 'trade'].includes(field) && holdsStates(cells) && cells.some(saysFinished))
    return 'state'
  // "Demandé par" names somebody.
  if (field === 'subject' && / (?:par|by)$/.test(heading)) return undefined
  if (/\bby\b|^(?:pour|for|to)$|\b(?:avant|before)$/.test(heading) && isMostly(isDate)) return 'deadline'
  return field === 'task' && isMostly((cell) => /^\p{Lu}{2,3}(?:[ ,/&+]+\p{Lu}{2,3})*$/u.test(cell)) ? 'who' : field
}

/** Names are short, begin with a capital unless they are trades, and come again and again. */
function holdsNames({ cells }: Column): boolean {
  const isName = (cell: string) => /^(?:\p{Lu} )?\p{Lu}[\p{L}\d.,&+/'’-]+(?: [\p{L}\d.,&+/'’-]+){0,3}$/u.test(cell)
  const names = cells.filter((cell) => (isName(cell) && !isRoom(cell)) || (cell.length < 30 && isTrade(cell)))
  const isRecurring = cells.length < 4 || new Set(cells).size < cells.length
  return names.length > 0 && names.length * 5 >= cells.length * 4 && isRecurring && !cells.some(saysDone)
}

/** "Reçu", "manque", "s.o." below each other say how far things are. */
function holdsStates(cells: string[]): boolean {
  const isState = (cell: string) => !isValue(cell) && (saysDone(cell) || (cell.length < 20 && saysNotDone(cell)))
  return cells.some(saysDone) && cells.filter(isState).length * 2 >= cells.length
}

/** In capitals, or in words that begin with them, of which some come again: an action is worded otherwise. */
function namesFirms(all: string[]): boolean {
  const cells = all.filter((cell) => !isNoted(cell))
  const isRecurring = new Set(cells).size < cells.length
  const isName = (cell: string) => /^\p{Lu}\S*(?: (?:(?:and|et|&|\/) )?\p{Lu}\S*)*$/u.test(cell)
  const isLoud = (cell: string) => /^[\p{Lu}\d .,&'’/+-]{2,25}$/u.test(cell)
  return cells.length > 0 && cells.every((cell) => isLoud(cell) || (isName(cell) && isRecurring))
}

/** The characters of a column, its values and crosses left out. */
function textIn({ cells }: Column): number {
  return cells.reduce((sum, cell) => (isValue(cell) || cell.length < 2 ? sum : sum + cell.length), 0)
}

function isNumber(cell: string): boolean {
  return isValue(cell) && !isDate(cell)
}

/** Days, shares or sums. One of them may have slipped in among deadlines. */
export function holdsAmounts({ cells }: Column): boolean {
  // "15.01" is a day.
  return cells.some((cell) => /^(?!\d\d\.\d\d$)[\d\s.,]+%?$/.test(cell)) && !cells.some(isDate)
}
