// Which columns of a list say what is to be done, who does it, where, until when, and whether it is done.

import type { IsoDay } from '../../siteRecords.ts'
import { type Field, fieldOf, isBesideThePoint, isPaper } from './columnHeadings.ts'
import { DONE, isNoted, saysDone, saysFinished, saysNotDone } from './doneWords.ts'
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
  /** What others say of it: remarks, and columns that nobody knows. */
  beside: Column[]
  end: Column[]
  /** It tells when works end or how far they are, not until when they have to be done. */
  isSchedule: boolean
  /** It tells when works begin or how long they take, and nobody notes there in words how far they are. */
  isPlan: boolean
  /** It tells for each firm or flat what is done or still missing, under many headings, and nowhere what is to be done. */
  isGrid: boolean
  /** Beside what it is about, many of its cells say that something is done, or isn't. */
  isTold: boolean
}

/** "Date de levée prévue" */
const PLAN = new RegExp(String.raw`\b${DONE}\b`)

/** What may say what is to be done, the least telling first. */
const WHAT: (Field | undefined)[] = ['note', undefined, 'remark', 'subject', 'task', 'defect']

export function columnsOf(table: Table, savedOn: IsoDay): Columns {
  const columns = columnsIn(table)
  const named = (...fields: Column['field'][]) => columns.filter(({ field }) => fields.includes(field))
  const answers = columns.filter(holdsAnswers)
  const { about, fullest } = aboutActions(named(...WHAT).filter((column) => !answers.includes(column)))

  // The firm comes before its man.
  const inCharge = named('who')
    // "From" asks where "To" answers.
    .filter(({ heading }, _, all) => heading !== 'from' || all.length === 1)
    .sort((a, b) => Number(isFirm(b)) - Number(isFirm(a)))
  // Where no heading tells who, the column behind the action that holds nothing but names does; without headings, any.
  const unnamed = named(undefined).filter(({ heading }) => !isBesideThePoint(heading))
  const maySayWho = ({ at, heading }: Column) => at > (about[0]?.at ?? 0) || (heading === '' && at !== about[0]?.at)
  const names = unnamed.find((column) => maySayWho(column) && holdsNames(column))
  const who = inCharge.length > 0 || !names ? inCharge : [names]
  // "Mur : bon" in front of what is to be done tells how the wall is.
  const isBehind = ({ at }: Column) => at > (about[0]?.at ?? 0)
  const isCalledState = ({ heading }: Column) => !heading || fieldOf(heading) === 'state'
  const states = named('state').filter((column) => isBehind(column) || isCalledState(column))
  const what = about.filter((column) => !who.includes(column) && !states.includes(column))

  // Where lines say the same, what stands in front of them tells them apart.
  const isRepeated = what[0] !== undefined && new Set(what[0].cells).size < what[0].cells.length
  const tellsWhere = (column: Column) =>
    column.field === 'place' ||
    (isRepeated && column.at < what[0]!.at && unnamed.includes(column) && !column.cells.every(isValue))
  const places = columns.filter(tellsWhere)
  // Of several, one that says the same everywhere tells nothing.
  const telling = places.filter(({ cells }) => new Set(cells).size > 1)
  // A note below the lines may stand there, too.
  const holdsNumbers = ({ cells }: Column) => cells.filter(isNumber).length * 5 >= cells.length * 4
  const numbers = named(...WHAT).filter((column) => column.at < (what[0]?.at ?? 0) && holdsNumbers(column))
  // "N° CR" is shared by many lines.
  const isOwn = ({ cells }: Column) => new Set(cells).size / (cells.length || 1)

  // Until when something has to be done, before the day on which somebody means to do it.
  const isPlan = ({ heading }: Column) => Number(PLAN.test(heading))
  const due = named('deadline').sort((a, b) => isPlan(b) - isPlan(a))
  // What was asked for is done once it has been received. Before that stands the day on which a remark came in.
  const asked = what[0] && (what[0].field === 'task' || isPaper(what[0].heading)) ? [what[0], ...due] : due
  const isReceipt = ({ heading }: Column) => /\b(?:recue?s?|received|remise)\b/.test(heading)
  // "Reçue | Traitée"
  const isEnd = (column: Column) =>
    !isReceipt(column) || (named('end').every(isReceipt) && asked.some((one) => one.at < column.at))
  const completion = named('completion')
  const ends = named('period').filter(({ heading, cells }) => /\b(?:fin|finish)\b/.test(heading) && cells.some(isDate))
  const dates = columns.filter(
    (column) => isBehind(column) && isDay(column, unnamed, what[0], savedOn, states.length + named('end').length > 0),
  )
  const shares = states.filter(holdsAmounts)
  // What has failed is tested again.
  const again = columns.filter(({ heading, cells }) => /^(?:refaire|re-?test)\b/.test(heading) && cells.every(isDate))
  const isDue = due.length + completion.length > 0
  const begins = named('period').length > ends.length || shares.length > 1
  const isKnown = ({ field }: Column) => ['state', 'end', 'deadline', 'completion', 'number', 'period'].includes(field!)
  return {
    number: [...named('number'), ...numbers].sort((a, b) => isOwn(b) - isOwn(a))[0],
    what: what.length > 0 ? what : columns.toSorted((a, b) => textIn(b) - textIn(a)),
    who,
    trade: named('trade'),
    place: telling.length > 0 ? telling : places,
    // The latest agreement stands on the right.
    deadline: [...again, ...([due, completion, ends, dates].find(({ length }) => length > 0)?.toReversed() ?? [])],
    // What is called a state comes before what only holds some.
    state: states.toReversed().sort((a, b) => Number(isCalledState(b)) - Number(isCalledState(a))),
    beside: columns.filter((column) => {
      const isRemark = [undefined, 'remark', 'note'].includes(column.field)
      return isBehind(column) && (isRemark || (!isKnown(column) && saysHowFar(column)))
    }),
    end: [...named('end').filter(isEnd), ...(due.length > 0 ? completion : [])],
    isSchedule: !isDue && (begins || shares.length > 0),
    isGrid: answers.length > 2 && answers.some(({ cells }) => cells.length >= fullest * 2),
    isTold: columns.some((column) => column !== what[0] && saysHowFar(column)),
    isPlan: !isDue && begins && named('state', 'end').length === shares.length,
  }
}

function columnsIn({ headings, lines: all }: Table): Column[] {
  // The titles between the lines stand in a column, and are none of its cells.
  const wide = all.filter(isWide)
  const lines = wide.length * 2 > all.length ? wide : all.filter((line) => !isStateTitle(line))
  // The last column is often left without a heading.
  const width = Math.max(headings.length, ...lines.map((line) => line.cells.length))
  const found = Array.from({ length: width }, (_, at): Column => {
    const heading = headings[at] ?? ''
    const cells = lines.flatMap((line) => line.cells[at]?.trim() || [])
    return { at, heading, field: fieldBy(heading, cells), cells }
  })
  // "Décision prise" answers what another column asks, or is what somebody has to do.
  const isAsked = found.some(({ field }) => field && ['defect', 'task', 'subject', 'remark'].includes(field))
  const columns = found.map((column): Column => {
    const isSubject =
      column.heading.startsWith('decision') &&
      !isAsked &&
      found.every((one) => one.field || textIn(one) < textIn(column))
    return isSubject ? { ...column, field: 'subject' } : column
  })
  if (columns.some(({ field }) => field === 'who')) return columns
  // "Points | Action | Pour le" only names who has to act.
  const said = Math.max(
    0,
    ...columns.map((column) => (column.field === 'subject' || !column.field ? textIn(column) : 0)),
  )
  return columns.map((column) => {
    const { field, cells } = column
    const isWho = field === 'task' && namesFirms(cells) && textIn(column) * 2 < said
    return isWho ? { ...column, field: 'who' } : column
  })
}

/** Those that may say what is to be done, the best first, and how many lines the fullest of them has. */
function aboutActions(columns: Column[]): { about: Column[]; fullest: number } {
  // One word may have slipped in among days.
  const isText = ({ cells, field, heading }: Column) =>
    cells.filter(isValue).length * 2 < cells.length && (field !== undefined || !isBesideThePoint(heading))
  const about = columns.filter((column) => textIn(column) > 0 && isText(column))
  const fullest = Math.max(...about.map(({ cells }) => cells.length))
  const longest = Math.max(0, ...about.map((column) => (column.field === undefined ? textIn(column) : 0)))
  // "Escalier A" under "Objet" names what "Garde-corps trop bas" is about.
  const remarks = about.filter(
    (column) =>
      (column.field === 'remark' || (!column.field && !saysHowFar(column))) && column.cells.length === fullest,
  )
  const said = Math.max(0, ...remarks.map(textIn))
  const fullestText = Math.max(0, ...about.map(textIn))
  function rank(column: Column): number {
    const { field, cells } = column
    if (field === 'subject' && textIn(column) * 2 < said) return 10
    // Some lines have a remark on what a fuller column says at length.
    const isAside = field === 'remark' && cells.length < fullest && textIn(column) < longest
    // Words that are filled in here and there would make other actions of the lines that get them later.
    const isMain =
      cells.length * 2 >= fullest &&
      !(WHAT.indexOf(field) < 3 && saysHowFar(column) && (cells.some(saysFinished) || textIn(column) * 2 < fullestText))
    return (isMain ? 10 : 0) + (isAside ? 0 : WHAT.indexOf(field))
  }
  return { about: about.sort((a, b) => rank(b) - rank(a) || textIn(b) - textIn(a)), fullest }
}

/**
 * Whether a column behind the action tells until when, though its heading doesn't: "Action | Who | Date". Under a heading
 * that nobody knows, a day that has yet to come is none on which something was seen or noted.
 */
function isDay(
  column: Column,
  unnamed: Column[],
  what: Column | undefined,
  savedOn: IsoDay,
  hasState: boolean,
): boolean {
  const { heading, cells } = column
  const isToCome = () => cells.some((cell) => workbookDate(cell, 'day-first', savedOn) > savedOn)
  // "Étape | Date" is a plan, "Essai | Date | Résultat" tells until when, and "Réserve | Date" when it was found.
  if (heading === 'date' && what?.field === 'defect') return isToCome()
  if (heading === 'date' && (what?.field || !hasState)) return what?.field !== undefined
  return (
    (heading === '' || ((unnamed.includes(column) || column.field === 'note') && isToCome())) &&
    cells.filter(isDate).length * 2 > cells.length
  )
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
  if (heading === '' && cells.length > 0 && cells.every((cell) => /^[✓✔☑✅]\ufe0f?$/.test(cell))) return 'end'
  if ([undefined, 'place', 'who', 'trade'].includes(field) && holdsStates(cells)) return 'state'
  if (!field && !heading && isMostly(saysDone)) return 'state'
  // "Demandé par" names somebody.
  if (field === 'subject' && / (?:par|by)$/.test(heading)) return undefined
  // "Pièce" is a room, or a paper.
  if (field === 'place' && isPaper(heading) && isMostly((cell) => cell.length > 12 && !isRoom(cell))) return 'subject'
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

/** Where it is done, and who says so: "Bât A | Bât B", "Contractor | Architect". */
function holdsStates(cells: string[]): boolean {
  return cells.some(saysFinished) && shareOfStates(cells, 20) > 1 / 2
}

function saysHowFar({ cells }: Column): boolean {
  return shareOfStates(cells, 40) >= 1 / 3
}

/** How many of some cells say that something is done, or in so few characters that it isn't. */
function shareOfStates(cells: string[], length: number): number {
  const isDone = (cell: string) => !isValue(cell) && (saysDone(cell) || /^[✓✔☑✅✗✘❌]/u.test(cell))
  return (
    cells.filter((cell) => isDone(cell) || (cell.length < length && saysNotDone(cell))).length / (cells.length || 1)
  )
}

/** "Reçu", "manque", "s.o.": of each firm's papers, or of each flat's works. */
function holdsAnswers({ cells, field }: Column): boolean {
  const isAnswer = (cell: string) => cell.length < 20 && (saysDone(cell) || saysNotDone(cell))
  return field !== 'defect' && cells.some(saysDone) && new Set(cells).size * 2 <= cells.length && cells.every(isAnswer)
}

/** In capitals, or in words that begin with them, of which some come again: an action is worded otherwise. */
function namesFirms(all: string[]): boolean {
  const cells = all.filter((cell) => !isNoted(cell))
  const isRecurring = new Set(cells).size < cells.length
  const isName = (cell: string) => /^\p{Lu}\S*(?: (?:(?:and|et|&|\/) )?\p{Lu}\S*)*$/u.test(cell)
  const named = cells.filter((cell) => isLoud(cell) || (isName(cell) && isRecurring))
  return named.length > 0 && named.length * 5 >= cells.length * 4
}

/** "DUBRULLE", "SANI-FLANDRES / DESMET" */
function isLoud(cell: string): boolean {
  return /^[\p{Lu}\d .,&'’/+-]{2,25}$/u.test(cell)
}

/** The characters of a column, its values and crosses left out. */
function textIn({ cells }: Column): number {
  return cells.reduce((sum, cell) => (isValue(cell) || cell.length < 2 ? sum : sum + cell.length), 0)
}

function isNumber(cell: string): boolean {
  return isValue(cell) && !isDate(cell)
}

/** Days, shares or sums. One of them may have slipped in among deadlines. */
function holdsAmounts({ cells }: Column): boolean {
  // "15.01" is a day.
  return cells.some((cell) => /^(?!\d\d\.\d\d$)[\d\s.,]+%?$/.test(cell)) && !cells.some(isDate)
}
