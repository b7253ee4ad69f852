// How a list is by now: what stands in it, on which sheets, and what the user has still to say of it.

import type { WorkbookList } from '../../intakeRecords.ts'
import { continuedLines } from '../../register/continuedLines.ts'
import { liesWithMail, liesWithReports } from '../../siteFolderNames.ts'
import type { KnownList, ListLine } from '../../siteState.ts'
import { compareSheets, isOfDefects, type Likeness } from './comparedNames.ts'
import type { SavedTable } from './savedTables.ts'

/** Whether a list says something that it didn't say before. */
export function hasNews({ id, lines }: KnownList, known: readonly KnownList[]): boolean {
  return known.find((list) => list.id === id)?.lines !== lines
}

/** The lines that a list has by now. */
export function standingLines({ lines }: KnownList): ListLine[] {
  return lines.filter(isStanding)
}

export function isStanding({ isGone, isOver, isAside }: ListLine): boolean {
  return !isGone && !isOver && !isAside
}

/** The sheets of a list's newest file. */
export function sheetsOf({ files }: KnownList): string[] {
  return files.flatMap(({ path, sheet }) => (path === files.at(-1)!.path ? sheet : []))
}

/** Whether a list isn't on its sheets any more. */
export function hasLeft(list: KnownList, tables: readonly WorkbookList[]): boolean {
  return !sheetsOf(list).some((sheet) => standsOn(sheet, list, tables))
}

/** Whether a table on this sheet has the headings or the lines of a list. Another list may stand there by now. */
export function standsOn(sheet: string, list: KnownList, tables: readonly WorkbookList[]): boolean {
  const there = tables.filter((table) => table.sheet === sheet)
  return there.some((table) => table.headings === list.headings || sharesLines(list, table, 4, { reworded: false }))
}

/** Whether a table has more than half of the shorter one's lines, or another part of them. */
export function sharesLines(
  list: KnownList,
  { rows }: WorkbookList,
  part = 2,
  how?: Parameters<typeof continuedLines>[2],
): boolean {
  const lines = standingLines(list)
  const common = continuedLines(rows, lines, how).filter((at) => at !== undefined).length
  return common * part > Math.min(rows.length, lines.length)
}

/** What the names of a list's sheet and of another one tell. "V2" may be the next house, in which the same is wrong. */
export function likenessOf(list: KnownList, table: Pick<WorkbookList, 'sheet' | 'headings'>): Likeness {
  return compareTables(list.files.at(-1)!.path, sheetsOf(list).at(-1)!, table)
}

function compareTables(
  path: string,
  other: string,
  { sheet, headings }: Pick<WorkbookList, 'sheet' | 'headings'>,
): Likeness {
  const likeness = compareSheets(other, sheet)
  return likeness === 'perhaps' && isOfDefects({ path, sheet }, headings) ? 'apart' : likeness
}

/** Whether two sheets of a workbook are called like states of one list. */
export function areStates(one: SavedTable, other: SavedTable): boolean {
  return ['same', 'perhaps'].includes(compareTables(one.file.path, one.sheet, other))
}

/** Whether a list enters the register by itself. What came with a mail, or lies with the reports, is somebody's copy. */
export function mayComeIn({ kind, file: { path } }: SavedTable): boolean {
  return kind === 'actions' && !liesWithMail(path) && !liesWithReports(path)
}

/** Whether the user has still to say if a list is for the register. What came with a mail is, once they say so. */
export function isAsked({ isIn, isExport, copyOf, answered, kind, files }: KnownList): boolean {
  return !isIn && !isExport && !copyOf && !answered && kind !== 'other' && !liesWithMail(files.at(-1)?.path ?? '')
}

/** Whether nothing of a list is in the register before the user has said how it writes its dates. */
export function isHeld({ dates, isIn, files }: KnownList): boolean {
  return dates !== undefined && isIn && files.length > 0
}

/** The lists that wait for that word, those of one workbook together: whoever has written it writes all of its days alike. */
export function heldWorkbooks(lists: readonly KnownList[]): KnownList[][] {
  const held = lists.filter(isHeld)
  return [...Map.groupBy(held, ({ files, dates }) => `${files.at(-1)!.path}\n${dates!.reason}`).values()]
}
