// One list is one set of actions, whatever its files are called. What a state of it brings that it has not held before.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import type { KnownList, ListFile, ListLine } from '../../siteState.ts'
import { wordedWithPlace } from '../../register/actionPlace.ts'
import { beside, type FileRole, isAnswerTo, isBeside, isSignedAnswerTo } from './answeredCopies.ts'
import { continuedLines, type Line } from '../../register/continuedLines.ts'
import { signsOf } from './lineSigns.ts'
import { applyDateConvention } from '../reading/workbookDates.ts'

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

/** The lists that wait for that word, those of one workbook together: whoever has written it writes all of its days alike. */
export function heldWorkbooks(lists: readonly KnownList[]): KnownList[][] {
  const held = lists.filter(isHeld)
  return [...Map.groupBy(held, ({ files, dates }) => `${files.at(-1)!.path}\n${dates!.reason}`).values()]
}

/** The list after some of its files have gone. What is in the register keeps the name of its last one. */
export function withoutFiles(list: KnownList, isGone: (file: ListFile) => boolean): KnownList {
  const files = list.files.filter((file) => !isGone(file))
  if (files.length === list.files.length) return list
  return { ...list, files: files.length === 0 && list.isIn && !list.dates ? list.files.slice(-1) : files }
}

/**
 * The list with another of its states. `isTaken` tells which of its lines another sheet of the same workbook has given
 * already: where two sheets divide a list among them, each has lines of its own.
 */
export function withState(
  list: KnownList,
  { rows: read, dates }: Pick<WorkbookList, 'rows' | 'dates'>,
  file: ListFile,
  isTaken: (line: ListLine) => boolean = () => false,
): KnownList {
  const { savedAt } = file
  const rows = dates && list.convention ? applyDateConvention(read, list.convention, savedAt.slice(0, 10)) : read
  const continued = linesBehind(list, rows, savedAt, isTaken)
  const newer = new Map(Array.from(continued, ([row, at]) => [at, rows[row]!]))
  const newest = list.files.at(-1)?.savedAt ?? ''
  // Read again, a state has nothing new, though its lines have got other words since, or somebody has answered that they are
  // done. Of a long list only the first were kept.
  const last = list.files.find(({ path, sheet, savedAt: at }) => {
    return path === file.path && sheet === file.sheet && at === savedAt
  })
  const isSame = last?.said !== undefined && last.said === file.said
  const lines = list.lines.map((line, at): ListLine => {
    const row = newer.get(at)
    if (!row || savedAt < line.savedAt || isSame) return line
    const { action, taken, said, isOver } = line
    return {
      ...{ ...row, deadline: dayOf(row, line), savedAt },
      ...(action && { action }),
      ...(taken && { taken }),
      ...(said && { said }),
      ...(isOver && savedAt <= newest && { isOver }),
    }
  })
  const isWhole = last && rows.length <= list.lines.length
  const added = isWhole ? [] : rows.flatMap((row, at) => (continued.has(at) ? [] : { ...row, savedAt }))
  const { dates: _, ...settled } = list
  const files = [...list.files.filter(({ path, sheet }) => path !== file.path || (sheet && sheet !== file.sheet)), file]
  return {
    ...settled,
    ...(dates && !list.convention && { dates }),
    lines: [...lines, ...added],
    files: files.toSorted(bySaved),
  }
}

/** A list whose own file comes after the answers to it: what they say is older, whenever they were written. */
export function withAnswersAside(list: KnownList, { path, lists = [] }: IndexedFile): KnownList {
  // Most lists are called otherwise, and aren't looked into.
  const own = {
    path,
    get said() {
      return signsOf(lists.flatMap(({ rows }) => rows))
    },
  }
  const rowsOf = ({ savedAt }: ListFile) => list.lines.filter((line) => line.savedAt === savedAt)
  const isAnswer = (file: ListFile) =>
    isAnswerTo(path, file.path) || (!isBeside(file) && isSignedAnswerTo(own, { path: file.path, rows: rowsOf(file) }))
  // Once it has a file of its own, one that a colleague has gone on with is the list by now.
  if (list.files.length === 0 || !list.files.every((file) => isBeside(file) || isAnswer(file))) return list
  const dates = new Set(list.files.filter(isAnswer).map(({ savedAt }) => savedAt))
  const aside = <T extends { savedAt: string }>(one: T) =>
    dates.has(one.savedAt) ? { ...one, savedAt: beside(one.savedAt) } : one
  return { ...list, lines: list.lines.map(aside), files: list.files.map(aside).toSorted(bySaved) }
}

/**
 * The list with the lines that somebody has typed in a file that doesn't go on with it: its newest state stays the newest.
 * Who answers in a copy says what is done, and what else there is; the day is the coordinator's.
 */
export function withTyped(
  list: KnownList,
  rows: readonly RegisterRow[],
  typed: readonly RegisterRow[],
  file: ListFile,
  role: FileRole,
): KnownList {
  const before = list.files.find(({ path, sheet }) => path === file.path && sheet === file.sheet)
  const savedAt = before && !isBeside(before) ? before.savedAt : beside(file.savedAt)
  const continued = linesBehind(list, rows, list.files.at(-1)!.savedAt, () => false)
  const news = new Map(
    Array.from(continued, ([row, at]) => [at, rows[row]!] as const).filter(([, row]) => typed.includes(row)),
  )
  const lines = list.lines.map((line, at): ListLine => {
    const row = news.get(at)
    if (!row || file.savedAt < line.savedAt) return line
    if (role !== 'answer') return { ...line, ...row, deadline: dayOf(row, line), savedAt: line.savedAt }
    const { status, statusCell = '' } = row
    return status === 'closed' && !list.fresh ? { ...line, status, statusCell } : line
  })
  const added = rows.flatMap((row, at) => (typed.includes(row) && !continued.has(at) ? { ...row, savedAt } : []))
  return {
    ...list,
    lines: [...lines, ...added],
    files: [...list.files.filter((one) => one !== before), { ...file, savedAt }].toSorted(bySaved),
  }
}

/** A list that a workbook has gone on with. Where each visit has its own defects, those of the one before still stand. */
export function withLinesBeside(before: KnownList, after: KnownList): KnownList {
  const last = new Set(standingLines(before))
  const { savedAt = '' } = standingLines(after)[0] ?? {}
  const goesOn = before.lines.some(
    (line, at) => last.has(line) && (after.lines[at] !== line || line.savedAt === savedAt),
  )
  return goesOn ? after : { ...after, lines: after.lines.map((line) => (last.has(line) ? { ...line, savedAt } : line)) }
}

/** For each row that a list has held before, the position of its line. */
function linesBehind(
  list: KnownList,
  rows: readonly RegisterRow[],
  savedAt: string,
  isTaken: (line: ListLine) => boolean,
): Map<number, number> {
  const found = new Map<number, number>()
  function look(
    lineAs: (line: ListLine) => Line | undefined,
    how?: Parameters<typeof continuedLines>[2],
    rowAs = (row: RegisterRow): Line => row,
  ): void {
    const taken = new Set(found.values())
    const open = rows.flatMap((row, at) => (found.has(at) ? [] : { at, as: rowAs(row) }))
    const left = list.lines.flatMap((line, at) => {
      const as = taken.has(at) || isTaken(line) ? undefined : lineAs(line)
      return as ? { at, as } : []
    })
    const same = continuedLines(
      open.map(({ as }) => as),
      left.map(({ as }) => as),
      how,
    )
    for (const [at, other] of same.entries()) if (other !== undefined) found.set(open[at]!.at, left[other]!.at)
  }

  // What has been done since was still to be done in an older state.
  look(({ status, ...line }) => (line.savedAt > savedAt ? line : { ...line, status }))
  // An older copy may have a line as it first was.
  look(
    ({ taken, ...line }) => taken && { ...line, ...taken },
    { reworded: false },
    (row) => {
      return { ...row, description: wordedWithPlace(row) }
    },
  )
  // What one firm hasn't done, and is asked of another one by now.
  const standing = new Set(standingLines(list))
  look((line) => (standing.has(line) && line.status === 'open' ? line : undefined), { reworded: false, anyFirm: true })
  return found
}

/** What the newest state of a list has otherwise than an older one. */
export interface ListChanges {
  /** Not there any more, though they were still to be done. */
  gone: ListLine[]
  /** To be done again: they were done, had gone, or have a later day. */
  back: ListLine[]
}

/** `since` is when the older state was saved. A firm's answers in between hold a few lines only. */
export function changesSince(before: KnownList, after: KnownList, since: string): ListChanges {
  const was = new Set(before.lines.filter(({ savedAt }) => savedAt >= since))
  const is = new Set(standingLines(after))
  const lines = before.lines.map((line, at) => ({ line, now: after.lines[at]! }))
  const open = lines.filter(({ line }) => was.has(line) && line.status === 'open')
  const gone = open.flatMap(({ now }) => (is.has(now) ? [] : now))
  const standing = lines.filter(({ now }) => is.has(now))
  const isBack = ({ line, now }: (typeof lines)[number]) =>
    line.status === 'closed' || !was.has(line) || (line.deadline !== '' && now.deadline > line.deadline)
  return {
    gone: unlessMostAreGone(gone, open.length),
    back: standing.flatMap((pair) => (pair.now.status === 'open' && isBack(pair) ? pair.now : [])),
  }
}

/** What was still to be done in an older state of a list and is in none of the newer ones, all of which have come at once. */
export function goneLines({ lines }: KnownList): ListLine[] {
  const open = lines.filter(({ status }) => status === 'open')
  const states = [...new Set(lines.map(({ savedAt }) => savedAt))]
    .toSorted()
    .slice(0, -1)
    .filter((savedAt) => !isBeside({ savedAt }))
  return states.flatMap((state) => {
    const since = open.filter(({ savedAt }) => savedAt >= state)
    const gone = since.filter(({ savedAt }) => savedAt === state)
    return unlessMostAreGone(gone, since.length)
  })
}

/** Where most of a list is missing, its next state was an extract or a new beginning. */
function unlessMostAreGone(gone: ListLine[], all: number): ListLine[] {
  return gone.length >= 5 && gone.length * 2 > all ? [] : gone
}

/** A day without a year keeps the one that it had when its cell was first read. */
function dayOf(row: RegisterRow, line: ListLine): string {
  const isSame = row.deadlineCell === line.deadlineCell && row.deadline.slice(4) === line.deadline.slice(4)
  return isSame ? line.deadline : row.deadline
}
