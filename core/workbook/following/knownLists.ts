// Which of the lists that we know a table of a workbook is a state of. What isn't surely one of them is a list of its
// own: a line that comes twice is seen and closed, one that is taken for another is lost.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { cameByMail } from '../../siteFolderNames.ts'
import type { IsoDay } from '../../siteRecords.ts'
import type { KnownList, ListFile, ListLine } from '../../siteState.ts'
import { comparable } from '../../search/withoutAccents.ts'
import { isAnswerTo, isBeside, isSignedAnswerTo } from './answeredCopies.ts'
import { continuedLines, isCopy } from '../../register/continuedLines.ts'
import {
  compareNames,
  isSameName,
  isSheetOfStates,
  type Likeness,
  nameDefects,
  nameOnePlace,
  ownNameOf,
  signatureIn,
} from './listNames.ts'
import { standingLines } from './listVersions.ts'
import { workbookDate } from '../reading/workbookDates.ts'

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
  if (own) {
    // An extract that has grown lines of its own is none any more.
    const whole = own.like?.isExtract && lists.find(({ id }) => id === own.like!.list)
    const like = whole ? likenessOfLines(whole, found).like : undefined
    return { list: own, ...(like && like.lines < found.rows.length && { like }) }
  }
  if (found.isExport) {
    // Several of them may lie in a folder that a colleague or an earlier machine has kept.
    const isSame = ({ fresh, headings, lines }: KnownList) =>
      fresh && headings === found.headings && isCopy(found.rows, lines)
    const list = lists.find(({ isExport }) => isExport) ?? lists.find(isSame)
    return list ? { list } : {}
  }

  const others = lists.filter((list) => !list.isExport && isOfOneWorld(list, here))
  const list = stateOf(others, found, here, tables)
  return list ? { list } : likeOf(others, found, here, tables)
}

/** The list that goes on in a table, by what both are called. */
function stateOf(
  lists: readonly KnownList[],
  found: WorkbookList,
  here: ListFile,
  tables: readonly WorkbookList[],
): KnownList | undefined {
  // What is done moves from the only sheet of its kind to "Soldées".
  const ofKind = tables.filter(({ headings }) => headings === found.headings)
  const isDivided = ofKind.filter(({ sheet }) => !isSheetOfStates(sheet)).length < Math.min(2, ofKind.length)
  const isHalf = ({ files, headings }: KnownList) =>
    isDivided && headings === found.headings && files.some(({ path }) => path === here.path)
  const names = lists.map((list) => (isHalf(list) ? 'same' : likenessOfNames(list, here)))
  const [same, perhaps] = ['same', 'perhaps'].map((name) => lists.filter((_, at) => names[at] === name))
  // In its next workbook a list may stand on several sheets.
  const rows = tables.flatMap((table) => (table === found || isSameName({ ...here, ...table }, here) ? table.rows : []))
  const isRenamed = (file: ListFile) =>
    file.path === here.path && !isAmong(tables, here, file) && compareNames(here, file) !== 'apart'
  /** The one is somebody's answer in a copy of the other. */
  const isAnswered = (file: ListFile) =>
    (isAnswerTo(file.path, here.path) || isAnswerTo(here.path, file.path)) &&
    !isAmong(tables, here, file) &&
    isSameName({ path: '', sheet: file.sheet }, { path: '', sheet: here.sheet })
  const isThere = (at?: number) => at !== undefined
  return (
    same!.find(({ headings }) => headings === found.headings) ??
    same!.find(({ lines }) => continuedLines(found.rows, lines).some((at) => at !== undefined)) ??
    perhaps!.find((one) => goesOn(one, one.files.some((file) => isAmong(tables, here, file)) ? found.rows : rows)) ??
    lists.find(({ files, lines }) => files.some(isRenamed) && isCopy(found.rows, lines)) ??
    lists.find(({ files, lines }) => files.some(isAnswered) && continuedLines(found.rows, lines).some(isThere))
  )
}

/** Whether a list's file is the same workbook, and still has that sheet. */
function isAmong(tables: readonly WorkbookList[], here: ListFile, { path, sheet }: ListFile): boolean {
  return path === here.path && tables.some((table) => table.sheet === sheet)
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

/** By the newest of its files that tells anything. What somebody has answered in a copy is called as they like. */
function likenessOfNames({ files }: KnownList, here: ListFile): Likeness {
  const own = files.filter((file) => !isBeside(file))
  for (const file of own.length > 0 ? own.toReversed() : files) {
    const likeness = compareNames(here, file)
    if (likeness !== 'other' || nameOnePlace(here, file)) return likeness
  }
  return 'other'
}

/** Whether most of what a list has still to be done stands in these rows. */
function goesOn(list: KnownList, rows: RegisterRow[]): boolean {
  const open = openLines(list)
  return continuedLines(rows, open).filter((at) => at !== undefined).length * 2 > open.length
}

function openLines(list: KnownList): ListLine[] {
  return standingLines(list).filter(({ status }) => status === 'open')
}

/** Of lists that are called otherwise, the one with which a table shares most of the shorter one's lines. */
function likeOf(
  lists: readonly KnownList[],
  found: WorkbookList,
  here: ListFile,
  tables: readonly WorkbookList[],
): Found {
  // A folder may hold hundreds of lists, and a copy has kept most of its words.
  const texts = [...textsOf(found.rows)]
  const alike = lists.flatMap((list) => {
    const theirs = textsOf(list.lines)
    const common = texts.filter((text) => theirs.has(text)).length
    return common * 2 > Math.min(found.rows.length, list.lines.length) ? { list, common } : []
  })
  // Sheets that stand side by side are lists of their own, and of several only those that are called alike may be copies.
  const isAlone = tables.filter(({ headings }) => headings === found.headings).length === 1
  const mayBeCopy = (one: KnownList) => {
    const there = one.files.at(-1) ?? here
    const isCalledSo = there.sheet === here.sheet || isSameName({ ...here, path: there.path }, there)
    const isBeside = (other: KnownList) =>
      other !== one && other.headings === one.headings && other.files.at(-1)?.path === there.path
    // Sheets of meetings are one list, in a copy too.
    const isAnother = (file: ListFile) => isAmong(tables, here, file) && !isSameName(here, file)
    const isElsewhere = likenessOfNames(one, here) !== 'apart' && !one.files.some(isAnother)
    return isElsewhere && (isCalledSo || (isAlone && !lists.some(isBeside)))
  }
  const most = alike.toSorted((one, other) => other.common - one.common).find(({ list }) => mayBeCopy(list))
  if (!most) return {}
  // Of an answer only what is new counts. It may have been read before the list itself.
  const { files } = most.list
  const isSigned = files.some(({ path }) => isSignedAnswerTo({ ...most.list, path }, { ...here, rows: found.rows }))
  const isCertain =
    isSigned ||
    files.some(({ path }) => isAnswerTo(path, here.path)) ||
    files.every(({ path }) => isAnswerTo(here.path, path))
  return isCertain ? { list: most.list } : likenessOfLines(most.list, found)
}

/**
 * A table is a copy of a list if all that is still to be done goes on for the same firms; an extract if it holds
 * nothing but open lines of a single firm, out of several. Else the user has to say.
 */
function likenessOfLines(list: KnownList, { rows }: WorkbookList): Found {
  const open = openLines(list)
  const continued = continuedLines(rows, list.lines)
  const lines = continued.flatMap((at) => (at === undefined ? [] : list.lines[at]!))
  // A finished list proves nothing.
  if (open.length > 0 && open.every((line) => lines.includes(line))) return { list }
  const firmsOf = (some: readonly RegisterRow[]) => new Set(some.map(({ owner }) => comparable(owner))).size
  const isExtract =
    lines.length === rows.length &&
    firmsOf(rows) === 1 &&
    firmsOf(open) > 1 &&
    rows.every(({ status }) => status === 'open') &&
    lines.every((line) => open.includes(line))
  return { like: { list: list.id, lines: lines.length, ...(isExtract && { isExtract }) } }
}

const known = new WeakMap<readonly RegisterRow[], Set<string>>()

function textsOf(rows: readonly RegisterRow[]): Set<string> {
  const texts = known.get(rows) ?? new Set(rows.map(({ description }) => comparable(description)))
  known.set(rows, texts)
  return texts
}

/** The tables of a workbook, the oldest state of a list first: some people put the last meeting's sheet in front. */
export function inOrder({ path, date, lists = [] }: IndexedFile): WorkbookList[] {
  const pairs = lists.slice(1).map((list, at) => [lists[at]!, list] as const)
  const states = pairs.filter(([one, other]) => isSameName({ path, ...one }, { path, ...other }))
  const turned = states.filter(([one, other]) => isLater(one.sheet, other.sheet, date.slice(0, 10)))
  return turned.length * 2 > states.length ? lists.toReversed() : lists
}

/** By their days or months, else by their numbers: after week 52 comes week 1. */
function isLater(sheet: string, other: string, near: IsoDay): boolean {
  const [day, another] = [sheet, other].map((name) => {
    return workbookDate(name, 'day-first', near) || workbookDate(`1 ${name}`, 'day-first', near)
  })
  if (day && another) return day > another
  const [number, next] = [sheet, other].map((name) => Number(/\d+/.exec(name)?.[0] ?? 0))
  return number! > next! && number! - next! < 40
}

/** What a list's name tells of the place of its actions, where a list with the same columns is about another one. */
export function placeByName(list: KnownList, lists: readonly KnownList[]): string {
  // Who has read a copy is no place: "Réserves RDC_LT".
  const isSignedHere = ({ path }: ListFile) => list.files.some((file) => signatureIn(path, file.path))
  const here = list.files.findLast((file) => !isSignedHere(file)) ?? list.files.at(-1)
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
