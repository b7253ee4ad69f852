// The lists of the workbooks that lie in a site's folder, as people keep them: in French or in English, with titles above
// the headings and notes below the lines. Which of them are actions is a guess. The user sees it and takes it back with one
// click, so that few rules do:
//
// - A list begins under its headings, wherever these stand. Where the same headings stand again, it goes on. What stands
//   again below is no heading: such a list has none. Ditto marks say what stands above them.
//   "Dates" may be split into "Demandé" and "Pour le" in the line below.
// - A heading names what its first known word says (columnHeadings.ts). Where none tells who, the column behind the action
//   that holds nothing but names does. The user sees which headings were read, and may change them.
// - What is to be done stands in the column that is named after defects, else tasks, subjects, remarks. Where its cell is
//   empty, the next one speaks. So does a firm before its man, and the latest deadline before an earlier one, but before
//   both the day that was asked for before the one that somebody means to keep.
// - Defects are actions. So is what says what is to be done, and two of these: by whom, until when, whether it is done; or
//   one of them, if the list is called after defects or tasks. Money, goods, presence and plans of works are no actions,
//   nor is a grid that tells of each firm what it has handed in.
// - Of everything between the user is asked: what says until when, who is in charge, or how far its lines are, whatever its
//   headings say; and notes that fill one column of a workbook (recognizeActionLists.ts).
// - A line with a firm, a day or a state is an action. Without any, a trade's name, a number over its own sub-numbers, and
//   a note without a number are titles.
// - A title gives the lines below it their place, their firm, and whether they are done. A room by itself is a title, and
//   so is a trade, with its firm or without. What the titles above the headings say holds for all lines (partTitles.ts).
// - Where no firm is named, its trade is who does it. A sheet called like a firm that another sheet names is that firm's.
// - An action is where its columns of places say, a room in the flat that the title above names. Of several, one that says
//   the same everywhere is left out. Where each place is written once, it holds for the lines below, and so does a firm on
//   the left. Lines that say the same are told apart by what stands in front.
// - It is done if it is struck through. Else the designer's word decides, then whatever says beside it that it isn't, then the
//   state that somebody wrote (all of them, where each place has its own), then a day or a tick under its end, then a remark
//   that says nothing else: the first of them that there is (lineState.ts). Under "Fait" or the title of what is done it is
//   done, unless its state denies that.
// - A day without a year is the one nearest to the day on which the workbook was saved (workbookDates.ts).

import type { DateConvention, ReadColumns, WorkbookList } from '../../intakeRecords.ts'
import { isAboutDefects } from './columnHeadings.ts'
import { type Columns, columnsOf } from './chooseColumns.ts'
import { rowsOf } from './readListLines.ts'
import { type SheetLine, tablesOf } from './workbookTables.ts'
import { readDateConvention } from './workbookDates.ts'
import { type WorkbookToRead, type NamedTable, kindOf } from './recognizeActionLists.ts'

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
  const lists = tables.map((table) => listOf(table, workbook, usual))
  const ofWorkbook = readDateConvention(
    lists.flatMap(({ rows }) => rows),
    usual,
  )
  return lists.flatMap((list, at) => {
    // A text is no list, unless its name says so.
    const isText = list.kind === 'other' && tables[at]!.headings.length === 1
    if (list.rows.length === 0 || isText) return []
    const own = readDateConvention(list.rows, usual)
    const isSettled = own.kind === 'resolved' || (own.kind === 'undecidable' && own.reason === 'conflicting')
    const dates = !isSettled && ofWorkbook.kind === 'resolved' ? ofWorkbook : own
    if (dates.kind === 'undecidable') return { ...list, dates }
    const convention = dates.kind === 'resolved' ? dates.convention : usual
    return convention === usual ? list : listOf(tables[at]!, workbook, convention)
  })
}

function listOf(table: NamedTable, workbook: WorkbookToRead, convention?: DateConvention): WorkbookList {
  const { sheet, names, titles, headings: plain, columns } = table
  const { language, today, savedOn = today } = workbook
  const rows = rowsOf(table, columns, {
    language,
    today,
    savedOn,
    convention,
    sheet,
    isAboutDefects: [...names, ...titles.flatMap(({ cells }) => cells), ...plain].some(isAboutDefects),
  })
  // Each meeting may add a column with its day.
  const headings = table.headings.flatMap((heading) => heading.replace(/[\d/.\s-]+/g, ' ').trim() || []).join(' | ')
  return {
    sheet,
    headings,
    kind: kindOf(table, rows, workbook),
    ...(table.written.length > 0 && { columns: readColumns(table.written, columns) }),
    ...(OUR_EXPORTS.some((columns) => headings.startsWith(columns)) && { isExport: true as const }),
    rows,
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
