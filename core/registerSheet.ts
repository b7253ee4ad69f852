// Finds the register of actions in the workbooks that coordinators keep for themselves, whatever its shape: titles above
// the header, headings over two lines, French or English.

import { workbookDate } from './dates.ts'
import type { DateConvention, RegisterRow } from './intakeRecords.ts'
import type { Language } from './records.ts'
import { normalizeStatus, rowStatus } from './rowStatus.ts'
import { wordingFor } from './wording.ts'

type Field = 'ref' | 'tradeCode' | 'owner' | 'deadline' | 'status' | 'description'

/** The words that name a column. Where two fields claim the same word of a heading, the first of this list has it. */
const HEADINGS: Record<Field, RegExp> = {
  ref: /^(?:r[eé]f(?!érent|erent)|n[°º]|num|id|(?:action|point|t[âa]che|item)s? ?(?:n[°º]|num|no\b))|^(?:no\.?|#)$/i,
  tradeCode: /^(?:n[°º] ?(?:de |du )?)?lots?\b|^trade/i,
  owner:
    /entreprise|\bresp\b|responsable|responsible|r[ée]f[ée]rent|\bqui\b|owner|contractor|company|pilote|porteur|acteur|intervenant|soci[ée]t|assign|action by|(?:faire|r[ée]aliser) par\b|[ée]quipe\b/i,
  deadline:
    /[ée]ch[ée]ance|d[ée]lai|deadline|\bdue|date (?:limite|pr[ée]vue|butoir|cible)|target date|by when|pour (?:le|quand)|avant le/i,
  status:
    /statut|[ée]tat|status|avancement|fait|^(?:sold[ée]|clos|cl[ôo]tur[ée]|lev[ée]|r[ée]alis[ée]|termin[ée]|complete|done)(?!.* (?:par|by)\b)/i,
  description: /action|description|libell|\bobjets?\b|t[âa]che|point/i,
}
const FIELDS = Object.keys(HEADINGS) as Field[]

/** A header lies among the first lines of its sheet. */
const HEADER_LINES = 15

/**
 * Columns of price lists, address lists, schedules and lists of plans. Without a deadline or a status beside them, no line is
 * an action.
 */
const OTHER_LISTS =
  /^(?:u\.?$|unit|qt|quantit|p\.? ?u\b|prix|price|montant|amount|total|t[ée]l|phone|e-?mail|courriel|indice|rev|dur[ée]e|duration|d[ée]but|start|question|n[°º] ?(?:de |du )?(?:plan|doc|pi[èe]ce|article|march|devis|facture))/i

/** A line that repeats a heading, at the top of a printed page or under a merged one, is no action. */
const BARE_HEADING =
  /^(?:n[°º]|no\.?|r[ée]f(?:[ée]rence)?s?\.?|num[ée]ro|actions?|descriptions?|libell[ée]s?|objets?|t[âa]ches?|points?)$/i

/** The actions of a whole workbook; null when no sheet holds a register. */
export function mapRegisterSheets(
  sheets: string[][][],
  language: Language = 'fr',
  convention: DateConvention = 'day-first',
): RegisterRow[] | null {
  const rows = latestOf(sheets.map((sheet) => mapRegister(sheet, language, convention) ?? []))
  // Sheets that each begin at A-01 hold different actions: the second A-01 is numbered anew, not taken for the first.
  const seen = new Set<string>()
  for (const row of rows) {
    if (seen.has(row.ref)) row.ref = ''
    else if (row.ref) seen.add(row.ref)
  }
  return rows.length > 0 ? rows : null
}

/** Many keep a sheet for each meeting and copy the open actions on. Each of them counts once, as far as it got. */
function latestOf(sheets: RegisterRow[][]): RegisterRow[] {
  const actions = new Map<string, RegisterRow>()
  for (const rows of sheets) {
    /** Two equal lines of one sheet are two actions. */
    const times = new Map<string, number>()
    for (const row of rows) {
      const line = [row.ref || row.owner, row.description].join('\n').toLowerCase()
      const time = (times.get(line) ?? 0) + 1
      times.set(line, time)
      const before = actions.get(`${line}\n${time}`)
      if (!before || isFurther(row, before)) actions.set(`${line}\n${time}`, row)
    }
  }
  return [...actions.values()]
}

function isFurther(row: RegisterRow, before: RegisterRow): boolean {
  return row.deadline === before.deadline ? before.status === 'open' : row.deadline > before.deadline
}

/** The actions of one sheet; null when it holds no register. */
export function mapRegister(
  rows: string[][],
  language: Language = 'fr',
  convention: DateConvention = 'day-first',
): RegisterRow[] | null {
  const header = findHeader(rows)
  if (!header) return null
  const actions: RegisterRow[] = []
  for (const row of rows.slice(header.end)) {
    const cell = (field: Field) => cellAt(row, header.columns[field])
    const description = cell('description')
    if (!description || BARE_HEADING.test(description)) continue

    const deadlineCell = cell('deadline')
    const statusCell = cell('status')
    actions.push({
      ref: referenceOf(cell('ref')),
      description,
      tradeCode: cell('tradeCode').toUpperCase().slice(0, 6) || 'TCE',
      owner: cell('owner') || wordingFor(language).register.unassignedOwner,
      deadline: workbookDate(deadlineCell, convention),
      ...(deadlineCell && { deadlineCell }),
      status: statusOf(cellAt(header.headings, header.columns.status), statusCell),
      ...(statusCell && { statusCell }),
    })
  }
  return actions.length > 0 ? actions : null
}

/** Under "Fait" or "Soldé le", a tick or a day tells that it is done. */
function statusOf(heading: string, cell: string): RegisterRow['status'] {
  if (!TICK.test(cell) && !workbookDate(cell, 'day-first')) return rowStatus(cell)
  return rowStatus(normalizeStatus(heading).replace(/(?: le| on)?\W*(?:\(.*)?$/, ''))
}

const TICK = /^(?:x|v|o|oui|y|yes|vrai|true|[✓✔☑✅]\ufe0f?)$/i

/** "a12" is written A-12. A plain number is no reference: the register gives its own. */
function referenceOf(cell: string): string {
  const parts = /^([a-z]{1,3})-?(\d{1,4})$/i.exec(cell)
  return parts ? `${parts[1]}-${parts[2]}`.toUpperCase() : ''
}

interface Header {
  headings: string[]
  columns: Partial<Record<Field, number>>
  /** The first line after it. */
  end: number
}

function findHeader(rows: string[][]): Header | undefined {
  const scores = rows.slice(0, HEADER_LINES).map(headerScore)
  const best = Math.max(...scores)
  if (best < 2) return undefined

  const line = scores.indexOf(best)
  let headings = rows[line] ?? []
  let end = line + 1
  const below = rows[end]
  if (below && continuesHeader(below, headings)) {
    headings = Array.from({ length: Math.max(headings.length, below.length) }, (_, column) =>
      cellAt(fieldOf(cellAt(below, column)) ? below : (rows[line] ?? []), column),
    )
    end++
  }
  const columns = columnsOf(headings, rows.slice(end))
  const isOtherList =
    columns.deadline === undefined &&
    columns.status === undefined &&
    headings.some((heading) => OTHER_LISTS.test(heading.trim()))
  return columns.description === undefined || isOtherList ? undefined : { headings, columns, end }
}

/** How many of a register's columns a line names; 0 when no action is spoken of. The status alone makes no register. */
function headerScore(row: string[]): number {
  const filled = row.filter((cell) => cell.trim())
  if (filled.length < 2 || !filled.some((cell) => HEADINGS.description.test(cell))) return 0
  const fields = new Set<Field | undefined>(['description', ...filled.filter(looksLikeHeading).map(fieldOf)])
  fields.delete(undefined)
  fields.delete('status')
  return fields.size
}

/** Not so a title ("Suivi des actions, réunion n° 12"), a label with its value ("Entreprise : Durand") or a sentence. */
function looksLikeHeading(cell: string): boolean {
  const text = cell.trim()
  return text !== '' && text.length <= 60 && !/\d/.test(text) && !/^[^(:]*:\s*\S/.test(text)
}

/** Merged headings stand over a second line of finer ones. */
function continuesHeader(row: string[], headings: string[]): boolean {
  const filled = row.filter((cell) => cell.trim())
  const action = cellAt(
    row,
    headings.findIndex((heading) => fieldOf(heading) === 'description'),
  )
  return (
    filled.length > 1 &&
    filled.every(looksLikeHeading) &&
    filled.some(fieldOf) &&
    (!action || BARE_HEADING.test(action))
  )
}

/** What a heading names: the field whose word comes first, so that "Responsable de l’action" is an owner. */
function fieldOf(heading: string): Field | undefined {
  const text = heading.trim()
  let found: Field | undefined
  let first = Infinity
  for (const field of FIELDS) {
    const position = text.search(HEADINGS[field])
    if (position >= 0 && position < first) {
      found = field
      first = position
    }
  }
  return found
}

function columnsOf(headings: string[], data: string[][]): Header['columns'] {
  const fields = headings.map(fieldOf)
  const columns: Header['columns'] = {}
  for (const field of FIELDS) {
    const column = fields.indexOf(field)
    if (column >= 0) columns[field] = column
  }
  // Beside "N° CR", the number of the action is the one that counts.
  const actionNumber = headings.findIndex((heading, column) => fields[column] === 'ref' && /action/i.test(heading))
  if (actionNumber >= 0) columns.ref = actionNumber
  const action = columns.description
  if (action !== undefined && textIn(data, action) === 0) columns.ref ??= action
  columns.description = descriptionColumn(headings, fields, data)
  return columns
}

/**
 * The column that says what is to be done: rather "Action" than "Objet", and never one of numbers. Under "N° action,
 * Désignation, Responsable" it is the one that no other field claims and that holds the most text.
 */
function descriptionColumn(headings: string[], fields: (Field | undefined)[], data: string[][]): number | undefined {
  const all = headings.map((_, column) => column)
  const named = all.filter((column) => fields[column] === 'description' && textIn(data, column) > 0)
  const plain = [/^(?:action|description|libell|t[âa]che)/i, /^(?:objet|point)/i]
    .map((words) => named.find((column) => words.test(cellAt(headings, column))))
    .find((column) => column !== undefined)
  if (plain !== undefined || named.length > 0) return plain ?? named[0]

  const free = all.filter((column) => !fields[column] && textIn(data, column) > 0)
  return free.sort((a, b) => textIn(data, b) - textIn(data, a))[0]
}

/** The characters that a column holds, its numbers, references and dates left out. */
function textIn(data: string[][], column: number): number {
  return data
    .map((row) => cellAt(row, column))
    .filter((cell) => !/^\p{L}{0,4}[\s.°-]*\d[\d\s./-]*$/u.test(cell))
    .reduce((sum, cell) => sum + cell.length, 0)
}

function cellAt(row: string[], column: number | undefined): string {
  return column === undefined ? '' : (row[column] ?? '').trim()
}
