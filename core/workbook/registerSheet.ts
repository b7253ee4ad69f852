// Reads the register of actions out of the workbooks that coordinators keep for themselves: French or English, a sheet
// for each meeting or for each flat, titles above the header and notes below the lines. The road of a sheet:
//
//   registerTables   where its lists begin
//   registerColumns  which column answers for what, by the words of headings.ts
//   listKind         whether a list holds things to do
//   registerSheet    its lines as rows (here), their status by rowStatus.ts
//   continuedLines   which sheets are states of one list, and which lines are one action
//
// What the register makes of the rows begins in knownRows.ts and workbookDates.ts.

import { workbookDate } from '../dates.ts'
import type { DateConvention, RegisterRow } from '../intakeRecords.ts'
import type { IsoDay, Language } from '../records.ts'
import { wordingFor } from '../wording/wording.ts'
import { continuedLines } from './continuedLines.ts'
import { type Field, plainHeading, tellsEnd } from './headings.ts'
import { type ListKind, listKind } from './listKind.ts'
import { inOrder, type NamedMoment, placesIn, readName } from './listStates.ts'
import { referenceOf } from './registerColumns.ts'
import { titleIn } from './partTitles.ts'
import { type Table, tablesOf } from './registerTables.ts'
import { isPlainlyOpen, isTick, rowStatus } from './rowStatus.ts'

/** What is known of a workbook beside its cells. */
interface Workbook {
  name?: string
  sheetNames?: string[]
  /** The day on which it is read: work that ends later isn't done. */
  today?: IsoDay
}

interface Reading {
  language: Language
  convention: DateConvention
  today: IsoDay
  /** The sheet holds what is done. */
  isDone: boolean
}

/** Where done actions are put aside: "Réserves levées", "Archives". */
const OF_DONE_ACTIONS = /\b(?:(?:solde|clos|cloture|leve|termine|fait|archive)e?s?|done|closed|completed)$/

/** The lines of a whole workbook that are or may be actions; null without any. */
export function mapRegisterSheets(
  sheets: string[][][],
  language: Language = 'fr',
  convention: DateConvention = 'day-first',
  { name = '', sheetNames = [], today = '9999-12-31' }: Workbook = {},
): RegisterRow[] | null {
  const reading = { language, convention, today }
  const fileName = sheets.length === 1 ? name : ''
  const sheetsRead = sheets.map((sheet, at) =>
    tablesOf(sheet).map((table) => {
      return { table, list: headingsOf(table), kind: listKind(table, [fileName, sheetNames[at] ?? '']) }
    }),
  )
  // What one sheet leaves open, another with the same headings may settle.
  const lists = Map.groupBy(sheetsRead.flat(), ({ list }) => list)
  const isOfKind = (list: string, wanted: ListKind) => lists.get(list)!.some(({ kind }) => kind === wanted)

  const states = sheetsRead.map((tables, at): SheetState => {
    const isDone = OF_DONE_ACTIONS.test(plainHeading(sheetNames[at] ?? '')) && !isPlainlyOpen(sheetNames[at] ?? '')
    const { moment, about } = readSheetName(sheetNames[at] ?? '', tables[0]?.table)
    const rows = tables
      .filter(({ list }) => isOfKind(list, 'register') || isOfKind(list, 'doubtful'))
      .flatMap(({ table, list }) => {
        const mark = { list, ...(!isOfKind(list, 'register') && { doubtful: true as const }) }
        return rowsOf(table, about, { ...reading, isDone }).map((row) => ({ ...row, ...mark }))
      })
    return { moment, rows }
  })
  const rows = numberedOnce(latestOf(states))
  return rows.length > 0 ? rows : null
}

/** The lines of one sheet that are or may be actions; null without any. */
export function mapRegister(
  rows: string[][],
  language: Language = 'fr',
  convention: DateConvention = 'day-first',
): RegisterRow[] | null {
  return mapRegisterSheets([rows], language, convention)
}

/** By its headings a list is known again, whatever lines are added to it. Each meeting may add a column with its day. */
function headingsOf({ columns }: Table): string {
  return columns
    .flatMap(
      ({ heading }) =>
        heading
          .replace(/[\d/.-]+/g, ' ')
          .replace(/\s+/g, ' ')
          .trim() || [],
    )
    .join(' | ')
}

/** Where the sheet has no name of its own, the title of its meeting stands for it. */
function readSheetName(name: string, table?: Table): ReturnType<typeof readName> {
  const named = readName(name)
  if (named.moment || !/^(?:feuil|sheet|$)/i.test(name)) return named
  const title = table?.titles.find((text) => /^(?:r[ée]union|meeting|compte.rendu|cr)\b/i.test(text.trim()))
  return title ? { ...named, moment: readName(title).moment } : named
}

interface SheetState {
  moment: NamedMoment | undefined
  rows: RegisterRow[]
}

/**
 * Sheets that are named after meetings, weeks or days are states of one list: each of its actions counts once, as the
 * newest sheet has it. All other sheets hold actions of their own.
 */
function latestOf(sheets: SheetState[]): RegisterRow[] {
  const rows = sheets.flatMap((sheet) => (sheet.moment ? [] : sheet.rows))
  for (const states of Map.groupBy(sheets, ({ moment }) => moment?.kind).values()) {
    const moments = states.flatMap(({ moment }) => moment ?? [])
    let latest: RegisterRow[] = []
    for (const at of inOrder(moments)) latest = carriedOn(latest, states[at]!.rows)
    rows.push(...latest)
  }
  return rows
}

function carriedOn(before: RegisterRow[], now: RegisterRow[]): RegisterRow[] {
  const continued = continuedLines(now, [{ entries: before, isSameList: true }], (row) => [row])
  const newer = new Map(continued.map((row, at) => [row, now[at]!]))
  return [...before.map((row) => newer.get(row) ?? row), ...now.filter((_, at) => !continued[at])]
}

/** Sheets that each begin at A-01 hold different actions: the second A-01 is numbered anew, not taken for the first. */
function numberedOnce(rows: RegisterRow[]): RegisterRow[] {
  const seen = new Set<string>()
  return rows.map((row) => {
    if (row.ref && seen.has(row.ref)) return { ...row, ref: '', refCell: row.ref }
    seen.add(row.ref)
    return row
  })
}

function rowsOf(table: Table, about: string[], reading: Reading): RegisterRow[] {
  // A meeting is about the whole site, wherever it went that day.
  const titles = table.titles.map(plainHeading).filter((title) => !/reunion|meeting/.test(title))
  const ofSheet = [...about, ...titles.flatMap((title) => [...placesIn(title), ...firmsIn(title)])]
  let ofPart: string[] = []
  return table.lines.flatMap((cells, at) => {
    const title = titleIn(table, at)
    if (title !== undefined) {
      const named = placesIn(plainHeading(title))
      if (named.length > 0) ofPart = named
      return []
    }
    const row = rowOf(cells, table, reading)
    if (!row) return []
    const own = table.fields.place.flatMap((column) => plainHeading(cells[column] ?? '').match(/[a-z\d+]+/g) ?? [])
    // A numbered action is known by its number, wherever the next meeting lists it.
    const places = [...new Set([...ofSheet, ...(row.ref ? [] : [...ofPart, ...own])])]
    return { ...row, ...(places.length > 0 && { places }) }
  })
}

/** "Entreprise : Durand" or "Acquéreur : Mme Petit", above a list that was made for one of them. */
function firmsIn(title: string): string[] {
  const label =
    /(?:entreprise|societe|company|contractor|acquereur|locataire|client|occupant) ?: ?(?!tou|all\b)([^|:]+)/
  return label.exec(title)?.[1]?.trim().split(' ') ?? []
}

/** A line that repeats a heading, at the top of a printed page or under a merged one, is no action; nor is a total. */
const BARE_HEADING =
  /^(?:n[°º]|no\.?|r[ée]f(?:[ée]rence)?s?\.?|num[ée]ro|actions?|descriptions?|libell[ée]s?|objets?|t[âa]ches?|points?|total)$/i

function rowOf(
  cells: string[],
  { columns, fields }: Table,
  { language, convention, today, isDone }: Reading,
): RegisterRow | undefined {
  const columnOf = (field: Field) =>
    fields[field].find((at) => /[^\s–—/-]/.test(cells[at] ?? '')) ?? fields[field][0] ?? -1
  const cell = (field: Field) => cells[columnOf(field)]?.trim() ?? ''
  const description =
    cell('description') ||
    (fields.remarks.map((at) => cells[at]?.trim() ?? '').find((text) => text.includes(' ')) ?? '')
  const repeated =
    plainHeading(description) === columns[columnOf('description')]?.heading || BARE_HEADING.test(description)
  if (!description || repeated) return undefined

  const refCell = cell('ref')
  const ref = referenceOf(refCell)
  const deadlineCell = cell('deadline')
  const statusCell = cell('status')
  const owner = cell('owner')
  const hasEnded = fields.status.some((at) => {
    const mark = cells[at]?.trim() ?? ''
    const day = workbookDate(mark, convention)
    return tellsEnd(columns[at]!.heading) && (isTick(mark) || (day !== '' && day <= today))
  })
  return {
    ref,
    ...(refCell && !ref && { refCell }),
    description,
    tradeCode: cell('tradeCode').toUpperCase().slice(0, 6) || 'TCE',
    owner: /[\p{L}\p{N}]/u.test(owner) ? owner : wordingFor(language).register.unassignedOwner,
    deadline: workbookDate(deadlineCell, convention),
    ...(deadlineCell && { deadlineCell }),
    status:
      rowStatus(statusCell) === 'closed' || ((hasEnded || isDone) && !isPlainlyOpen(statusCell)) ? 'closed' : 'open',
    ...(statusCell && { statusCell }),
  }
}
