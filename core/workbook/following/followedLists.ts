// Which file speaks for a list. People save their list each week, send it round, and get copies back. The register follows
// the coordinator's own file; what anybody else has touched says nothing before the user agrees. `withWorkbook` is the road
// that each workbook takes. Its tables are read one after the other, and two questions are asked of each: which list is it
// (whichList.ts), and which state of that (whichState.ts)? The rules, and where they stand:
//
// - The same file, saved again, is the list's next state. Where the names of its files bear moments (momentsInNames.ts), so
//   is the next one: "Suivi S52" after "Suivi S51". "Suivi" goes on in "Suivi" alone: "Suivi (1)" and "Archives/Suivi" are
//   made of it (whichList.ts, comparedNames.ts). Into a file that was left behind somebody may still type new lines, but no
//   days (whichState.ts, nextLines.ts).
// - Another workbook with more than half of the shorter one's lines is a copy. It stays outside the register. What it calls
//   done is proposed. The user is asked about what is new in it, and may say that the list goes on there (copies.ts; what
//   its name tells: copyNames.ts).
// - Of workbooks that come together, as at the folder's first reading, the newest whole list speaks (firstReading.ts). They are
//   read as they were saved (readingOrder.ts).
// - What came with a mail goes on with nothing, and comes in by the user's word alone (whichList.ts). So does a list that
//   begins among the reports of the meetings, but not the own one that is saved from it elsewhere (copies.ts).
// - Two lists on one sheet stay two (whichList.ts). What was never open below an open list is its done part (savedTables.ts).
// - Two names that each have a number or a letter of their own tell of two places: "Palier 4", "Palier 5" (comparedNames.ts).
// - The sheets of a workbook are lists of their own, but for those of meetings: "CR 32" is the next state of "CR 31", if
//   its lines go on (whichList.ts). Their order is told by their names, from one to the next. "Actions 19-12" was put aside
//   beside "Actions", unless more is done there (sheetOrder.ts). So was what is called "Ancien" or "Feuil2", until somebody
//   types into it: the next building's list may begin so (whichList.ts). A line that has left one sheet and stands on
//   another has moved there, with its action (movedLines.ts).
// - Everything else is a new list, and comes in if it holds actions (whichList.ts).

import type { IndexedFile } from '../../intakeRecords.ts'
import type { KnownList } from '../../siteState.ts'
import { mergedInto, withCopiedLines, withSettledCopies } from './copies.ts'
import { newToRegister } from './exportedLines.ts'
import { withNewest } from './firstReading.ts'
import { withJoinedSheets } from './joinedSheets.ts'
import { withMovedLines } from './movedLines.ts'
import { withFile, withNewestLines, withTypedLines } from './nextLines.ts'
import { hasSaid, type SavedTable } from './savedTables.ts'
import { oldestFirst } from './sheetOrder.ts'
import {
  type Arrival,
  type ArrivedWorkbook,
  isTypedInto,
  listsOfWorkbook,
  listsOfTable,
  newList,
  type Workbook,
} from './whichList.ts'
import { stateOf } from './whichState.ts'

/** The folder's lists once a workbook has been read. Those that say something new have other lines than before. */
export function withWorkbook(
  all: readonly KnownList[],
  file: IndexedFile,
  { register = [], isOfFirstReading = false, isAmongOthers = isOfFirstReading }: Partial<Arrival> = {},
): KnownList[] {
  const { path, date, savedAt = date } = file
  const tables = oldestFirst(file, all)
  const saved: Workbook = { path, savedAt, tables, sheets: new Set(tables.map(({ sheet }) => sheet)) }
  const known = withJoinedSheets(all, saved)
  const before = listsOfWorkbook(known, saved)
  const workbook = { ...saved, before, register, isOfFirstReading, isAmongOthers }
  const speaking = withNewest(known, before, workbook)
  const read = tables.reduce((lists, table) => withTable(lists, table, workbook), speaking)
  return withSettledCopies(withMovedLines(read, known, workbook), known)
}

/** The folder's lists once one table of a workbook has been read: "CR 32" goes on with what "CR 31" has just made. */
function withTable(known: readonly KnownList[], table: SavedTable, workbook: ArrivedWorkbook): readonly KnownList[] {
  const { path, before } = workbook
  // Whoever types into a copy that was put aside begins another list.
  const lists = known.filter((list) => !isTypedInto(list, known, table))
  const own = lists
    .filter(({ id, files }) => files.some((file) => file.path === path) || before.some((list) => list.id === id))
    // An earlier version may have begun a list each week, of which the newest goes on.
    .toSorted((one, other) => savedLast(other).localeCompare(savedLast(one)))
  // Each start reads all files again, and their lists may look otherwise by now.
  if (own.some((list) => hasSaid(list, table))) return lists
  const [list, newer] = listsOfTable(table, own, workbook)
  if (!list) return [...lists, withState(newList(lists, table, workbook), lists, table, workbook)]
  const now = newer ? withBothAsOne(lists, list, newer) : lists
  return now.map((one) => (one.id === list.id ? withState(one, now, table, workbook) : one))
}

function savedLast({ files }: KnownList): string {
  return files.at(-1)?.savedAt ?? ''
}

/** The folder's lists, of which two are one: the second began apart, and has taken up the lines of the first. */
function withBothAsOne(lists: readonly KnownList[], list: KnownList, newer: KnownList): KnownList[] {
  const both = { files: [...list.files, ...newer.files], lines: [...list.lines, ...newer.lines] }
  return mergedInto(lists, newer, { ...list, ...both })
}

/** A list with what a table says, as far as its state counts. `lists` are the folder's. */
function withState(
  list: KnownList,
  lists: readonly KnownList[],
  table: SavedTable,
  workbook: ArrivedWorkbook,
): KnownList {
  const { file, headings, columns } = table
  const now = { ...list, headings, ...(columns && { columns }) }
  switch (stateOf(list, lists, table, workbook)) {
    case 'renamed':
      return withFile(list, file)
    case 'put aside':
      return { ...list, files: [file, ...list.files] }
    case 'older':
      return list.copyOf ? withFile(now, file) : withTypedLines(list, table)
    case 'newest':
      if (list.isExport) return { ...withFile(now, file), lines: newToRegister(table, workbook.register) }
      return list.copyOf ? withCopiedLines(now, lists, table) : withNewestLines(now, table)
  }
}
