// The lists of the workbooks that lie in a site's folder, as people keep them in French or in English. Which of them are
// actions, and what their columns say, is a guess. The user sees it and puts it right with a click, so that few rules do:
//
// - A list begins under its headings, wherever these stand, and goes on where they stand again.
// - A heading names what its first known word says (columnHeadings.ts). What is to be done stands under defects, else under
//   tasks, else in the longest text that no day or state stands in front of. Where no heading tells who, names or trades do.
// - Defects are actions. So is what answers two of these, of which one is a day or a state: who does it, until when, how far
//   is it, and is the list or its column called after tasks? Of other lists that answer one the user is asked. Plannings,
//   prices, goods, and grids of what each firm has handed in are none.
// - A text alone in its line comes in, unless it is surely a title (lineKinds.ts). A title holds for the lines below it
//   (partsOfLists.ts), and so does what stands above the headings. What may be one closes nothing. A defect without a place is where the one above is.
// - What a list calls done is done, unless somebody refuses it behind that. The checker's word comes first (lineState.ts).
// - A day without a year is the one nearest to the day on which the workbook was saved (workbookDates.ts). "Reporté au 22/01"
//   beside the deadline moves it.

import { fingerprint } from '../../fingerprint.ts'
import type { DateConvention, ReadColumns, WorkbookList } from '../../intakeRecords.ts'
import { type Columns, columnsOf } from './chooseColumns.ts'
import { rowsOf } from './readListLines.ts'
import { isOfDefects, kindOf, type NamedTable, type WorkbookToRead } from './recognizeActionLists.ts'
import { readDateConvention } from './workbookDates.ts'
import { type SheetLine, tablesOf } from './workbookTables.ts'

export interface Sheet {
  name: string
  lines: SheetLine[]
}

/** Every list of a workbook, with all its lines. */
export function readLists(sheets: Sheet[], workbook: WorkbookToRead): WorkbookList[] {
  const { savedOn = workbook.today } = workbook
  const tables = sheets.flatMap(({ name, lines }) => {
    // The file's name is that of its only sheet.
    const names = sheets.length > 1 ? [name] : [name, workbook.name]
    return tablesOf(lines).map((table) => ({ ...table, sheet: name, names, columns: columnsOf(table, savedOn) }))
  })
  // Who writes 01/08 in English may mean January.
  const usual = workbook.language === 'fr' ? 'day-first' : undefined
  const lists = tables.map((table) => readTable(table, workbook, usual))
  const allRows = lists.flatMap(({ rows }) => rows)
  return lists.flatMap((list, at) => {
    // A text is no list, unless its name says so.
    const isText = list.kind === 'other' && tables[at]!.headings.length === 1
    if (list.rows.length === 0 || isText) return []
    const [own, ofWorkbook] = [list.rows, allRows].map((rows) => readDateConvention(rows, usual))
    const dates = own!.kind !== 'resolved' && ofWorkbook!.kind === 'resolved' ? ofWorkbook! : own!
    if (dates.kind === 'undecidable') return { ...list, dates }
    const convention = dates.kind === 'resolved' ? dates.convention : usual
    return convention === usual ? list : readTable(tables[at]!, workbook, convention)
  })
}

function readTable(table: NamedTable, workbook: WorkbookToRead, convention?: DateConvention): WorkbookList {
  const { sheet, columns, written } = table
  const { language, today, savedOn = today } = workbook
  const reading = { language, today, savedOn, convention, sheet, isAboutDefects: isOfDefects(table) }
  // Each meeting may add a column with its day.
  const headings = table.headings.flatMap((heading) => heading.replace(/[\d/.\s-]+/g, ' ').trim() || []).join(' | ')
  return {
    sheet,
    headings,
    kind: kindOf(table),
    ...(written.length > 0 && { columns: readColumns(written, columns) }),
    ...(OUR_EXPORTS.some((ours) => headings.startsWith(ours)) && { isExport: true as const }),
    rows: rowsOf(table, columns, reading),
    cells: fingerprint(table.lines.map(({ cells }) => cells.join('\t')).join('\n')),
  }
}

function readColumns(written: string[], { what, who, deadline, state, end }: Columns): ReadColumns {
  const read = {
    what: what.slice(0, 1),
    who: who.slice(0, 1),
    deadline: deadline.slice(0, 1),
    state: [...state, ...end],
  }
  const named = Object.entries(read).flatMap(([question, columns]) => {
    const headings = columns.flatMap(({ at }) => written[at]?.trim().replace(/\s+/g, ' ') || [])
    return headings.length > 0 ? [[question, headings.join(', ')]] : []
  })
  return Object.fromEntries(named)
}

/** The columns of the register's own export, in both languages. People add theirs on the right. */
const OUR_EXPORTS = [
  'n° | action | lot | entreprise | echeance | statut | ouverte au cr | reports',
  'no | action | trade | contractor | deadline | status | opened in report | postponed',
]
