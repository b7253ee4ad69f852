// Reads the register of actions out of the workbooks that coordinators keep for themselves, whatever its shape: titles
// above the header, headings over two lines, a sheet for each meeting or for each building, French or English.

import { workbookDate } from '../dates.ts'
import type { DateConvention, RegisterRow } from '../intakeRecords.ts'
import type { Language, PieceKind } from '../records.ts'
import { type Field, isDate, mentions, plainHeading, referenceOf } from './registerColumns.ts'
import { type RegisterTable, registerTables } from './registerHeader.ts'
import { rowStatus } from './rowStatus.ts'
import { wordingFor } from '../wording/wording.ts'

/** What is known of a workbook beside its cells. */
interface Workbook {
  /** What its file's name says of it. */
  kind?: PieceKind
  sheetNames?: string[]
}

/** The actions of a whole workbook; null when no sheet holds a register. */
export function mapRegisterSheets(
  sheets: string[][][],
  language: Language = 'fr',
  convention: DateConvention = 'day-first',
  { kind, sheetNames = [] }: Workbook = {},
): RegisterRow[] | null {
  const lines = sheets.map((sheet, at) =>
    registerTables(sheet, kind === 'schedule').flatMap((table) =>
      linesOf(table, plainHeading(sheetNames[at] ?? ''), language, convention),
    ),
  )
  // Sheets that each begin at A-01 hold different actions: the second A-01 is numbered anew, not taken for the first.
  const seen = new Set<string>()
  const rows = latestOf(lines).map((row) => {
    if (row.ref && seen.has(row.ref)) return { ...row, ref: '', refCell: row.ref }
    seen.add(row.ref)
    return row
  })
  return rows.length > 0 ? rows : null
}

/** The actions of one sheet; null when it holds no register. */
export function mapRegister(
  rows: string[][],
  language: Language = 'fr',
  convention: DateConvention = 'day-first',
): RegisterRow[] | null {
  return mapRegisterSheets([rows], language, convention)
}

interface Line {
  row: RegisterRow
  /** What stays the same when the line is copied on to the next meeting's sheet. */
  identity: string
  /** The building that its sheet or its part of the sheet is about, where one is named. */
  place: string | undefined
}

/** Many keep a sheet for each meeting and copy the open actions on. Each of them counts once, as the last sheet has it. */
function latestOf(sheets: Line[][]): RegisterRow[] {
  const actions: { row: RegisterRow; place: string | undefined; sheet: number }[] = []
  const byIdentity = new Map<string, typeof actions>()
  for (const [sheet, lines] of sheets.entries()) {
    for (const { row, identity, place } of lines) {
      const alike = byIdentity.get(identity) ?? []
      byIdentity.set(identity, alike)
      // Two equal lines of one sheet are two actions, and so is the same defect in two buildings.
      const before = alike.find((other) => other.sheet < sheet && (!place || !other.place || other.place === place))
      if (before) {
        Object.assign(before, { row, sheet, place: place ?? before.place })
      } else {
        actions.push({ row, place, sheet })
        alike.push(actions.at(-1)!)
      }
    }
  }
  return actions.map(({ row }) => row)
}

const PLACE =
  /\b(bat|batiment|building|bloc|block|cage|zone|villa|maison|logement|niveau|etage|tranche)\.? ?(?:n[°º] ?)?((?<![a-z])[a-z]\d{0,2}|\d{1,3}|r\+\d+|rdc|nord|sud|est|ouest)\b/
const OF_A_MEETING = /^(?:cr|rc|reunion|meeting|s|sem|semaine|week)(?![a-z])|^\d{1,4}[-. ]\d{1,2}/
/** Columns that tell how an action is getting on, and change with its status. */
const FOLLOW_UP = /^(?:observation|comment|remarque|suivi|retard|relance|jours|mise a jour|maj\b|updated|notes?\b)/

function linesOf(table: RegisterTable, sheetName: string, language: Language, convention: DateConvention): Line[] {
  const { headings, columns } = table
  const changing = (heading: string, at: number) =>
    !columns.description.includes(at) &&
    !columns.owner.includes(at) &&
    !columns.tradeCode.includes(at) &&
    (mentions(heading, 'deadline') ||
      mentions(heading, 'status') ||
      FOLLOW_UP.test(heading) ||
      // Each meeting's sheet may count its lines from 1.
      (columns.ref.includes(at) && OF_A_MEETING.test(sheetName)))
  const lasting = headings.flatMap((heading, at) => (changing(heading, at) ? [] : at))

  const remarks = headings.flatMap((heading, at) => (FOLLOW_UP.test(heading) ? at : []))

  // A meeting is about the whole site, wherever it went that day.
  const titles = OF_A_MEETING.test(sheetName) ? [] : table.titles.map(plainHeading)
  const ofSheet = [sheetName, ...titles.filter((title) => !/reunion|meeting/.test(title))].map(placeIn).find(Boolean)
  let ofPart = ofSheet
  return table.lines.flatMap((cells) => {
    const filled = cells.filter((cell) => cell.trim())
    if (filled.length === 1 && isSubtitle(filled[0]!)) {
      ofPart = placeIn(plainHeading(filled[0]!)) ?? ofPart
      return []
    }
    const row = rowOf(cells, table, language, convention)
    if (!row) return []
    const words = row.ref ? [row.ref, row.description] : lasting.map((at) => cells[at] ?? '')
    const place = row.ref ? ofSheet : (ofPart ?? placeIn(plainHeading(remarks.map((at) => cells[at]).join(' '))))
    return { row, place, identity: words.map(plainHeading).filter(Boolean).sort().join('\n') }
  })
}

function placeIn(text: string): string | undefined {
  const [, kind, name] = PLACE.exec(text) ?? []
  return kind && `${kind.slice(0, 3)} ${name}`
}

/** "Bâtiment B" or "LOT 02 - GROS ŒUVRE", alone on its line. */
function isSubtitle(cell: string): boolean {
  const text = plainHeading(cell)
  return PLACE.exec(text)?.[0] === text || (/^lot (?:n[°º] ?)?\d/.test(text) && cell === cell.toUpperCase())
}

/** A line that repeats a heading, at the top of a printed page or under a merged one, is no action; nor is a total. */
const BARE_HEADING =
  /^(?:n[°º]|no\.?|r[ée]f(?:[ée]rence)?s?\.?|num[ée]ro|actions?|descriptions?|libell[ée]s?|objets?|t[âa]ches?|points?|total)$/i

function rowOf(
  cells: string[],
  { headings, columns }: RegisterTable,
  language: Language,
  convention: DateConvention,
): RegisterRow | undefined {
  const columnOf = (field: Field) =>
    columns[field].find((at) => /[^\s–—/-]/.test(cells[at] ?? '')) ?? columns[field][0] ?? -1
  const cell = (field: Field) => cells[columnOf(field)]?.trim() ?? ''
  const description = cell('description')
  const repeated = plainHeading(description) === headings[columnOf('description')] || BARE_HEADING.test(description)
  if (!description || repeated) return undefined

  const refCell = cell('ref')
  const ref = referenceOf(refCell)
  const deadlineCell = cell('deadline')
  const statusCell = cell('status')
  const owner = cell('owner')
  return {
    ref,
    ...(refCell && !ref && { refCell }),
    description,
    tradeCode: cell('tradeCode').toUpperCase().slice(0, 6) || 'TCE',
    owner: /[\p{L}\p{N}]/u.test(owner) ? owner : wordingFor(language).register.unassignedOwner,
    deadline: workbookDate(deadlineCell, convention),
    ...(deadlineCell && { deadlineCell }),
    status: statusOf(headings[columnOf('status')] ?? '', statusCell),
    ...(statusCell && { statusCell }),
  }
}

/** Under "Fait" or "Soldé le", a tick or a day tells that it is done. */
function statusOf(heading: string, cell: string): RegisterRow['status'] {
  if (!TICK.test(cell) && !isDate(cell)) return rowStatus(cell)
  return rowStatus(heading.replace(/(?: le| on)?\W*(?:\(.*)?$/, ''))
}

const TICK = /^(?:x|v|o|oui|y|yes|vrai|true|[✓✔☑✅]\ufe0f?)$/i
