// One list is one set of actions, whatever its files are called. Which list a table of a workbook is a state of, and what it
// brings that the list has not held before.

import type { IndexedFile, WorkbookList } from '../intakeRecords.ts'
import type { KnownList, ListFile, ListLine } from '../siteState.ts'
import { areApart, isSameName, ownNameOf } from './listNames.ts'
import { wordedWithPlace } from './actionPlace.ts'
import { continuedLines, isCopy } from './continuedLines.ts'

/** The list of which a table is a state; or another one that is so like it that the user has to say. */
export function listOf(
  lists: readonly KnownList[],
  found: WorkbookList,
  here: ListFile,
): { list?: KnownList; like?: KnownList['like'] } {
  // Earlier versions noted no sheet.
  const isHere = ({ path, sheet }: ListFile) => path === here.path && (sheet === here.sheet || sheet === '')
  const saved = lists.filter(({ files }) => files.some(isHere))
  const own =
    saved.find(({ headings }) => headings === found.headings) ??
    saved.find(({ lines }) => lines.length === 0 || isCopy(found.rows, lines))
  if (own) return { list: own }
  if (found.isExport) {
    // Several of them may lie in a folder that a colleague or an earlier machine has kept.
    const isSame = ({ fresh, headings, lines }: KnownList) =>
      fresh && headings === found.headings && isCopy(found.rows, lines)
    const list = lists.find(({ isExport }) => isExport) ?? lists.find(isSame)
    return list ? { list } : {}
  }

  const others = lists.flatMap((list) => {
    if (list.isExport || list.files.some((file) => areApart(here, file))) return []
    const isCalledSo = list.files.some((file) => isSameName(here, file))
    return isCopy(found.rows, list.lines) ? [{ list, isCalledSo }] : []
  })
  const namesake = others.find(({ isCalledSo }) => isCalledSo)
  if (namesake) return { list: namesake.list }
  const [other] = others
  if (!other) return {}
  // Another name alone says little: "relu MOA", "Rubis". A line that is still to be done stays in its list.
  const { list } = other
  const continued = continuedLines(found.rows, list.lines).flatMap((at) => (at === undefined ? [] : list.lines[at]!))
  const isMissing = (line: ListLine) => line.status === 'open' && !continued.includes(line)
  return standingLines(list).some(isMissing) ? { like: { list: list.id, lines: continued.length } } : { list }
}

const NO_LINE = { ref: '', description: '\n', owner: '\n' }

/** What the states of a list are ordered by. */
export function orderOf({ name, date, savedAt = date }: IndexedFile): string {
  const numbered = name.replace(/\.\w+$/, '').replace(/\d+/g, (number) => number.padStart(9, '0'))
  return [savedAt.slice(0, 16), numbered, savedAt.slice(16)].join(' ')
}

export function bySaved(one: ListFile, other: ListFile): number {
  return one.savedAt < other.savedAt ? -1 : Number(one.savedAt > other.savedAt)
}

/** The lines of its newest state, wherever that file is by now. */
export function standingLines({ lines }: KnownList): ListLine[] {
  const newest = lines.reduce((last, { savedAt }) => (savedAt > last ? savedAt : last), '')
  return lines.filter(({ savedAt }) => savedAt === newest)
}

/** Whether nothing of a list is in the register before the user has said how it writes its dates. */
export function isHeld({ dates, isIn, files }: KnownList): boolean {
  return dates !== undefined && isIn && files.length > 0
}

/** The list after some of its files have gone. What is in the register keeps the name of its last one. */
export function withoutFiles(list: KnownList, isGone: (file: ListFile) => boolean): KnownList {
  const files = list.files.filter((file) => !isGone(file))
  if (files.length === list.files.length) return list
  return { ...list, files: files.length === 0 && list.isIn && !list.dates ? list.files.slice(-1) : files }
}

/** The list with another of its states, and which of its lines that one has closed, or opened again. */
export function withState(
  list: KnownList,
  { rows, dates }: Pick<WorkbookList, 'rows' | 'dates'>,
  file: ListFile,
): { list: KnownList; closed: ListLine[]; reopened: ListLine[] } {
  const { savedAt } = file
  const continued = continuedLines(rows, list.lines)
  // An older copy may have a line as it first was.
  const first = list.lines.map((line, at) =>
    continued.includes(at) || !line.taken ? NO_LINE : { ...line, ...line.taken },
  )
  const before = continuedLines(
    rows.map((row) => ({ ...row, description: wordedWithPlace(row) })),
    first,
    { reworded: false },
  )
  for (const [row, at] of before.entries()) continued[row] ??= at
  const newer = new Map(continued.flatMap((at, row) => (at === undefined ? [] : [[at, rows[row]!]])))
  const closed: ListLine[] = []
  const reopened: ListLine[] = []
  const lines = list.lines.map((line, at): ListLine => {
    const row = newer.get(at)
    if (!row || savedAt < line.savedAt) return line
    const { action, taken, deadline } = line
    const isAsDated = dates && row.deadlineCell === line.deadlineCell && { deadline }
    const now = { ...row, ...isAsDated, savedAt, ...(action && { action }), ...(taken && { taken }) }
    if (line.status !== row.status) (row.status === 'closed' ? closed : reopened).push(now)
    return now
  })
  const added = rows.filter((_, at) => continued[at] === undefined).map((row) => ({ ...row, savedAt }))
  // What the user has said of a date holds for its cell.
  const isDated = ({ deadlineCell }: ListLine) => list.lines.some((line) => line.deadlineCell === deadlineCell)
  const { dates: _, ...settled } = list
  const isOpen = list.dates ?? lines.concat(added).some((line) => line.savedAt === savedAt && !isDated(line))
  const open = dates && isOpen && { dates }
  const files = [...list.files.filter(({ path, sheet }) => path !== file.path || (sheet && sheet !== file.sheet)), file]
  return {
    list: {
      ...settled,
      ...open,
      lines: [...lines, ...added],
      files: files.toSorted(bySaved),
    },
    closed,
    reopened,
  }
}

/** The tables of a workbook, the states of one list from the oldest on: some people put the last meeting's sheet first. */
export function inOrder({ path, lists = [] }: IndexedFile): WorkbookList[] {
  const ranks = lists.map((list, at) => {
    const states = lists.flatMap((other, rank) => (isSameName({ path, ...list }, { path, ...other }) ? rank : []))
    const [first, last] = [lists[states[0]!]!, lists[states.at(-1)!]!]
    const isTurned = first.sheet.localeCompare(last.sheet, 'en', { numeric: true }) > 0
    return isTurned ? states.toReversed()[states.indexOf(at)]! : at
  })
  return lists.toSorted((a, b) => ranks[lists.indexOf(a)]! - ranks[lists.indexOf(b)]!)
}

/** What a list is about by its name alone, where one with the same headings is about something else. */
export function placeByName(list: KnownList, lists: readonly KnownList[]): string {
  const here = list.files.at(-1)
  const other = lists.find(({ id, files, headings, like, isIn }) => {
    const there = files.at(-1)
    if (!here || !there || id === list.id || headings !== list.headings) return false
    // The user has said that they are two.
    const isLike = (list.like?.list === id || like?.list === list.id) && isIn && list.isIn
    return isLike || areApart(here, there)
  })
  return here && other ? ownNameOf(here, other.files.at(-1)!) : ''
}
