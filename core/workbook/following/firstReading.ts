// A folder that has grown for a year holds last autumn's list beside today's, extracts that were sent to firms, and what came
// back of them. Where all of these come at once, they are read as they were saved, and one question decides which of them
// speaks: is a workbook the next state of what spoke before it?

import type { RegisterRow } from '../../intakeRecords.ts'
import { continuedLines } from '../../register/continuedLines.ts'
import { daysFromToday } from '../../dates.ts'
import { type KnownList, newIds } from '../../siteState.ts'
import { liesWithReports } from '../../siteFolderNames.ts'
import { originalOf, originalsOf, pathOf } from './copies.ts'
import { copyByName, isCalledAfterFirm, isMadeOf, isOtherNameOf, wasPutAside } from './copyNames.ts'
import { areStates, standingLines } from './listStates.ts'
import { rowsOf, type SavedTable } from './savedTables.ts'

interface Speaking {
  path: string
  savedAt: string
  rows: readonly RegisterRow[]
}

/** A firm that was sent a list doesn't return it after so many days. */
const OLD = 21

/** Whether a workbook is the next state of what was read before it. */
function isNextState({ path, savedAt, rows }: Speaking, before: readonly Speaking[]): boolean {
  const older = before.flatMap((one) => one.rows)
  const was = continuedLines(rows, older).map((at) => older[at ?? -1])
  const isFirms = isCalledAfterFirm(path, rows)
  const whole = before.filter((one) => one.rows.length * 2 > rows.length)

  // A firm changes its own lines alone.
  const changed = rows.filter(({ deadline }, at) => !was[at] || deadline > was[at].deadline)
  const isOld = (one: Speaking) => daysFromToday(savedAt.slice(0, 10), one.savedAt.slice(0, 10)) > OLD
  const isOver = (one: Speaking) => isOld(one) || wasPutAside(one.path, path)
  if (ownersOf(changed) > 1 && whole.every(isOver) && !isFirms) return true
  if (isFirms || whole.some((one) => isMadeOf(path, one.path))) return false

  const saysSame = rows.every(({ deadline, status }, at) => {
    return was[at]?.deadline === deadline && was[at].status === status
  })
  const copies = before.map((one) => copyByName(one, path))
  const wasCopy = copies.includes('made of it') || copies.includes('for a firm')
  const isCopy = rows.length < older.length || before.some((one) => isOtherNameOf(path, one.path))
  if (saysSame && !wasCopy && isCopy) return false

  // What is done may have been struck out.
  return rows.length * 2 >= older.length || (copies.includes('made of it') && ownersOf(rows) > 1)
}

function ownersOf(rows: readonly RegisterRow[]): number {
  return new Set(rows.map(({ owner }) => owner)).size
}

/**
 * The known lists, before any of them has entered the register, with those as copies for which a workbook speaks by now.
 * `own` are those of which it is a state.
 */
export function withNewest(
  known: readonly KnownList[],
  own: readonly KnownList[],
  { path, savedAt, tables }: Pick<Speaking, 'path' | 'savedAt'> & { tables: readonly SavedTable[] },
): readonly KnownList[] {
  if (!isOfActions(tables) || liesWithReports(path) || own.some(({ fresh, copyOf }) => !fresh || copyOf)) return known
  // The user has told an earlier version that it speaks.
  const isTold = own.some(({ answered, isIn }) => answered && isIn)
  const rows = rowsOf(tables)
  // An extract may lack the first sheet.
  const here = { path, sheets: tables.map(({ sheet }) => sheet) }
  const copyOf = own[0]?.id ?? newIds(known)[0]!
  const isOwn = ({ id }: KnownList) => own.some((list) => list.id === id)
  const before: Speaking[] = []
  let lists = known
  for (;;) {
    const original = originalOf(
      lists.filter((list) => !isOwn(list)),
      rows,
      here,
    )
    if (!original) break
    const older = originalsOf(lists, { copyOf: original.id })
    if (older.some(({ fresh, answered }) => !fresh || answered)) return known
    // An extract may have been made of several.
    before.push({ ...older[0]!.files.at(-1)!, rows: older.flatMap(standingLines) })
    const ids = new Set(older.map(({ id }) => id))
    lists = lists.map((list) => {
      if (ids.has(list.copyOf ?? '')) return { ...list, copyOf }
      if (!ids.has(list.id)) return list
      // What an older state of the list has besides is over, and what a firm was sent.
      const isOver = copyByName({ path: pathOf(list), rows: list.lines }, path) !== undefined
      return { ...list, copyOf, isIn: false, lines: isOver ? [] : list.lines }
    })
  }
  const now = { path, savedAt, rows: rowsOf(withoutOlderStates(tables)) }
  return isTold || (before.length > 0 && isNextState(now, before)) ? lists : known
}

/** Where the sheets of a workbook are states of each other, only the last one tells how things are. */
function withoutOlderStates(tables: readonly SavedTable[]): SavedTable[] {
  return tables.filter((table, at) => !tables.slice(at + 1).some((later) => areStates(table, later)))
}

function isOfActions(tables: readonly SavedTable[]): boolean {
  return tables.some(({ kind, isExport }) => kind === 'actions' && !isExport)
}
