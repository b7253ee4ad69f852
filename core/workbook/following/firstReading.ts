// A folder that has grown for a year holds last autumn's list beside today's, extracts that were sent to firms, and what came
// back of them. At its first reading all of these are there at once, and the newest whole list speaks: neither an extract nor
// what is called after another file, or after a firm in its lines, which was sent to it or has come back.

import type { WorkbookList } from '../../intakeRecords.ts'
import { type KnownList, type ListFile, type ListLine, newIds } from '../../siteState.ts'
import { continuedLines } from '../../register/continuedLines.ts'
import { originalOf, originalsOf } from './copies.ts'
import { isCalledAfterFirm, isMadeOf } from './listNames.ts'
import { standingLines } from './listStates.ts'

export interface SavedWorkbook {
  path: string
  /** The oldest state of a list first. */
  tables: readonly WorkbookList[]
  /** The files that spoke in an earlier version. */
  spoke: ReadonlySet<string>
}

/**
 * The known lists, before any of them has entered the register, with those as copies for which a workbook speaks by now.
 * `own` are those of which it is a state.
 */
export function withNewest(
  known: readonly KnownList[],
  own: readonly KnownList[],
  { path, tables, spoke }: SavedWorkbook,
): readonly KnownList[] {
  // The user has told an earlier version that it speaks.
  const told = own.find(({ answered, isIn, fresh }) => answered && isIn && fresh)
  const isList = tables.some(({ kind, isExport }) => kind === 'actions' && !isExport)
  if (!isList || (own.length > 0 && !told)) return known
  const rows = tables.flatMap((table) => (table.kind === 'other' ? [] : table.rows))
  const copyOf = told?.id ?? newIds(known)[0]!

  /** Whether this workbook speaks, and not one that was read before. What has spoken once goes on, but for extracts and answers. */
  function isNewer(file: ListFile, lines: readonly ListLine[]): boolean {
    const wasMadeOfIt = isMadeOf(file.path, path)
    const hasNews = spoke.has(path) || continuedLines(rows, lines).includes(undefined)
    const isWhole = rows.length >= lines.length || (rows.length * 2 >= lines.length && hasNews) || wasMadeOfIt
    const isCopy = isMadeOf(path, file.path) || isCalledAfterFirm(path, rows)
    if (!isWhole || isCopy) return false
    const wasCopy = lines.length * 2 <= rows.length || wasMadeOfIt || isCalledAfterFirm(file.path, lines)
    return wasCopy || !spoke.has(file.path) || spoke.has(path)
  }

  let speaks = told !== undefined
  let lists = known
  for (;;) {
    const original = originalOf(lists, rows, { path, sheet: tables[0]!.sheet })
    if (!original) return speaks ? lists : known
    const older = originalsOf(lists, { copyOf: original.id })
    if (older.some(({ fresh, answered }) => !fresh || answered)) return known
    const file = original.files.at(-1)!
    speaks ||= isNewer(file, older.flatMap(standingLines))
    const ids = new Set(older.map(({ id }) => id))
    lists = lists.map((list) => {
      if (ids.has(list.copyOf ?? '')) return { ...list, copyOf }
      // What an older state of the list has besides is over.
      const lines = isMadeOf(file.path, path) ? [] : list.lines
      return ids.has(list.id) ? { ...list, copyOf, isIn: false, lines } : list
    })
  }
}
