// Which state of its list is a table? Nothing is changed here.

import type { KnownList, ListFile } from '../../siteState.ts'
import { isOlderCopy } from './copies.ts'
import { isCopyOfSheet } from './copyNames.ts'
import { hasLeft, standsOn } from './listStates.ts'
import type { SavedTable } from './savedTables.ts'
import type { ArrivedWorkbook } from './whichList.ts'

type ListState =
  /** It says what the list said last, under its next name: "Suivi S52", before anybody has typed into it. */
  | 'renamed'
  /** It says what another sheet said before: "Actions 19-12", which somebody has put beside "Actions". */
  | 'put aside'
  /** The list has gone on elsewhere: "Suivi S51" is saved again, once there is "Suivi S52". */
  | 'older'
  /** It tells how things are by now: "Suivi", saved again. */
  | 'newest'

/** `lists` are the folder's. */
export function stateOf(
  list: KnownList,
  lists: readonly KnownList[],
  table: SavedTable,
  { before, tables, isOfFirstReading }: ArrivedWorkbook,
): ListState {
  const { path, sheet, said } = table.file
  const was = before.find(({ id }) => id === list.id)
  // What the user has told of its files was read by nobody yet.
  const read = was?.files.filter((file) => file.said) ?? []
  const ofSheet = read.filter((file) => file.sheet === sheet)
  const same = ofSheet.find((file) => file.path === path)
  if (!same && ofSheet.at(-1)?.said === said) return 'renamed'
  const saysSame = read.some((file) => file.path === path && file.said === said)
  if (ofSheet.length === 0 && saysSame && !hasLeft(list, tables)) return 'put aside'
  if (list.isExport) return 'newest'
  if (list.copyOf) return isOlderCopy(list, lists, table.file, isOfFirstReading) ? 'older' : 'newest'
  const newest = read.at(-1)
  if (!newest || ofSheet.length === 0) return 'newest'
  const isLeftBehind = same !== undefined && newest.path !== path
  return isLeftBehind || isOfOlderMeeting(list, table, same, newest, tables) ? 'older' : 'newest'
}

/** Whether a list has gone on from the sheet of a table to another one of the workbook, and still stands there. */
function isOfOlderMeeting(
  list: KnownList,
  table: SavedTable,
  same: ListFile | undefined,
  newest: ListFile,
  tables: readonly SavedTable[],
): boolean {
  if (newest.sheet === table.sheet || !standsOn(newest.sheet, list, tables)) return false
  const resting = tables.find(({ file }) => file.sheet === newest.sheet && file.said === newest.said)
  if (!resting) return true
  // It goes on in the copy, or in a sheet that comes after the one that rests. A slip in an old copy is none.
  const isLater = tables.indexOf(table) > tables.indexOf(resting) && !isCopyOfSheet(table.sheet, resting.sheet)
  return !isLater && same?.said !== newest.said
}
