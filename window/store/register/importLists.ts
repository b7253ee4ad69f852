import { applyDateConvention } from '../../../core/workbook/workbookDates.ts'
import type { DateConvention, IndexedFile, WorkbookList } from '../../../core/intakeRecords.ts'
import { pendingCommitments } from '../../../core/register/pendingCommitments.ts'
import type { ActionEntry, Commitment } from '../../../core/siteRecords.ts'
import { type KnownList, LIST_ID, type ListFile, type ListLine } from '../../../core/siteState.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { isRegisterWorkbook } from '../../../core/worksheets/quotedPassages.ts'
import { asFound, inOrder, listOf } from '../../../core/workbook/knownLists.ts'
import { isNextFile, isSheetOfStates } from '../../../core/workbook/listNames.ts'
import {
  bySaved,
  changesSince,
  goneLines,
  heldWorkbooks,
  orderOf,
  standingLines,
  withoutFiles,
  withState,
} from '../../../core/workbook/listVersions.ts'
import { continuedLines } from '../../../core/workbook/continuedLines.ts'
import { signsOf, stateSavedAgain } from '../../../core/workbook/typedSince.ts'
import { bridge } from '../bridge.ts'
import { withFound } from '../pieces/keepCommitments.ts'
import { stakeholdersOf } from './changeStakeholders.ts'
import { currentLanguage, t } from '../interfaceLanguage.ts'
import { remindersOf } from '../mail/reminderDelivery.ts'
import { context, registerCtx, retiredOf } from '../siteContext.ts'
import { type DeskState, edit, getState, set } from '../state.ts'
import { closeAction } from './changeActions.ts'
import {
  bringLines,
  comeAgain,
  followNewest,
  isUntouched,
  listWith,
  momentOf,
  namePlaces,
  put,
} from './actionsFromLists.ts'
import {
  findOlderActions,
  endOlderLines,
  forgetOlderLines,
  hasOlderActions,
  isReadAnew,
  olderConvention,
} from './findOlderActions.ts'
import { followLists } from './followLists.ts'
import { fileOf, tellDismissed, tellLeftOut } from './tellLeftOut.ts'

// The lists of the folder's workbooks, and which of them are in the register. What says what is to be done comes in by
// itself; one click takes a list in or out, and the user's word holds for its next copies.

/** What a workbook has brought. */
export interface Taken {
  /** So many actions. */
  added: number
  /** What it says to be done. */
  commitments: Commitment[]
  /** The actions that have another day or another firm, since it says so. */
  followed: string[]
}
const NOTHING: Taken = { added: 0, commitments: [], followed: [] }

/** So many lines are kept of what is surely no list of actions. Its file has the others. */
const KEPT_LINES = 100

/** Takes over a workbook that arrives. Part of a write. */
export function takeWorkbook(state: DeskState, file: IndexedFile, whileReading = false): Taken {
  // Another program has it open just now.
  if (file.error) return NOTHING
  const found = inOrder(file)
  const sheets = new Set(found.map(({ sheet }) => sheet))
  filesGone(state, ({ path, sheet }) => path === file.path && sheet !== '' && !sheets.has(sheet))
  const lists = state.folderLists
  const before = new Map(lists.map((list) => [list.id, list]))
  const read = new Map<string, ListFile>()
  for (const table of found) takeTable(state, file, table, before, read)
  for (const headings of new Set(found.map((table) => table.headings))) namePlaces(state, headings)
  tellLeftOut(state, file, lists)
  // Its sheets may be states of one list: what it says is what they say together.
  const taken = enter(state, file, [...read.keys()], before, whileReading)
  // All sheets of a workbook are read at once, but the other files of a folder come one by one.
  if (!whileReading && !isReadAnew(state)) settle(state, (list) => !before.has(list.id))
  return taken
}

/** Files, or sheets of one, are not there any more. Part of a write. */
export function filesGone(state: Pick<DeskState, 'folderLists'>, isGone: (file: ListFile) => boolean): void {
  if (!state.folderLists.some(({ files }) => files.some(isGone))) return
  state.folderLists = state.folderLists.map((list) => withoutFiles(list, isGone))
}

/** Workbooks have left the dossier. What they told to be done is told by the next ones of their lists. Part of a write. */
export function workbooksGone(state: DeskState, paths: ReadonlySet<string>): void {
  const isGone = ({ path }: ListFile) => paths.has(path)
  const left = state.folderLists.filter(
    (list) => isEntered(list) && list.files.some(isGone) && !list.files.every(isGone),
  )
  filesGone(state, isGone)
  for (const { id } of left) {
    const list = listWith(state, id)!
    const { path, savedAt } = list.files.at(-1)!
    propose(state, path, closingsOf(state, [id], { date: savedAt.slice(0, 16) }))
  }
}

/** Adds a table to the list of which it is a state. `read` tells which lists this workbook has been a state of so far. */
function takeTable(
  state: DeskState,
  file: IndexedFile,
  table: WorkbookList,
  before: ReadonlyMap<string, KnownList>,
  read: Map<string, ListFile>,
): void {
  const here: ListFile = { path: file.path, sheet: table.sheet, savedAt: orderOf(file) }
  const { list: known, like } = listOf(state.folderLists, table, here, file)
  const found = known ? { ...asFound(known, table), ...(like && { like }) } : newList(state, table, like)
  const convention = table.dates && (found.convention ?? conventionOf(state, file.path, table))
  const older = { ...found, ...(convention && { convention }) }
  const earlier = read.get(older.id)
  // "CR 12" is what "CR 11" has become; "En cours" and "Soldées" stand side by side.
  const isNext = earlier && ![earlier, here].some(({ sheet }) => isSheetOfStates(sheet))
  if (earlier) here.savedAt = isNext ? `${earlier.savedAt}+` : earlier.savedAt
  const last = before.get(older.id)
  const isBeside = earlier !== undefined && !isNext
  const rows = last ? stateSavedAgain(last, table, file.path, file.lists!, isBeside) : table.rows
  if (!rows) return
  if (table.kind !== 'other') here.said = signsOf(table.rows)
  const lines = new Set(last?.lines)
  const now = withState(older, { ...table, rows }, here, (line) => !isNext && !lines.has(line))
  read.set(older.id, here)
  const askedAt = known?.dates?.askedAt ?? new Date().toISOString()
  const list = {
    ...{ ...now, headings: table.headings },
    ...(table.columns && { columns: table.columns }),
    ...(now.dates && { dates: { ...now.dates, askedAt } }),
  }
  if (!list.isIn && list.kind === 'other') {
    const { more: _, ...kept } = list
    const standing = standingLines(list)
    const more = standing.length - KEPT_LINES
    put(state, { ...kept, lines: standing.slice(0, KEPT_LINES), ...(more > 0 && { more }) })
  } else {
    put(state, table.isExport ? recognised(state, list) : list)
  }
}

/** How the user has said that a workbook writes its dates, of another sheet or to an earlier version. */
function conventionOf(
  { folderLists, actions }: DeskState,
  path: string,
  { rows }: WorkbookList,
): DateConvention | undefined {
  const beside = folderLists.find(({ convention, files }) => convention && files.some((file) => file.path === path))
  return beside?.convention ?? olderConvention(actions, rows)
}

/** Whether the register takes what a list says. */
function isEntered({ isIn, dates, isExport }: KnownList): boolean {
  return isIn && !dates && !isExport
}

/** Brings what the lists of a workbook say by now into the register. */
function enter(
  state: DeskState,
  file: IndexedFile,
  read: readonly string[],
  before: ReadonlyMap<string, KnownList>,
  whileReading: boolean,
): Taken {
  const ids = read.filter((id) => isEntered(listWith(state, id)!))
  if (ids.length === 0 || isReadAnew(state)) return NOTHING
  if (hasOlderActions(state)) findOlderActions(state, ids)
  for (const id of ids) {
    const [list, older] = [listWith(state, id)!, before.get(id)]
    if (list.fresh) followNewest(state, id)
    if (older && !list.fresh) {
      const last = older.files.findLast(({ path }) => path === file.path || isNextFile(file.path, [path]))
      const { back, gone } = changesSince(older, list, (last ?? older.files.at(-1))?.savedAt ?? '')
      withdrawClosings(state, list, back)
      comeAgain(state, id, back)
      if (isOwnWorkbook(file, older)) noteGone(state, id, gone)
    } else if (!whileReading) {
      noteGone(state, id, goneLines(list))
    }
  }
  const added = bringLines(state, ids, file.name)
  const saved = { name: file.name, at: momentOf(state, file.savedAt ?? file.date) }
  // An older state that is read again says nothing new.
  const newest = ids.filter((id) => listWith(state, id)!.files.at(-1)!.path === file.path)
  const isOwn = new Map(newest.map((id) => [id, isOwnWorkbook(file, before.get(id))]))
  return { added, commitments: closingsOf(state, ids, file), followed: followLists(state, isOwn, saved) }
}

/** Whether a workbook is a list's own, saved anew, or the next one of its name. */
function isOwnWorkbook(file: IndexedFile, before?: KnownList): boolean {
  // A file that is read again has no say in whose next one it is.
  const others = before?.files.filter(({ path, savedAt }) => path !== file.path || !savedAt.startsWith(orderOf(file)))
  const paths = others?.map(({ path }) => path) ?? []
  return paths.length === 0 || isNextFile(file.path, paths)
}

function newList(state: DeskState, { headings, kind, isExport }: WorkbookList, like: KnownList['like']): KnownList {
  const number = Math.max(0, ...state.folderLists.map(({ id }) => Number(id.slice(LIST_ID.length)))) + 1
  // What an earlier version was told of such a list.
  const told = state.folderLists.find((list) => list.answered && list.files.length === 0 && list.headings === headings)
  const isOurs = isExport && state.actions.length > 0
  const isIn = told?.isIn ?? (kind === 'actions' && !like && !isOurs)
  return {
    ...{ id: `${LIST_ID}${number}`, files: [], headings, kind, lines: [], isIn, fresh: true },
    ...(told && { answered: true }),
    ...(isOurs && { isExport }),
    ...(like && { like }),
  }
}

/** The register's own export brings back nothing that it holds or has held, under whatever number that stands. */
function recognised({ actions, folderLists }: DeskState, list: KnownList): KnownList {
  const given = [...actions, ...retiredOf({ folderLists })]
  const plain = (line: Pick<ListLine, 'description' | 'owner'>) => ({ ...line, ref: '', place: '' })
  const open = list.lines.filter(({ action }) => !action)
  const same = continuedLines(open.map(plain), given.map(plain), { reworded: false })
  const known = new Map(open.flatMap((line, at) => (same[at] === undefined ? [] : [[line, given[same[at]]!.ref]])))
  return {
    ...list,
    lines: list.lines.map((line) => ({ ...line, ...(known.has(line) && { action: known.get(line)! }) })),
  }
}

function noteGone(state: DeskState, id: string, gone: readonly ListLine[]): void {
  const list = listWith(state, id)!
  const isGone = new Set(gone)
  put(state, { ...list, lines: list.lines.map((line) => (isGone.has(line) ? { ...line, isGone: true } : line)) })
}

/**
 * What some lists have as done, or no longer have, waits for the user like any promise, if it is still open here. It is told
 * once, unless the workbook that told it is gone.
 */
function closingsOf(
  { actions, pieces, folderLists }: DeskState,
  ids: readonly string[],
  { date, savedAt = date }: Pick<IndexedFile, 'date' | 'savedAt'>,
): Commitment[] {
  const open = new Set(actions.flatMap(({ ref, status }) => (status === 'open' ? ref : [])))
  const lists = folderLists.filter(({ id }) => ids.includes(id))
  const over = lists.flatMap(({ lines }) =>
    lines.filter(({ action = '', status, isGone }) => (isGone || status === 'closed') && open.has(action)),
  )
  if (over.length === 0) return []
  const paths = new Set(lists.flatMap(({ files }) => files.map(({ path }) => path)))
  const theirs = pieces.flatMap(({ href = '', commitments = [] }) => (paths.has(href) ? commitments : []))
  const told = new Set(theirs.flatMap((one) => (one.disposition === 'close-action' ? one.actionRef : [])))
  const isGone = t('store.reason.goneFromList')
  return over.flatMap(({ action, owner, tradeCode, statusCell = t('labels.actionStatus.closed'), ...line }) => {
    if (told.has(action)) return []
    const said = { disposition: 'close-action' as const, actionRef: action!, owner, tradeCode, saidAt: savedAt }
    return line.isGone ? { ...said, description: isGone, isGone: true } : { ...said, description: statusCell }
  })
}

/** What a workbook says to be done is a promise of its piece. Part of a write. */
export function propose(state: DeskState, path: string, commitments: Commitment[]): void {
  if (commitments.length === 0) return
  state.pieces = state.pieces.map((piece) => (piece.href === path ? withFound(state, piece, commitments) : piece))
}

/** What a list has open again is not done, whatever its earlier file said. Part of a write. */
function withdrawClosings(state: DeskState, { files }: KnownList, reopened: ListLine[]): void {
  if (reopened.length === 0) return
  const [paths, refs] = [new Set(files.map(({ path }) => path)), new Set(reopened.map(({ action }) => action))]
  const isWithdrawn = ({ disposition, actionRef }: Commitment) => disposition === 'close-action' && refs.has(actionRef)
  state.pieces = state.pieces.map((piece) => {
    if (!paths.has(piece.href ?? '') || !piece.commitments?.some(isWithdrawn)) return piece
    return { ...piece, commitments: piece.commitments.filter((one) => !isWithdrawn(one)) }
  })
}

/** The folder has been read: what its lists say from now on is news. Part of a write. */
export function settleLists(state: DeskState): void {
  const isOlder = hasOlderActions(state)
  if (isOlder) {
    findOlderActions(
      state,
      state.folderLists.flatMap(({ id, fresh }) => (fresh ? id : [])),
    )
    endOlderLines(state)
  }
  for (const { id } of state.folderLists.filter((list) => list.fresh && list.files.length > 0 && isEntered(list))) {
    if (isOlder) bringLines(state, [id], fileOf(listWith(state, id)!))
    noteGone(state, id, goneLines(listWith(state, id)!))
    const list = listWith(state, id)!
    const { path, savedAt } = list.files.at(-1)!
    propose(state, path, closingsOf(state, [id], { date: savedAt.slice(0, 16) }))
  }
  if (isOlder) forgetOlderLines(state)
  settle(state, () => true)
  // What an earlier version was told holds for the lists that lay in the folder.
  const isTold = ({ files, lines, answered }: KnownList) => answered && files.length + lines.length === 0
  if (state.folderLists.some(isTold)) state.folderLists = state.folderLists.filter((list) => !isTold(list))
}

function settle(state: DeskState, isOver: (list: KnownList) => boolean): void {
  const isFresh = (list: KnownList) => list.fresh && isOver(list)
  if (!state.folderLists.some(isFresh)) return
  state.folderLists = state.folderLists.map((list) => {
    const { fresh: _, ...settled } = list
    return isFresh(list) ? settled : list
  })
}

/** The user brings a list into the register. Answers how many actions came. */
export async function bringIn(id: string): Promise<number> {
  const { site, folderLists } = getState()
  const list = folderLists.find((one) => one.id === id)
  const path = list?.more && list.files.at(-1)?.path
  const [file] = path ? await bridge().readFiles(site.id, [path]) : []
  if (getState().site.id !== site.id) return 0
  return edit((state) => bring(state, id, file)) ?? 0
}

function bring(state: DeskState, id: string, file?: IndexedFile): number {
  const list = listWith(state, id)
  if (!list || (list.isIn && !list.isExport)) return 0
  const { removed = [], more: _, ...kept } = list
  put(state, { ...kept, isIn: true, answered: true })
  namePlaces(state, list.headings)
  const added = file && !file.error ? takeWorkbook(state, file).added : bringBack(state, id, removed)
  retell(state, id)
  return added
}

/** What went with a list comes as it was, and then what the list has held since. */
function bringBack(state: DeskState, id: string, removed: ActionEntry[]): number {
  const list = listWith(state, id)!
  if (list.dates) return 0
  const taken = new Set(state.actions.map(({ ref }) => ref))
  // Their firms went with them.
  const inCharge = stakeholdersOf(state, removed)
  const back = removed
    .filter(({ ref }) => !taken.has(ref))
    .map(({ stakeholderId: _, ...action }) => {
      const stakeholderId = inCharge(action)?.id
      return { ...action, ...(stakeholderId && { stakeholderId }) }
    })
  state.actions = [...state.actions, ...back]
  followNewest(state, id)
  findOlderActions(state, [id])
  return back.length + bringLines(state, [id], fileOf(list))
}

/** The dossier keeps of a workbook that is in the register its references alone. Part of a write. */
function retell(state: DeskState, id: string): void {
  const paths = new Set(listWith(state, id)?.files.map(({ path }) => path))
  state.pieces = state.pieces.map((piece) => {
    const text = paths.has(piece.href ?? '') && registerText(state, { path: piece.href! })
    if (!text || text === piece.text) return piece
    // What a model found in the text of a list was no promise.
    return { ...piece, text, ...(!isRegisterWorkbook(piece) && { commitments: [] }) }
  })
}

/** The user says that a list is a copy of the one that it is so like: only its new lines come in. */
export function joinLike(id: string): number {
  const added = edit((state) => {
    const list = listWith(state, id)
    const target = list?.like && listWith(state, list.like.list)
    if (!list || !target) return 0
    const file = list.files.at(-1)!
    const joined = withState(target, { rows: standingLines(list) }, file)
    state.folderLists = state.folderLists.filter((one) => one !== list)
    put(state, { ...joined, files: joined.files.concat(list.files.slice(0, -1)).toSorted(bySaved) })
    findOlderActions(state, [joined.id])
    const count = joined.isIn && !joined.dates ? bringLines(state, [joined.id], fileOf(list)) : 0
    if (isEntered(joined)) {
      const at = momentOf(state, file.savedAt.slice(0, 16))
      followLists(state, new Map([[joined.id, true]]), { name: fileOf(list), at })
    }
    retell(state, joined.id)
    const piece = state.pieces.find(({ href }) => href === file.path)
    if (piece) propose(state, file.path, closingsOf(state, [joined.id], { date: piece.date }))
    return count
  })
  return added ?? 0
}

/** The user says how a workbook writes its dates, or leaves it out. Answers how many actions came. */
export function resolveHeldRegister(id: string, convention: DateConvention | null): number {
  const added = edit((state) => {
    const lists = heldWorkbooks(state.folderLists).find((some) => some.some((list) => list.id === id))
    if (!lists) return 0
    for (const { dates: _, ...list } of lists) {
      const savedOn = list.files.at(-1)!.savedAt.slice(0, 10)
      const lines = convention ? applyDateConvention(list.lines, convention, savedOn) : list.lines
      put(state, { ...list, lines, ...(convention && { convention }), isIn: convention !== null, answered: true })
    }
    const [ids, file] = [lists.map((list) => list.id), fileOf(lists[0]!)]
    if (convention) findOlderActions(state, ids)
    else tellDismissed(state, file)
    const count = convention ? bringLines(state, ids, file) : 0
    for (const one of ids) retell(state, one)
    return count
  })
  return added ?? 0
}

/** The user agrees to close what a list's files say to be done, or what they no longer have. */
export function closeAsListed(id: string, as: 'done' | 'gone' = 'done'): void {
  set((state) => {
    const list = listWith(state, id)
    const paths = new Set(list?.files.map(({ path }) => path))
    const refs = new Set(list?.lines.map(({ action }) => action))
    for (const { piece, commitment } of pendingCommitments(context(state))) {
      const { disposition, actionRef, description, isGone = false } = commitment
      if (!paths.has(piece.href ?? '') || disposition !== 'close-action' || !actionRef || !refs.has(actionRef)) continue
      if (isGone !== (as === 'gone')) continue
      closeAction(registerCtx(state), actionRef, `${description} (${piece.file})`)
      const answered = (one: Commitment) => (one === commitment ? { ...one, processed: true } : one)
      state.pieces = state.pieces.map((one) =>
        one.id === piece.id ? { ...one, commitments: one.commitments!.map(answered) } : one,
      )
    }
  })
}

/** The user wants nothing of a list that is asked about. */
export function leaveOut(id: string): void {
  set((state) => {
    const list = listWith(state, id)
    if (list) put(state, { ...list, answered: true })
  })
}

export interface TakenOut {
  removed: number
  /** The actions that stay, since somebody has dealt with them. */
  kept: string[]
}

/** The user takes a list out: its actions go, but for those that somebody has dealt with, or that another list holds too. */
export function takeOut(id: string): TakenOut | null {
  return edit((state) => {
    const list = listWith(state, id)
    if (!list?.isIn) return { removed: 0, kept: [] }
    const letters = remindersOf(state.worksheets).filter(({ sentAt }) => sentAt)
    const chased = new Set(letters.flatMap(({ refs }) => refs))
    const elsewhere = new Set(
      state.folderLists.flatMap((other) =>
        // An export holds whatever the register did.
        other.isIn && other !== list
          ? other.lines.flatMap(({ action, taken }) => (taken || !other.isExport ? (action ?? []) : []))
          : [],
      ),
    )
    const came = new Map(list.lines.flatMap(({ action, taken }) => (action && taken ? [[action, taken]] : [])))
    const { gone = [], stay = [] } = Object.groupBy(
      state.actions.filter(({ ref }) => came.has(ref)),
      (action) => {
        const isKept = elsewhere.has(action.ref) || chased.has(action.ref)
        return !isKept && isUntouched(action, came.get(action.ref)!) ? 'gone' : 'stay'
      },
    )
    state.actions = state.actions.filter((action) => !gone.includes(action))
    put(state, { ...list, isIn: false, answered: true, removed: [...(list.removed ?? []), ...gone] })
    namePlaces(state, list.headings, true)
    // Its files are read again, and say in the dossier what they say.
    const paths = new Set(list.files.map(({ path }) => path))
    state.pieces = state.pieces.map((piece) => {
      const { revision: _, ...unread } = piece
      return paths.has(piece.href ?? '') ? unread : piece
    })
    forgetFirms(
      state,
      gone,
      letters.map(({ company }) => company),
    )
    return { removed: gone.length, kept: stay.map(({ ref }) => ref) }
  })
}

/** Firms that only these actions named go with them, unless the user knows more of them. */
function forgetFirms(state: DeskState, gone: ActionEntry[], written: string[]): void {
  const left = new Set(gone.map(({ stakeholderId }) => stakeholderId))
  const busy = new Set(state.actions.map(({ stakeholderId }) => stakeholderId))
  state.stakeholders = state.stakeholders.filter(({ id, receives, contact, company, email }) => {
    const isKnown = receives || email || (contact && contact !== company) || written.includes(company)
    return !left.has(id) || busy.has(id) || isKnown
  })
}

/** What the dossier says of a workbook whose lists are in the register; nothing for another file. */
export function registerText(
  state: Pick<DeskState, 'folderLists'>,
  { path }: Pick<IndexedFile, 'path'>,
): string | undefined {
  const isHere = (list: KnownList) => list.files.some((file) => file.path === path)
  const lists = state.folderLists.filter((list) => (list.isIn || list.isExport) && isHere(list))
  const lines = lists.flatMap((list) => list.lines.filter(({ savedAt }) => savedAt === stateIn(list, path)))
  if (lines.length === 0) return undefined
  const count = lines.length
  const heading = wordingFor(currentLanguage()).register.workbookHeading
  if (lists.some(({ dates }) => dates)) return t('store.piece.registerHeld', { heading, count })
  if (lines.some(({ ref }) => ref)) {
    return t('store.piece.registerImported', {
      heading,
      count,
      refs: lines.flatMap(({ action }) => action ?? []).join(', '),
    })
  }
  return t(lines.some(({ refCell }) => refCell) ? 'store.piece.registerRenumbered' : 'store.piece.registerLines', {
    heading,
    count,
  })
}

/** When a file's own state of a list was saved. */
function stateIn({ files }: KnownList, path: string): string | undefined {
  return files.findLast((file) => file.path === path)?.savedAt
}

/** The action that a line of a workbook became, by what the line says. */
export function actionOfLine(
  { folderLists }: Pick<DeskState, 'folderLists'>,
  path: string,
  { actionRef = '', description, owner }: Commitment,
): string | undefined {
  const lines = folderLists.flatMap((list) => (list.files.some((file) => file.path === path) ? list.lines : []))
  const [at] = continuedLines([{ ref: actionRef, description, owner }], lines, { reworded: false })
  return at === undefined ? undefined : lines[at]!.action
}
