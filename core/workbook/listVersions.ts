// One list is one set of actions, whatever its files are called. What a state of it brings that it has not held before.

import type { IndexedFile, WorkbookList } from '../intakeRecords.ts'
import type { KnownList, ListFile, ListLine } from '../siteState.ts'
import { wordedWithPlace } from './actionPlace.ts'
import { continuedLines } from './continuedLines.ts'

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
