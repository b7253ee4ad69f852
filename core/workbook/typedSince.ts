// What a person has changed in a workbook since they last saved it. An old copy that is opened by mistake, or that another
// program has touched, bears a new date: its days are not the newest ones for that.

import { fingerprint } from '../fingerprint.ts'
import type { RegisterRow, WorkbookList } from '../intakeRecords.ts'
import type { KnownList, ListLine } from '../siteState.ts'
import { continuedLines } from './continuedLines.ts'

/** What a table says, line by line, to be compared with what its file says later. */
export function signsOf(rows: readonly RegisterRow[]): string {
  return rows.map(signOf).join(' ')
}

/** A line has the same sign as long as nobody has changed it. */
function signOf(row: RegisterRow): string {
  const { description, owner, place, deadline, deadlineCell = deadline, status, statusCell = '' } = row
  return fingerprint([description, owner, place, deadlineCell, status, statusCell].join('\n'))
}

/**
 * The lines of a list as a file leaves them that is saved again. Where other files have gone on with the list meanwhile, that
 * is their state with what was typed in this one; nothing if nobody has typed anything. `tables` are all those of the file, of
 * which another one may have told the list's other lines.
 */
export function stateSavedAgain(
  list: KnownList,
  table: WorkbookList,
  path: string,
  tables: readonly WorkbookList[],
  isBeside: boolean,
): RegisterRow[] | undefined {
  const files = list.files.filter((file) => file.path === path && file.said !== undefined)
  const savedAt = files.reduce((last, file) => (file.savedAt > last ? file.savedAt : last), '')
  if (!savedAt) return table.rows
  const said = new Set(files.flatMap((file) => file.said!.split(' ')))
  const last = new Set(files.flatMap((file) => (file.savedAt === savedAt ? file.said!.split(' ') : [])))
  const current = list.lines.filter((line) => line.savedAt >= savedAt && !line.isGone)
  const signs = new Set(current.map(signOf))
  if (signs.size === last.size && [...signs].every((sign) => last.has(sign))) return table.rows

  const sheets = new Set(files.map(({ sheet }) => sheet))
  const now = new Set(
    tables.flatMap(({ sheet, rows }) => (sheets.has(sheet) || sheet === table.sheet ? rows.map(signOf) : [])),
  )
  const typed = table.rows.filter((row) => !said.has(signOf(row)))
  const isTakenOut = (line: ListLine) => last.has(signOf(line)) && !now.has(signOf(line))
  const kept = current.filter((line) => !isTakenOut(line))
  if (typed.length === 0 && kept.length === current.length) return undefined
  if (isBeside) return typed
  const replaced = new Set(continuedLines(typed, kept))
  const others = kept.flatMap(({ savedAt: _, action: __, taken: ___, said: ____, isOver: _____, ...row }, at) =>
    replaced.has(at) ? [] : row,
  )
  return [...others, ...typed]
}
