// A folder that has grown for a year holds last autumn's list beside today's, extracts that were sent to firms, and what came
// back of them. Where all of these come at once, the newest whole list speaks: neither an extract nor what is called after
// another file, or after a firm in its lines, which was sent to it or has come back.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { continuedLines, isCopy } from '../../register/continuedLines.ts'
import { type KnownList, LIST_ID, type ListFile, type ListLine, newIds } from '../../siteState.ts'
import { goneOn, originalOf, originalsOf, pathOf } from './copies.ts'
import { isCalledAfterFirm, isMadeOf } from './listNames.ts'
import { likenessOf, standingLines } from './listStates.ts'
import { newestFirst } from './readingOrder.ts'

interface Speaking {
  path: string
  rows: readonly RegisterRow[]
}

/** Whether a workbook speaks in place of what was read before from some files. */
function speaksInstead(
  { path, rows }: Speaking,
  before: { files: readonly string[]; rows: Speaking['rows'] },
): boolean {
  const isShorter = rows.length < before.rows.length
  const saysMore =
    continuedLines(rows, before.rows).includes(undefined) ||
    before.files.some((file) => isCalledAfterFirm(file, before.rows))
  const isWhole = !isShorter || (saysMore && rows.length * 2 >= before.rows.length)
  return (
    (isWhole || before.files.some((file) => isMadeOf(file, path))) &&
    !before.files.some((file) => isMadeOf(path, file)) &&
    !isCalledAfterFirm(path, rows)
  )
}

/** Whether a workbook was an extract of another one, or made of it. */
function wasCopyOf({ path, rows }: Speaking, other: Speaking): boolean {
  return rows.length * 2 <= other.rows.length || isMadeOf(path, other.path) || isCalledAfterFirm(path, rows)
}

/**
 * The known lists, before any of them has entered the register, with those as copies for which a workbook speaks by now.
 * `own` are those of which it is a state.
 */
export function withNewest(
  known: readonly KnownList[],
  own: readonly KnownList[],
  { path, tables }: { path: string; tables: readonly WorkbookList[] },
): readonly KnownList[] {
  // The user has told an earlier version that it speaks.
  const told = own.find(({ answered, isIn, fresh }) => answered && isIn && fresh)
  if (!isOfActions(tables) || (own.length > 0 && !told)) return known
  const rows = rowsOf(tables)
  const copyOf = told?.id ?? newIds(known)[0]!
  const before = { files: [] as string[], rows: [] as ListLine[] }
  let lists = known
  for (;;) {
    const original = originalOf(lists, rows, { path, sheet: tables[0]!.sheet })
    if (!original) break
    const older = originalsOf(lists, { copyOf: original.id })
    if (older.some(({ fresh, answered }) => !fresh || answered)) return known
    before.files.push(...older.flatMap(({ files }) => files.map((file) => file.path)))
    // An extract may have been made of several.
    before.rows.push(...older.flatMap(standingLines))
    const ids = new Set(older.map(({ id }) => id))
    lists = lists.map((list) => {
      if (ids.has(list.copyOf ?? '')) return { ...list, copyOf }
      // What an older state of the list has besides is over, and what a firm was sent.
      const isOver = isMadeOf(pathOf(list), path) || isCalledAfterFirm(pathOf(list), list.lines)
      const lines = isOver ? [] : list.lines
      return ids.has(list.id) ? { ...list, copyOf, isIn: false, lines } : list
    })
  }
  return told || (before.files.length > 0 && speaksInstead({ path, rows }, before)) ? lists : known
}

/** Whether the last version has put a list together. */
export function isOfLastVersion({ id }: Pick<KnownList, 'id'>): boolean {
  return !id.startsWith(LIST_ID)
}

/**
 * The last version let the shortest name speak at a folder's first reading. Where that was an extract or a firm's answer, the
 * list goes on in the newest whole copy. `files` are all workbooks of the folder; what can't be read now waits.
 */
export function withOwnFiles(known: readonly KnownList[], files: readonly IndexedFile[]): KnownList[] {
  const unread = new Set(files.flatMap(({ path, error }) => (error ? path : [])))
  const waiting = new Set(known.flatMap((list) => (unread.has(pathOf(list)) ? [list.id, list.copyOf ?? list.id] : [])))
  const isWaiting = ({ id, copyOf = '' }: KnownList) => waiting.has(id) || waiting.has(copyOf)
  const workbooks = newestFirst(files).flatMap(({ path, lists = [] }) =>
    isOfActions(lists) ? { path, rows: rowsOf(lists) } : [],
  )
  const speaking = Map.groupBy(known.filter(isSpeaking), pathOf)
  /** The sheets of what spoke wrongly, by the workbook that should. */
  const wrong = new Map<string, KnownList[]>()
  for (const [path, sheets] of speaking) {
    // The user has said something of it.
    if (sheets.some((list) => !isOfLastVersion(list) || isWaiting(list) || list.answered || list.former)) continue
    const files = sheets.flatMap((list) => list.files.map((file) => file.path))
    const before = { path, files, rows: sheets.flatMap(standingLines) }
    const isNext = (now: Speaking) => isCopy(now.rows, before.rows) && speaksInstead(now, before)
    const next = workbooks.find((now) => now.path !== path && (speaking.has(now.path) || isNext(now)))
    // What another list has gone on in since is over.
    if (!next || speaking.has(next.path) || !wasCopyOf(before, next)) continue
    wrong.set(next.path, [...(wrong.get(next.path) ?? []), ...sheets])
  }
  let lists = known.map(ofOnePlace)
  for (const [path, sheets] of wrong) {
    const copy = lists.find((list) => list.copyOf && pathOf(list) === path)
    if (copy) lists = goneOn(...asOne(lists, sheets, copy))
  }
  const ids = newIds(lists, lists.length)
  const named = new Map(lists.map((list, at) => [list.id, isWaiting(list) ? list.id : ids[at]!]))
  return lists.map(({ id, copyOf, ...list }) => ({
    ...list,
    id: named.get(id)!,
    ...(copyOf && { copyOf: named.get(copyOf) ?? copyOf }),
  }))
}

/** That version took the sheets of several places for states of one list. All but the last one are lists of their own. */
function ofOnePlace(list: KnownList): KnownList {
  const last = list.files.at(-1)
  const isOfPlace = ({ path, sheet }: ListFile) =>
    path !== last!.path || likenessOf(list, { sheet, headings: list.headings }) !== 'apart'
  const files = list.files.filter(isOfPlace)
  if (files.length === list.files.length || !isSpeaking(list)) return list
  return { ...list, files: files.with(-1, { ...last!, said: '' }) }
}

function isSpeaking({ isIn, copyOf, isExport }: KnownList): boolean {
  return isIn && !copyOf && !isExport
}

/** Some lists as the first of them, of which the others are copies, and so is `copy`. */
function asOne(
  lists: readonly KnownList[],
  [first, ...others]: KnownList[],
  copy: KnownList,
): [KnownList[], KnownList] {
  const copyOf = first!.id
  const theirs = new Set([...others.map(({ id }) => id), copy.copyOf])
  const whole = { ...first!, lines: [first!, ...others].flatMap(({ lines }) => lines) }
  const now = lists.map((list) => {
    if (list === first) return whole
    if (others.includes(list)) return { ...list, copyOf, isIn: false, lines: [] }
    return theirs.has(list.copyOf) ? { ...list, copyOf } : list
  })
  return [now, { ...copy, copyOf }]
}

function isOfActions(tables: readonly WorkbookList[]): boolean {
  return tables.some(({ kind, isExport }) => kind === 'actions' && !isExport)
}

function rowsOf(tables: readonly WorkbookList[]): RegisterRow[] {
  return tables.flatMap(({ kind, rows }) => (kind === 'other' ? [] : rows))
}
