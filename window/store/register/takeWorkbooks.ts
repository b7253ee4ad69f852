import type { FileSource, IndexedFile } from '../../../core/intakeRecords.ts'
import { continuedLines } from '../../../core/register/continuedLines.ts'
import type { Commitment } from '../../../core/siteRecords.ts'
import type { KnownList, ListFile, ListLine } from '../../../core/siteState.ts'
import { pathOf, withLateCopies } from '../../../core/workbook/following/copies.ts'
import { withWorkbook } from '../../../core/workbook/following/followedLists.ts'
import { hasNews, isHeld, standingLines } from '../../../core/workbook/following/listStates.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { currentLanguage, t } from '../interfaceLanguage.ts'
import { retiredOf } from '../siteContext.ts'
import type { DeskState } from '../state.ts'
import { bringLines, comeAgain, listWith, momentOf, namePlaces } from './actionsFromLists.ts'
import { findOlderActions, isReadAnew, withOlderConvention } from './findOlderActions.ts'
import { followLists } from './followLists.ts'
import { markFurther } from './furtherLists.ts'
import { closingsOf, propose, withdrawClosings } from './proposeClosings.ts'
import { fileOf, tellLeftOut } from './tellLeftOut.ts'
import { isRegisterWorkbook } from '../../../core/worksheets/quotedPassages.ts'

// What the folder's workbooks bring into the register. Which of them speaks for a list is told in core/workbook/following/;
// what the user says of lists is in chooseLists.ts.

/** What workbooks have brought. */
interface Taken {
  /** So many actions. */
  added: number
  /** What each of them says to be done, by its path. */
  closings: Map<string, Commitment[]>
  /** The actions that have another day or another firm, since it says so. */
  followed: string[]
}

/** Takes over a workbook that arrives. With a source, others may come with it, and `settleLists` ends the write. */
export function takeWorkbook(state: DeskState, file: IndexedFile, source?: FileSource): Taken {
  const taken: Taken = { added: 0, closings: new Map(), followed: [] }
  // Another program has it open just now.
  if (file.error) return taken
  const before = state.folderLists
  const read = withOlderConvention(state, file)
  const register = [...state.actions, ...retiredOf(state)]
  const isOfFirstReading = source === 'indexing' && !state.lastIndexing
  const now = withWorkbook(before, read, { register, isOfFirstReading, isAmongOthers: source !== undefined })
  const askedAt = new Date().toISOString()
  state.folderLists = now.map((list) => (list.dates ? { ...list, dates: { askedAt, ...list.dates } } : list))
  markFurther(state, { folderLists: before, actions: state.actions })
  const news = state.folderLists.filter((list) => hasNews(list, before))
  if (news.length === 0) return taken
  for (const headings of new Set(news.map((list) => list.headings))) namePlaces(state, headings)
  tellLeftOut(
    state,
    file,
    news.filter(({ files }) => files.at(-1)?.path === file.path),
  )
  return enter(
    state,
    file,
    news.filter(({ fresh }) => !fresh).map(({ id }) => id),
  )
}

/** Whether the register takes what a list says. */
function isEntered({ isIn, dates, isExport }: KnownList): boolean {
  return isIn && !dates && !isExport
}

/** Brings what some lists of a workbook say by now into the register. Part of a write. */
export function enter(
  state: DeskState,
  file: Pick<IndexedFile, 'path' | 'name' | 'date' | 'savedAt'>,
  ids: string[],
): Taken {
  if (isReadAnew(state)) return { added: 0, closings: new Map(), followed: [] }
  const lists = () => ids.map((id) => listWith(state, id)!)
  const entered = lists().flatMap((list) => (isEntered(list) ? list.id : []))
  const dated = findOlderActions(state, ids)
  withdrawClosings(state, lists().filter(isEntered))
  for (const id of entered) comeAgain(state, id)
  const added = bringLines(state, entered, file.name)
  const saved = { name: file.name, at: momentOf(state, file.savedAt ?? file.date) }
  const followed = [...dated, ...followLists(state, entered, saved)]
  const telling = lists().filter((list) => isEntered(list) || list.copyOf)
  return { added, followed, closings: new Map([[file.path, closingsOf(state, telling, file)]]) }
}

/** The folder's workbooks have been read: what is new among them enters, each in its newest state. Part of a write. */
export function settleLists(state: DeskState): Taken {
  const taken: Taken = { added: 0, closings: new Map(), followed: [] }
  if (isReadAnew(state) || !state.folderLists.some((list) => list.fresh && list.files.length > 0)) return taken
  state.folderLists = withLateCopies(state.folderLists)
  const fresh = state.folderLists.filter((list) => list.fresh && list.files.length > 0)
  const before = { folderLists: state.folderLists, actions: state.actions }
  taken.followed = findOlderActions(
    state,
    fresh.map(({ id }) => id),
  )
  // What an earlier version was told held for the lists that lay in the folder.
  state.folderLists = state.folderLists.flatMap(({ fresh: _, ...list }) => (list.files.length > 0 ? list : []))
  markFurther(state, before)
  // Mails and reports mean the numbers that a workbook has always borne. Copies are compared with what is there.
  const rank = ({ copyOf, lines }: KnownList) => (copyOf ? 2 : lines.some(({ ref }) => ref) ? 0 : 1)
  for (const lists of Map.groupBy(
    fresh.toSorted((one, other) => rank(one) - rank(other)),
    pathOf,
  ).values()) {
    const { path, savedAt } = lists[0]!.files.at(-1)!
    const ids = lists.map(({ id }) => id)
    const { added, followed, closings } = enter(state, { path, name: fileOf(lists[0]!), date: savedAt }, ids)
    taken.added += added
    taken.followed.push(...followed)
    for (const [of, some] of closings) taken.closings.set(of, some)
    retell(state, ids)
  }
  return taken
}

/** Workbooks have left the dossier. What they told to be done is told by the next ones of their lists. Part of a write. */
export function workbooksGone(state: DeskState, paths: ReadonlySet<string>): void {
  const isGone = ({ path }: ListFile) => paths.has(path)
  if (!state.folderLists.some(({ files }) => files.some(isGone))) return
  const left = new Set(state.folderLists.flatMap(({ id, files }) => (files.slice(-1).some(isGone) ? id : [])))
  state.folderLists = state.folderLists.flatMap((list) => {
    const files = list.files.filter((file) => !isGone(file))
    // While nobody watched, its list may have got this name.
    const goesOn = list.laterDays && left.has(list.copyOf ?? '')
    if (files.length > 0 || list.files.length === 0) return { ...list, files, ...(goesOn && { goesOn }) }
    // What is in the register keeps the name of its last file.
    return list.lines.some(({ action }) => action) ? { ...list, files: list.files.slice(-1) } : []
  })
  const ids = new Set(state.folderLists.map(({ id }) => id))
  const alone = state.folderLists.filter(({ copyOf }) => copyOf && !ids.has(copyOf))
  state.folderLists = state.folderLists.filter((list) => !alone.includes(list))
  forgetReading(state, alone)
  for (const list of state.folderLists.filter(isEntered)) {
    const { path, savedAt } = list.files.at(-1)!
    // It may only have got another name, and the user is asked about that.
    const next = paths.has(path) && state.folderLists.find(({ copyOf }) => copyOf === list.id)?.files.at(-1)
    propose(state, next ? next.path : path, closingsOf(state, [list], { date: savedAt }))
  }
}

/** The files of some lists are read again at the next pass, and say in the dossier what they say. Part of a write. */
export function forgetReading(state: DeskState, lists: readonly KnownList[]): void {
  const paths = new Set(lists.flatMap(({ files }) => files.map(({ path }) => path)))
  if (paths.size === 0) return
  state.pieces = state.pieces.map((piece) => {
    const { revision: _, ...unread } = piece
    return paths.has(piece.href ?? '') ? unread : piece
  })
}

/** The dossier keeps of a workbook that is in the register its references alone. Part of a write. */
export function retell(state: DeskState, ids: readonly string[]): void {
  const lists = state.folderLists.filter(({ id }) => ids.includes(id))
  const paths = new Set(lists.flatMap(({ files }) => files.map(({ path }) => path)))
  state.pieces = state.pieces.map((piece) => {
    const text = paths.has(piece.href ?? '') && registerText(state, { path: piece.href! })
    if (!text || text === piece.text) return piece
    // What a model found in the text of a list was no promise.
    return { ...piece, text, ...(!isRegisterWorkbook(piece) && { commitments: [] }) }
  })
}

/** What the dossier says of a workbook whose lists are in the register, and of its copies; nothing for another file. */
export function registerText(
  { folderLists }: Pick<DeskState, 'folderLists'>,
  { path }: Pick<IndexedFile, 'path'>,
): string | undefined {
  const heading = wordingFor(currentLanguage()).register.workbookHeading
  const here = folderLists.filter(({ files }) => files.some((file) => file.path === path))
  const lists = here.filter((list) => list.isIn && list.files.at(-1)!.path === path)
  const lines = lists.flatMap(standingLines)
  const count = lines.length
  if (count === 0) {
    if (here.some(({ isExport }) => isExport)) return t('store.piece.registerExport', { heading })
    const older = here.find(({ isIn }) => isIn)
    const original = older ?? folderLists.find(({ id, isIn }) => isIn && here.some(({ copyOf }) => copyOf === id))
    return original && t('store.piece.registerCopy', { heading, name: fileOf(original) })
  }
  if (lists.some(isHeld)) return t('store.piece.registerHeld', { heading, count })
  if (lines.some(({ ref }) => ref)) {
    const refs = lines.flatMap(({ action }) => action ?? []).join(', ')
    return t('store.piece.registerImported', { heading, count, refs })
  }
  const isNumbered = lines.some(({ refCell }) => refCell)
  return t(isNumbered ? 'store.piece.registerRenumbered' : 'store.piece.registerLines', { heading, count })
}

/** The line of a workbook that says this. Once its list has gone on in another file, only that one speaks. */
export function lineThatSays(
  { folderLists }: Pick<DeskState, 'folderLists'>,
  path: string,
  { actionRef = '', description, owner }: Commitment,
): ListLine | undefined {
  const lines = folderLists.flatMap((list) => (list.files.at(-1)?.path === path ? list.lines : []))
  const [at] = continuedLines([{ ref: actionRef, description, owner }], lines, { reworded: false })
  return at === undefined ? undefined : lines[at]
}
