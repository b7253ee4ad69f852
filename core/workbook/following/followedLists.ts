// Which file speaks for a list. People save their list each week, send it round, and get copies back. The register follows
// the coordinator's own file; what anybody else has touched says nothing before the user agrees:
//
// - The same file, saved again, is the list's next state. Where the names of its files bear moments, so is the next one:
//   "Suivi S52" after "Suivi S51". "Suivi" goes on in "Suivi" alone: "Suivi (1)" and "Archives/Suivi" are made of it.
//   Into a file that was left behind somebody may still type new lines, but no days.
// - Another workbook with more than half of the shorter one's lines is a copy (copies.ts). It stays outside the register.
//   What it calls done is proposed. The user is asked about what is new in it, and may say that the list goes on there.
// - Of workbooks that come together, as at the folder's first reading, the newest whole list speaks (firstReading.ts).
// - What came with a mail goes on with nothing, and comes in by the user's word alone. So does a list that begins among the
//   reports of the meetings, but not the own one that is saved from it elsewhere.
// - Two lists on one sheet stay two. What was never open below an open list is its done part.
// - Two names that each have a number or a letter of their own tell of two places: "Palier 4", "Palier 5".
// - The sheets of a workbook are lists of their own, but for those of meetings: "CR 32" is the next state of "CR 31", if
//   its lines go on. Their order is told by their names, from one to the next. "Actions 19-12" was put aside beside "Actions",
//   unless more is done there. A line that has left one sheet and stands on another has moved there, with its action.
// - Everything else is a new list, and comes in if it holds actions.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { fingerprint } from '../../fingerprint.ts'
import { continuedLines, type Line } from '../../register/continuedLines.ts'
import { liesWithMail, liesWithReports } from '../../siteFolderNames.ts'
import { type KnownList, type ListFile, newIds } from '../../siteState.ts'
import { isCopyOfSheet, isForFirm } from './copyNames.ts'
import { mergeInto, originalOf, originalsOf, pathOf, withCopiedLines, withoutSaidLines } from './copies.ts'
import { rowsOf, withNewest } from './firstReading.ts'
import { isNextFile, isState } from './comparedNames.ts'
import {
  areStates,
  hasLeft,
  likenessOf,
  sheetsOf,
  standingLines,
  withFile,
  withState,
  withTypedLines,
} from './listStates.ts'
import { withMovedLines } from './movedLines.ts'
import { oldestFirst, type SheetTable } from './sheetOrder.ts'

/** So many lines are kept of what isn't in the register. Its file has the others. */
const KEPT_LINES = 100

type Said = Pick<Line, 'ref' | 'description' | 'owner'>

interface Workbook {
  path: string
  savedAt: string
  /** The oldest state of a list first. */
  tables: readonly SheetTable[]
  sheets: ReadonlySet<string>
  /** What the register holds: an export of it may bring back nothing else. */
  register: readonly Said[]
  /** The folder is read for the first time, and its older files with it. */
  isOfFirstReading: boolean
  /** It may come with others. Its new lists enter the register once all of these have been read. */
  isAmongOthers: boolean
}

type Arrival = Pick<Workbook, 'register' | 'isOfFirstReading' | 'isAmongOthers'>

/** The folder's lists once a workbook has been read. Those that say something new have other lines than before. */
export function withWorkbook(
  all: readonly KnownList[],
  file: IndexedFile,
  { register = [], isOfFirstReading = false, isAmongOthers = isOfFirstReading }: Partial<Arrival> = {},
): KnownList[] {
  const { path, date, savedAt = date } = file
  const tables = oldestFirst(file, all)
  const known = withJoinedSheets(all, path, tables)
  const sheets = new Set(tables.map(({ sheet }) => sheet))
  const workbook = { path, savedAt, tables, sheets, register, isOfFirstReading, isAmongOthers }
  const before = listsIn(known, workbook)
  const lists = new Map(withNewest(known, before, workbook).map((list) => [list.id, list]))
  const theirs = new Set(before.map(({ id }) => id))
  for (const table of tables) {
    const own = Array.from(theirs, (id) => lists.get(id)!)
    // Each start reads all files again, and their lists may look otherwise by now.
    if (hasSaid(own, path, table)) continue
    // Two lists on one sheet stay two, whichever of their lines are alike.
    const beside = tables.filter((one) => one !== table && one.sheet === table.sheet)
    const free = own.filter((list) => !beside.some((one) => hasSaid([list], path, one)))
    const there = listOnSheet(free, table, sheets) ?? listBefore(free, path, tables, table)
    // Whoever writes down the new points of a meeting first takes up the old ones later.
    const older = there && free.find((list) => areOfOneKind(list, there) && goesOn(list, table))
    if (older) {
      mergeInto(lists, there.id, older.id)
      theirs.delete(there.id)
    }
    const list = older
      ? { ...older, files: [...older.files, ...there.files], lines: [...older.lines, ...there.lines] }
      : (there ?? newList([...lists.values()], before, table, workbook))
    const last = before.find(({ id }) => id === list.id)
    const saved: ListFile = { path, sheet: table.sheet, savedAt, said: whatItSays(table) }
    theirs.add(list.id)
    lists.set(list.id, readAgain(list, last, [...lists.values()], table, saved, workbook))
  }
  const now = withMovedLines([...lists.values()], known, workbook)
  const news = new Set(now.filter((list) => !list.copyOf && hasNews(list, known)))
  if (news.size === 0) return now
  return now.map((list) => (originalsOf(now, list).some((one) => news.has(one)) ? withoutSaidLines(list, now) : list))
}

/** Whether two lists may be one. */
function areOfOneKind(list: KnownList, other: KnownList): boolean {
  return list !== other && list.isIn === other.isIn && list.copyOf === other.copyOf
}

/** Whether one of these lists has last said on a sheet what a table says there. */
function hasSaid(lists: readonly KnownList[], path: string, table: SheetTable): boolean {
  const { sheet } = table
  const said = whatItSays(table)
  return lists.some(({ files }) => files.some((one) => one.path === path && one.sheet === sheet && one.said === said))
}

/**
 * Earlier versions read the sheets of a year in another order, and made several lists of their states. These are joined once the
 * workbook is saved with a change: what its newest sheet lacks has gone.
 */
function withJoinedSheets(
  known: readonly KnownList[],
  path: string,
  tables: readonly WorkbookList[],
): readonly KnownList[] {
  const lists = new Map(known.map((list) => [list.id, list]))
  const own = () => [...lists.values()].filter((list) => pathOf(list) === path)
  if (own().length < 2 || tables.every((table) => hasSaid(own(), path, table))) return known
  for (const table of tables) {
    const [list, other] = [listBefore(own(), path, tables, table), own().find((one) => fileOn(one, path, table))]
    if (!list || !other || !areOfOneKind(list, other)) continue
    mergeInto(lists, list.id, other.id)
    lists.set(other.id, { ...other, files: [...list.files, ...other.files], lines: [...other.lines, ...list.lines] })
  }
  return [...lists.values()]
}

/** The list that goes on from the sheet before, whatever was read since. */
function listBefore(
  lists: readonly KnownList[],
  path: string,
  tables: readonly WorkbookList[],
  table: WorkbookList,
): KnownList | undefined {
  const before = tables.slice(0, tables.indexOf(table)).findLast((one) => areStates(path, one.sheet, table))
  const list = before && lists.find((one) => fileOn(one, path, before))
  const asItWas = list && { ...list, files: [fileOn(list, path, before)!], lines: [...before.rows] }
  return asItWas && goesOn(asItWas, table) ? list : undefined
}

function fileOn({ files }: KnownList, path: string, { sheet }: WorkbookList): ListFile | undefined {
  return files.find((file) => file.path === path && file.sheet === sheet)
}

/** Whether a list says something that it didn't say before. */
export function hasNews({ id, lines }: KnownList, known: readonly KnownList[]): boolean {
  return known.find((list) => list.id === id)?.lines !== lines
}

/** The lists of which a workbook is the file, or the next one. */
function listsIn(known: readonly KnownList[], { path, savedAt, tables, sheets }: Workbook): KnownList[] {
  const own = known.filter(({ files }) => files.some((file) => file.path === path))
  if (own.length > 0 || liesWithMail(path)) return own
  const next = known.filter((list) => {
    const last = list.files.at(-1)
    if (!last || list.copyOf || list.isExport || liesWithMail(last.path) || last.savedAt > savedAt) return false
    const names = new Set([list.former ?? [], ...list.files.map((file) => file.path)].flat().toReversed())
    const likeness = isNextFile(path, [...names])
    return likeness === 'same' || (likeness === 'perhaps' && tables.some((table) => sharesLines(list, table)))
  })
  // Another list may be called alike, and have been taken out: what goes on are the lines.
  const going = new Set(next.filter((list) => tables.some((table) => sharesLines(list, table, 12))).map(pathOf))
  if (going.size > 0) return next.filter((list) => going.has(pathOf(list)))
  // "Suivi 2027" has the lines of "Suivi", and none of "Suivi octobre".
  const others = next.length > 0 ? known.filter((list) => !next.includes(list)) : []
  return originalOf(others, rowsOf(tables), { path, sheets: [...sheets] }) ? [] : next
}

/** The list of which a sheet is a state, among those of its workbook. */
function listOnSheet(
  lists: readonly KnownList[],
  table: WorkbookList,
  sheets: ReadonlySet<string>,
): KnownList | undefined {
  const { sheet, headings } = table
  const isCalledSo = (list: KnownList) => list.headings === headings || list.lines.length === 0
  // Its lines are those of a later meeting.
  const hasGoneOn = (list: KnownList) => list.files.at(-1)!.sheet !== sheet
  const there = lists.filter((list) => sheetsOf(list).some((one) => one === sheet || one === ''))
  const same = there.find((list) => list.headings === headings)
  if (same) return same
  const others = lists.filter((list) => !there.includes(list) && !list.copyOf)
  return (
    there.find((list) => isCalledSo(list) || hasGoneOn(list) || sharesLines(list, table, 4)) ??
    others.find((list) => {
      const isNext = ['same', 'perhaps'].includes(likenessOf(list, table)) && !sheets.has(sheetsOf(list).at(-1)!)
      return (isNext && isCalledSo(list)) || goesOn(list, table)
    }) ??
    others.find((list) => mayHaveMoved(list, table, sheets))
  )
}

/** Whether a table is the next state of a list, by the moments in the names of their sheets and by their lines. */
function goesOn(list: KnownList, table: WorkbookList): boolean {
  const likeness = likenessOf(list, table)
  return (likeness === 'same' && sharesLines(list, table, 12)) || (likeness === 'perhaps' && sharesLines(list, table))
}

/** Whether a list's sheet is gone, and another one of the same place has its lines: renamed, or cut in two. */
function mayHaveMoved(list: KnownList, table: WorkbookList, sheets: ReadonlySet<string>): boolean {
  return hasLeft(list, sheets) && likenessOf(list, table) !== 'apart' && sharesLines(list, table)
}

/** Whether a table has more than half of the shorter one's lines, or another part of them. */
function sharesLines(list: KnownList, { rows }: WorkbookList, part = 2): boolean {
  const lines = standingLines(list)
  const common = continuedLines(rows, lines).filter((at) => at !== undefined).length
  return common * part > Math.min(rows.length, lines.length)
}

/** What no list of the folder goes on in. `before` are those of the workbook as they were. */
function newList(
  lists: readonly KnownList[],
  before: readonly KnownList[],
  table: WorkbookList,
  { path, tables, sheets, register, isAmongOthers }: Workbook,
): KnownList {
  const { headings, kind, isExport, sheet } = table
  const list: KnownList = {
    ...{ id: newIds(lists)[0]!, files: [], headings, kind, lines: [], isIn: false },
    ...(isAmongOthers && { fresh: true }),
  }
  if (isExport && register.length > 0) return { ...list, isExport }
  // What stands on several sheets may come back on one, and a small sheet with a new line beside others.
  const all = rowsOf(tables)
  const others = lists.filter(({ id }) => !before.some((one) => one.id === id))
  const original =
    originalOf(others, table.rows, { path, sheets: [sheet] }) ??
    originalOf(others, all, { path, sheets: [sheet] }) ??
    (isForFirm(sheet, table.rows) ? lists.find((one) => one.isIn && holdsAll(one, path, table.rows)) : undefined)
  if (original) return { ...list, copyOf: original.id }
  // What the user has said of a list holds for all sheets on which it is divided, and what an earlier version was told. One
  // that was taken out doesn't come back with the next meeting's sheet.
  const isNextOut = (one: KnownList) => one.answered && !one.isIn && likenessOf(one, table) === 'same'
  const told =
    before.find((one) => mayHaveMoved(one, table, sheets) || isNextOut(one)) ??
    lists.find((one) => one.answered && one.files.length === 0 && one.headings === headings)
  // Whoever has written a workbook writes all of its days alike.
  const { convention } = told ?? before.find((one) => one.convention) ?? {}
  return {
    ...list,
    isIn: told?.isIn ?? mayComeIn(kind, path),
    ...(told?.answered && { answered: true }),
    ...(convention && { convention }),
  }
}

/** Whether a list enters the register by itself. What came with a mail, or lies with the reports, is somebody's copy. */
function mayComeIn(kind: KnownList['kind'], path: string): boolean {
  return kind === 'actions' && !liesWithMail(path) && !liesWithReports(path)
}

/** Whether a sheet of this workbook has each of these lines. */
function holdsAll(list: KnownList, path: string, rows: readonly RegisterRow[]): boolean {
  if (list.files.at(-1)?.path !== path) return false
  return !continuedLines(rows, standingLines(list), { reworded: false }).includes(undefined)
}

/** A list with a table that is its next state, if that says anything new. `before` is the list as it was. */
function readAgain(
  list: KnownList,
  before: KnownList | undefined,
  lists: readonly KnownList[],
  table: WorkbookList,
  file: ListFile,
  workbook: Workbook,
): KnownList {
  const { path, tables, sheets, register } = workbook
  const { sheet, headings, columns } = table
  // What the user has told of its files was read by nobody yet.
  const read = before?.files.filter(({ said }) => said) ?? []
  const ofSheet = read.filter((one) => one.sheet === sheet)
  const same = ofSheet.find((one) => one.path === path)
  // It has only got its next name.
  if (!same && ofSheet.at(-1)?.said === file.said) return withFile(list, file)
  // Somebody has put a copy of a sheet beside it.
  if (ofSheet.length === 0 && read.some((one) => one.path === path && one.said === file.said)) {
    return { ...list, files: [file, ...list.files] }
  }

  const now = { ...list, headings, ...(columns && { columns }) }
  if (list.isExport) return { ...withFile(now, file), lines: newToRegister(table, register) }
  if (list.copyOf) return copyAgain(now, lists, table, file, workbook)
  const newest = read.at(-1)
  const isLeftBehind = same !== undefined && newest?.path !== path
  const isOfOlderMeeting = ofSheet.length > 0 && newest?.sheet !== sheet && sheets.has(newest?.sheet ?? '')
  const resting = tables.findIndex((one) => one.sheet === newest?.sheet && whatItSays(one) === newest.said)
  const isLater = resting >= 0 && tables.indexOf(table) > resting && !isCopyOfSheet(sheet, tables[resting]!.sheet)
  // They go on in the copy, or in a sheet that comes after the one that rests. A slip in an old copy is none.
  const isNext = isLater || (resting >= 0 && same?.said === newest!.said)
  return isLeftBehind || (isOfOlderMeeting && !isNext) ? withTypedLines(list, table, file) : ownAgain(now, table, file)
}

/** What an older copy lacks or has otherwise is no news. */
function copyAgain(
  copy: KnownList,
  lists: readonly KnownList[],
  table: WorkbookList,
  file: ListFile,
  { isOfFirstReading }: Workbook,
): KnownList {
  const last = originalsOf(lists, copy)[0]?.files.at(-1)
  const mayBeOld = isOfFirstReading || (last !== undefined && isState(file.path, last.path))
  const isOld = mayBeOld && last !== undefined && last.savedAt > file.savedAt
  return isOld ? withFile(copy, file) : withCopiedLines(copy, lists, table, file)
}

function ownAgain({ more: _, ...list }: KnownList, table: WorkbookList, file: ListFile): KnownList {
  const { kind, rows } = table
  // A column may have found its name since.
  const isIn = list.isIn || (!list.answered && mayComeIn(kind, file.path))
  const now = { ...list, isIn, kind: list.isIn ? list.kind : kind }
  if (isIn || list.lines.some(({ action }) => action)) return withState(now, table, file)
  const more = rows.length - KEPT_LINES
  return { ...withFile(now, file), lines: rows.slice(0, KEPT_LINES), ...(more > 0 && { more }) }
}

/** The lines of an export that the register doesn't hold: an action may have other words or another firm since. */
function newToRegister({ rows }: WorkbookList, register: readonly Said[]): RegisterRow[] {
  const plain = ({ description, owner }: Said) => ({ ref: '', description, owner })
  const bySaid = continuedLines(rows.map(plain), register.map(plain), { reworded: false, anyFirm: true })
  const byNumber = continuedLines(rows, register)
  return rows.filter(({ ref }, at) => bySaid[at] === undefined && (!ref || register[byNumber[at] ?? -1]?.ref !== ref))
}

/** A program that touches a file changes nothing of this; somebody who remarks on a line in it does. */
function whatItSays({ rows, openRows = rows, cells = '' }: SheetTable): string {
  const lines = openRows.map(({ deadline, deadlineCell = deadline, ...row }) =>
    [row.ref, row.description, row.owner, row.place, deadlineCell, row.status, row.statusCell].join('\n'),
  )
  return fingerprint([cells, ...lines].join('\n\n'))
}
