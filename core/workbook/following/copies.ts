// Copies of the folder's lists, which firms return and colleagues keep. They stay outside the register, and only what the
// lists themselves don't say is kept of them. What tells a copy by its name alone stands in copyNames.ts.

import type { RegisterRow } from '../../intakeRecords.ts'
import { continuedLines, type Line } from '../../register/continuedLines.ts'
import { areOfSeveralFirms, isUnassignedOwner } from '../../register/firmNames.ts'
import { comparable } from '../../search/withoutAccents.ts'
import { liesWithMail, liesWithReports } from '../../siteFolderNames.ts'
import { type KnownList, type ListFile, type ListLine, newIds } from '../../siteState.ts'
import { saysSentBack } from '../reading/doneWords.ts'
import { areApart, isState, listDefectsOfTwo, type NamedList, saysAllOf } from './comparedNames.ts'
import { isCalledAfterFirm, isCalledAfterMinutes, isForFirm } from './copyNames.ts'
import { placeOf } from './listPlaces.ts'
import { hasNews, sheetsOf, standingLines } from './listStates.ts'
import { datedRows, withFile } from './nextLines.ts'
import type { SavedTable } from './savedTables.ts'

/** The list of another workbook that some rows were copied from. They stand on one of these sheets, or on several. */
export function originalOf(
  lists: readonly KnownList[],
  rows: readonly RegisterRow[],
  here: Pick<NamedList, 'path'> & { sheets: readonly string[] },
): KnownList | undefined {
  const isMailed = liesWithMail(here.path)
  // The name of a firm is no place.
  const isExtract = isForFirm(here.path, rows)
  // The own list may be begun from the minutes of a meeting, before these are in the register. What a firm returns is none.
  const mayBeOwn = !liesWithReports(here.path) && !isCalledAfterFirm(here.path, rows)
  const others = lists.filter(({ files, copyOf, isExport, isIn, kind }) => {
    const file = files.at(-1)
    if (!file || copyOf || isExport || file.path === here.path || (kind === 'other' && !isIn)) return false
    const isOfOneWorld = liesWithMail(file.path) === isMailed || (!isMailed && isIn)
    const isOwn = !isIn && mayBeOwn && liesWithReports(file.path) && !isCalledAfterMinutes(here.path, file.path)
    const isOfOnePlace = here.sheets.some((sheet) => !areApart({ path: here.path, sheet }, file))
    return isOfOneWorld && !isOwn && isOfOnePlace && (isExtract || !listDefectsOfTwo(here.path, file.path))
  })
  // A folder may hold hundreds of lists, and a copy has kept most of its words.
  const texts = new Set(rows.map(({ description }) => comparable(description)))
  for (const [path, sheets] of Map.groupBy(others, pathOf)) {
    const isCalledSo = saysAllOf(here.path, path)
    const theirs = linesOf(sheets).filter(({ line }) => isCalledSo || texts.has(comparable(line.description)))
    const common = pairsOf(rows, theirs, { reworded: isCalledSo }).flatMap((pair) => pair?.list ?? [])
    // What the user has left out says nothing of a list that has more.
    const isOut = !sheets.some(({ isIn }) => isIn)
    const all = isOut ? Infinity : sheets.flatMap(standingLines).length
    const isPart = !isOut || isCalledSo || common.length === rows.length
    if (isPart && common.length * (isCalledSo ? 4 : 2) > Math.min(rows.length, all)) {
      const share = (list: KnownList) => common.filter((one) => one === list).length
      return sheets.toSorted((one, other) => share(other) - share(one))[0]
    }
  }
  return undefined
}

interface OwnLine {
  list: KnownList
  line: ListLine
}

export function linesOf(sheets: readonly KnownList[]): OwnLine[] {
  return sheets.flatMap((list) => list.lines.map((line) => ({ list, line })))
}

export function pathOf({ files }: KnownList): string {
  return files.at(-1)?.path ?? ''
}

/**
 * For each row the line of some lists that it is, done or not. "Cage A" is written beside the line, or is what its sheet is
 * called.
 */
export function pairsOf(
  rows: readonly Line[],
  own: readonly OwnLine[],
  how?: Parameters<typeof continuedLines>[2],
): (OwnLine | undefined)[] {
  const lines = own.map(({ line: { status: _, ...line }, list }) => ({ ...line, place: placeOf(list, line) }))
  return continuedLines(rows, lines, how).map((at) => own[at ?? -1])
}

/** The lists of the workbook that a copy was made of. */
export function originalsOf(lists: readonly KnownList[], { copyOf }: Pick<KnownList, 'copyOf'>): KnownList[] {
  const original = lists.find(({ id }) => id === copyOf)
  return original ? lists.filter((list) => !list.copyOf && pathOf(list) === pathOf(original)) : []
}

/** The lists, of which one goes on in the file of its copy: from now on that speaks for it, and the one before is a copy. */
export function goneOn(lists: readonly KnownList[], copy: KnownList): KnownList[] {
  const sheets = originalsOf(lists, copy)
  const [path, next] = [sheets[0]!, copy].map(pathOf)
  const ids = newIds(lists, sheets.length)
  const former = sheets.map(({ id, headings, kind, files }, at): KnownList => {
    const before = files.filter((file) => file.path === path)
    return { id: ids[at]!, files: before, headings, kind, lines: [], isIn: false, copyOf: id }
  })
  const now = lists.flatMap((list) => {
    if (list.copyOf) return pathOf(list) === next ? [] : list
    const last = list.files.at(-1)
    // Its older sheets say there what they said here.
    const files = list.files.map((file) => {
      return file.path === path ? { ...file, path: next!, ...(file === last && { said: '' }) } : file
    })
    // Who knows where it goes on keeps it.
    const { isFurther: _, ...kept } = list
    return sheets.includes(list) ? { ...kept, former: path!, files } : list
  })
  return [...now, ...former]
}

/** The lists, of which one has gone into another one. Its copies are from now on that one's. */
export function mergedInto(lists: readonly KnownList[], gone: KnownList, into: KnownList): KnownList[] {
  return lists.flatMap((list) => {
    if (list.id === gone.id) return []
    if (list.id === into.id) return into
    return list.copyOf === gone.id ? { ...list, copyOf: into.id } : list
  })
}

/** Whether a copy was saved before its list, and tells how that was then. What it lacks or has otherwise is no news. */
export function isOlderCopy(
  copy: KnownList,
  lists: readonly KnownList[],
  { path, savedAt }: ListFile,
  isOfFirstReading: boolean,
): boolean {
  const last = originalsOf(lists, copy)[0]?.files.at(-1)
  return last !== undefined && last.savedAt > savedAt && (isOfFirstReading || isState(path, last.path))
}

/** A copy as its file has it by now: what is new in it, and in no other copy of its list, and what it calls done. */
export function withCopiedLines(
  copy: KnownList,
  lists: readonly KnownList[],
  table: Pick<SavedTable, 'rows' | 'dates' | 'file'>,
): KnownList {
  const originals = originalsOf(lists, copy)
  const others = lists.filter(({ id, copyOf }) => id !== copy.id && originals.some((one) => one.id === copyOf))
  const ofSheet = originals.find((list) => sheetsOf(list).includes(table.file.sheet)) ?? {}
  const rows = datedRows(originals[0]!, table).map((row) => ({ ...row, place: placeOf(ofSheet, row) }))
  const pairs = pairsOf(rows, linesOf(originals), { anyFirm: true })
  const known = pairsOf(rows, linesOf([copy]))
  const told = pairsOf(rows, linesOf(others))
  const lines = rows.flatMap((row, at): ListLine | [] => {
    const line = pairs[at]?.line
    const before = (known[at] ?? told[at])?.line
    const isAsked = !known[at] && before && !before.action && !before.isOver
    const isNew = (row.status === 'open' && !isAsked) || before?.action
    const isNews = line ? row.status === 'closed' && line.status === 'open' : isNew
    if (!isNews) return []
    return { ...row, ...(before?.action && { action: before.action }), ...(before?.isOver && { isOver: true }) }
  })
  const isLater = ({ deadline, status }: ListLine, line?: ListLine) =>
    status === 'open' && line?.status === 'open' && line.deadline !== '' && deadline > line.deadline
  const { laterDays: _, isOfSeveralFirms: __, ...kept } = withFile(copy, table.file)
  const later = rows.filter((row, at) => isLater(row, pairs[at]?.line))
  // Whoever saves a copy again while the list rests may have gone on in it. Its sheets are read one after the other.
  const { savedAt = '' } = copy.files.at(-1) ?? {}
  const goesOn = savedAt < table.file.savedAt && originals.every(({ files }) => files.at(-1)!.savedAt < savedAt)
  return {
    ...{ ...kept, lines },
    ...(later.length > 0 && { laterDays: later.length }),
    ...(areOfSeveralFirms(later) && { isOfSeveralFirms: true as const }),
    ...(goesOn && { goesOn }),
  }
}

/**
 * Older states of a list may come late and all at once, out of an archive. The first of them had other lines; the newest one
 * tells of which list they are, and all of them are copies of that.
 */
export function withLateCopies(lists: readonly KnownList[]): KnownList[] {
  return lists.map((list) => {
    const last = list.files.at(-1)
    if (!list.fresh || !last || list.copyOf) return list
    // At a first opening, what lies with the reports tells of the lists that lie elsewhere.
    const isHeld = liesWithReports(last.path)
    const known = lists.filter((one) => !one.fresh || (isHeld && !liesWithReports(pathOf(one))))
    const rows = standingLines(list)
    const original = originalOf(known, rows, { path: last.path, sheets: sheetsOf(list) })
    if (!original) return list
    const copy = { ...list, copyOf: original.id, isIn: false, lines: [], files: list.files.slice(0, -1) }
    return withCopiedLines(copy, lists, { rows, file: last })
  })
}

/** The folder's lists, of which some may have been saved with a change. `before` are the lists as they were. */
export function withSettledCopies(lists: readonly KnownList[], before: readonly KnownList[]): KnownList[] {
  const news = new Set(lists.filter((list) => !list.copyOf && hasNews(list, before)))
  const isSaved = (copy: KnownList) => originalsOf(lists, copy).some((list) => news.has(list))
  return lists.map((list) => (news.size > 0 && isSaved(list) ? withoutSaidLines(list, lists) : list))
}

/** A copy of lists that have been saved with a change: what they say by now themselves, it no longer does. */
function withoutSaidLines(copy: KnownList, lists: readonly KnownList[]): KnownList {
  const { laterDays: _, isOfSeveralFirms: __, goesOn: ___, ...kept } = copy
  // Most copies say nothing that their list doesn't.
  if (copy.lines.length === 0) return kept
  const pairs = pairsOf(copy.lines, linesOf(originalsOf(lists, copy)), { anyFirm: true })
  return { ...kept, lines: copy.lines.filter((_line, at) => !pairs[at]) }
}

/** What a copy calls done, and the actions that it means, unless the list itself says that they were sent back. */
export function doneInCopy(copy: KnownList, lists: readonly KnownList[]): ListLine[] {
  const own = linesOf(originalsOf(lists, copy))
  const ticked = copy.lines.filter(({ status }) => status === 'closed')
  // "Transmettre le DOE" is asked of every firm. Without a name, nobody can tell whose is done.
  const unnamed = ticked.filter(({ owner }) => isUnassignedOwner(owner))
  const alike = [...Map.groupBy(unnamed, ({ description, place }) => `${comparable(description)}\n${place}`).values()]
  const asked = alike.map(([line]) => line!)
  const others = pairsOf([...asked, ...asked], own, { reworded: false }).slice(asked.length)
  const doubtful = new Set(alike.filter((_lines, at) => others[at]).flat())
  const done = ticked.filter((line) => !doubtful.has(line))
  const pairs = pairsOf(done, own)
  return done.flatMap((line, at) => {
    const original = pairs[at]?.line
    const action = line.action ?? original?.action
    return action && !saysSentBack(original?.statusCell ?? '') ? { ...line, action } : []
  })
}

/** What the user is asked about the copies of a list, all at once. */
export interface CopiesAsked {
  original: KnownList
  copies: KnownList[]
  /** In which the list would go on. */
  next: KnownList
  /** Which no file of the list has ever had. */
  lines: ListLine[]
  laterDays: number
  /** The list has probably gone on there. */
  isProbable: boolean
}

export function askedCopies(lists: readonly KnownList[]): CopiesAsked[] {
  const copies = lists.filter(
    (list) => list.copyOf && list.files.length > 0 && originalsOf(lists, list).some(({ isIn }) => isIn),
  )
  const groups = Map.groupBy(copies, (copy) => pathOf(originalsOf(lists, copy)[0]!))
  return Array.from(groups, ([path, all]) => {
    const isDated = (copy: KnownList) => isState(pathOf(copy), path)
    const hasDays = (copy: KnownList) => copy.laterDays && (copy.isOfSeveralFirms || isDated(copy))
    const asking = all.filter((copy) => newLines(copy).length > 0 || copy.goesOn || hasDays(copy))
    const bySaved = all.toSorted((one, other) => (one.files.at(-1)!.savedAt < other.files.at(-1)!.savedAt ? -1 : 1))
    // What is new in an older one may stand in the newest, too.
    const next =
      bySaved.findLast(({ goesOn }) => goesOn) ??
      bySaved.findLast((copy) => (asking.some(isDated) ? isDated(copy) : asking.includes(copy)))
    return {
      original: originalsOf(lists, all[0]!)[0]!,
      copies: asking,
      next: next!,
      lines: asking.flatMap(newLines),
      laterDays: next?.laterDays ?? 0,
      isProbable: Boolean(next?.goesOn) || (next !== undefined && isDated(next) && all.filter(isDated).length > 1),
    }
  }).filter(({ copies: some }) => some.length > 0)
}

function newLines({ lines }: KnownList): ListLine[] {
  return lines.filter(({ status, action, isOver }) => status === 'open' && !action && !isOver)
}
