// Which of the lists that we know a table of a workbook is a state of. What isn't surely one of them is a list of its
// own: a line that comes twice is seen and closed, one that is taken for another is lost.

import type { IndexedFile, RegisterRow, WorkbookList } from '../intakeRecords.ts'
import { cameByMail } from '../siteFolderNames.ts'
import type { KnownList, ListFile, ListLine } from '../siteState.ts'
import { comparable } from '../search/withoutAccents.ts'
import { continuedLines, isCopy } from './continuedLines.ts'
import {
  compareMoments,
  compareNames,
  isSameName,
  isSheetOfStates,
  type Likeness,
  nameDefects,
  ownNameOf,
} from './listNames.ts'
import { standingLines } from './listVersions.ts'

type Found = { list?: KnownList; like?: KnownList['like'] }

/**
 * The list of which a table is a state; or another one that is so like it that the user has to say, or of which it is
 * an extract. `tables` are all those of its workbook.
 */
export function listOf(
  lists: readonly KnownList[],
  found: WorkbookList,
  here: ListFile,
  { lists: tables = [found] }: Pick<IndexedFile, 'lists'>,
): Found {
  // Earlier versions noted no sheet.
  const isHere = ({ path, sheet }: ListFile) => path === here.path && (sheet === here.sheet || sheet === '')
  const saved = lists.filter(({ files }) => files.some(isHere))
  const own =
    saved.find(({ headings }) => headings === found.headings) ??
    saved.find(({ lines }) => lines.length === 0 || isCopy(found.rows, lines))
  if (own) return { list: own, ...likeNow(own, found, lists) }
  if (found.isExport) {
    // Several of them may lie in a folder that a colleague or an earlier machine has kept.
    const isSame = ({ fresh, headings, lines }: KnownList) =>
      fresh && headings === found.headings && isCopy(found.rows, lines)
    const list = lists.find(({ isExport }) => isExport) ?? lists.find(isSame)
    return list ? { list } : {}
  }

  const isThere = ({ path, sheet }: ListFile) => path === here.path && tables.some((table) => table.sheet === sheet)
  const others = lists.flatMap((list): Other[] => {
    if (list.isExport || !isOfOneWorld(list, here)) return []
    const isBeside = list.files.some(isThere)
    const likeness = likenessOf(list, found, here, tables)
    return likeness === 'apart' || (likeness === 'other' && isBeside) ? [] : [{ list, likeness, isBeside }]
  })
  // It may stand on several sheets, "En cours" and "Soldées".
  const rows = tables.flatMap((table) => (table === found || isSameName({ ...here, ...table }, here) ? table.rows : []))
  const called = (name: Likeness) => others.flatMap(({ list, likeness }) => (likeness === name ? list : []))
  const list =
    called('same').find(({ headings }) => headings === found.headings) ??
    called('same').find(({ lines }) => continuedLines(found.rows, lines).some((at) => at !== undefined)) ??
    called('perhaps').find((one) => goesOn(one, one.files.some(isThere) ? found.rows : rows)) ??
    // The sheet was given another name.
    lists.find(({ files, lines }) => {
      const isRenamed = (file: ListFile) =>
        file.path === here.path && !isThere(file) && compareNames(here, file) !== 'apart'
      return files.some(isRenamed) && isCopy(found.rows, lines)
    })
  return list ? { list } : likeOf(others, found, here, tables)
}

/** What a list is that nobody has answered about shows in its newest table: a column may have found its name since. */
export function asFound(list: KnownList, { kind }: WorkbookList): KnownList {
  if (list.isIn || list.answered || list.isExport || list.like || list.kind === kind) return list
  const { more: _, ...kept } = list
  return { ...kept, kind, isIn: kind === 'actions' }
}

/** What came by mail and what lies in the folder are two worlds, unless the user has brought a mailed list in. */
function isOfOneWorld({ files, isIn }: KnownList, here: ListFile): boolean {
  const isMailed = files.length > 0 && files.every(({ path }) => cameByMail(path))
  return cameByMail(here.path) ? isMailed : !isMailed || isIn
}

interface Other {
  list: KnownList
  likeness: Likeness
  /** Both are in one workbook. */
  isBeside: boolean
}

/** By the names of its files, the newest first. */
function likenessOf(list: KnownList, found: WorkbookList, here: ListFile, tables: WorkbookList[]): Likeness {
  for (const file of list.files.toReversed()) {
    const likeness = compareNames(here, file)
    if (likeness !== 'other') return likeness
    // What is done moves from the only sheet of its kind to "Soldées".
    const isOfStates = isSheetOfStates(here.sheet) || isSheetOfStates(file.sheet)
    if (file.path === here.path && isOfStates && list.headings === found.headings) {
      const named = tables.filter(({ headings, sheet }) => headings === found.headings && !isSheetOfStates(sheet))
      if (new Set(named.map(({ sheet }) => sheet)).size === 1) return 'same'
    }
  }
  return 'other'
}

/** Whether most of what a list has still to be done stands in these rows. */
function goesOn(list: KnownList, rows: RegisterRow[]): boolean {
  const open = openLines(list)
  return continuedLines(rows, open).filter((at) => at !== undefined).length * 2 > open.length
}

function firmsOf(rows: readonly RegisterRow[]): number {
  return new Set(rows.map(({ owner }) => comparable(owner))).size
}

function openLines(list: KnownList): ListLine[] {
  return standingLines(list).filter(({ status }) => status === 'open')
}

/** Of lists that are called otherwise, the one with which a table shares most of the shorter one's lines. */
function likeOf(others: Other[], found: WorkbookList, here: ListFile, tables: WorkbookList[]): Found {
  /** The workbook may have a sheet of its own for that list. */
  const hasOwn = ({ files }: KnownList) =>
    tables.some(({ sheet }) => {
      return sheet !== here.sheet && files.some((file) => compareNames({ ...here, sheet }, file) === 'same')
    })
  // A folder may hold hundreds of lists, and a copy has kept most of its words.
  const texts = [...textsOf(found.rows)]
  const isOneOfMany = tables.filter(({ headings }) => headings === found.headings).length > 1
  const alike = others.flatMap(({ list, isBeside }) => {
    const isSettled = list.isIn || list.answered || list.kind === found.kind
    if (isBeside || !isSettled || (isOneOfMany && isOtherSheet(list, here))) return []
    const theirs = textsOf(list.lines)
    const common = texts.filter((text) => theirs.has(text)).length
    const isLike = common * 2 > Math.min(found.rows.length, list.lines.length)
    return isLike && !hasOwn(list) ? [{ list, common }] : []
  })
  const [most] = alike.toSorted((one, other) => other.common - one.common)
  if (!most) return {}
  const { list } = most
  const continued = continuedLines(found.rows, list.lines)
  const rows = new Map(continued.flatMap((at, row) => (at === undefined ? [] : [[list.lines[at]!, found.rows[row]!]])))
  const open = openLines(list)
  /** For the same firm, or under its own reference for another one. */
  const isThere = (line: ListLine) => {
    const row = rows.get(line)
    return row && (comparable(row.owner) === comparable(line.owner) || (line.ref && row.ref === line.ref))
  }
  // A finished list proves nothing.
  const isCopyOfAll = open.length > 0 && open.every(isThere)
  // Of a workbook with a sheet for each room, any one may be like this.
  const isOfMany = others.some((other) => {
    return other.list !== list && other.list.headings === list.headings && isOneFile(other.list, list)
  })
  if (isCopyOfAll && !(isOfMany && isOtherSheet(list, here))) return { list }
  const isExtract =
    rows.size === found.rows.length &&
    firmsOf(found.rows) === 1 &&
    firmsOf(open) > 1 &&
    found.rows.every(({ status }) => status === 'open') &&
    [...rows.keys()].every((line) => open.includes(line))
  return { like: { list: list.id, lines: rows.size, ...(isExtract && { isExtract }) } }
}

const known = new WeakMap<readonly RegisterRow[], Set<string>>()

function textsOf(rows: readonly RegisterRow[]): Set<string> {
  const texts = known.get(rows) ?? new Set(rows.map(({ description }) => comparable(description)))
  known.set(rows, texts)
  return texts
}

function isOtherSheet({ files }: KnownList, here: ListFile): boolean {
  const there = files.at(-1)
  if (!there || there.sheet === here.sheet) return false
  return !isSameName({ ...here, path: there.path }, there)
}

function isOneFile({ files }: KnownList, other: KnownList): boolean {
  return files.length > 0 && files.at(-1)!.path === other.files.at(-1)?.path
}

/** An extract that has grown lines of its own is none any more. */
function likeNow({ like }: KnownList, { rows }: WorkbookList, lists: readonly KnownList[]): Pick<KnownList, 'like'> {
  const whole = like?.isExtract && lists.find(({ id }) => id === like.list)
  if (!whole) return {}
  const known = continuedLines(rows, whole.lines).filter((at) => at !== undefined).length
  return known < rows.length ? { like: { list: whole.id, lines: known } } : {}
}

/**
 * The tables of a workbook, the states of one list from the oldest on: some people put the last meeting's sheet first.
 */
export function inOrder({ path, lists = [] }: IndexedFile): WorkbookList[] {
  const ranks = lists.map((list, at) => {
    const states = lists.flatMap((other, rank) => {
      return other === list || isSameName({ path, ...list }, { path, ...other }) ? rank : []
    })
    const steps = states.slice(1).map((rank, before) => {
      return Math.sign(compareMoments(lists[rank]!.sheet, lists[states[before]!]!.sheet))
    })
    const isTurned = steps.reduce((sum, step) => sum + step, 0) < 0
    return isTurned ? states.toReversed()[states.indexOf(at)]! : at
  })
  return lists.toSorted((a, b) => ranks[lists.indexOf(a)]! - ranks[lists.indexOf(b)]!)
}

/** What a list's name tells of the place of its actions, where a list with the same columns is about another one. */
export function placeByName(list: KnownList, lists: readonly KnownList[]): string {
  const here = list.files.at(-1)
  if (!here) return ''
  const others = lists.flatMap(({ id, files, headings, like, isIn }) => {
    const there = files.at(-1)
    if (!there || id === list.id || headings !== list.headings) return []
    const likeness = compareNames(here, there)
    const isElsewhere = likeness === 'apart' || (likeness === 'other' && here.path === there.path)
    // The user has said that they are two, or so have their names.
    const isLike = list.like?.list === id || like?.list === list.id
    const areTwo = isIn && list.isIn && (isLike || (likeness === 'other' && nameDefects(here, there)))
    return isElsewhere || areTwo ? there : []
  })
  const other = others.find(({ path }) => path === here.path) ?? others[0]
  const name = other ? ownNameOf(here, other) : ''
  // A firm's own sheet tells no place.
  return list.lines.every(({ owner }) => comparable(owner).includes(comparable(name))) ? '' : name
}
