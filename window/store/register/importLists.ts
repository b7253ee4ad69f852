import type { DateConvention, IndexedFile, WorkbookList } from '../../../core/intakeRecords.ts'
import type { Commitment } from '../../../core/siteRecords.ts'
import { type KnownList, LIST_ID, type ListFile, type ListLine } from '../../../core/siteState.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { type FileRole, isBeside, roleOf, sharedOut } from '../../../core/workbook/following/answeredCopies.ts'
import { asFound, inOrder, listOf } from '../../../core/workbook/following/knownLists.ts'
import { isNextFile, isSameName, isSheetOfStates } from '../../../core/workbook/following/listNames.ts'
import {
  changesSince,
  goneLines,
  orderOf,
  standingLines,
  withAnswersAside,
  withLinesBeside,
  withoutFiles,
  withState,
  withTyped,
} from '../../../core/workbook/following/listVersions.ts'
import { continuedLines, isCopy } from '../../../core/register/continuedLines.ts'
import { newsIn, signsOf } from '../../../core/workbook/following/lineSigns.ts'
import { typedBeside } from '../../../core/workbook/following/typedSince.ts'
import { applyDateConvention } from '../../../core/workbook/reading/workbookDates.ts'
import { withFound } from '../pieces/keepCommitments.ts'
import { currentLanguage, t } from '../interfaceLanguage.ts'
import { retiredOf } from '../siteContext.ts'
import type { DeskState } from '../state.ts'
import { bringLines, comeAgain, followNewest, listWith, momentOf, namePlaces, put } from './actionsFromLists.ts'
import {
  findOlderActions,
  endOlderLines,
  forgetOlderLines,
  hasOlderActions,
  isReadAnew,
  olderConvention,
} from './findOlderActions.ts'
import { followLists } from './followLists.ts'
import { fileOf, tellLeftOut } from './tellLeftOut.ts'

// What the folder's workbooks bring: a list that says what is to be done comes into the register by itself. What the user
// says of lists is in chooseLists.ts.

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
  // Answers that were read before the list itself are answers still.
  const lists = state.folderLists.map((list) => withAnswersAside(list, file))
  state.folderLists = lists
  const before = new Map(lists.map((list) => [list.id, list]))
  const read = new Map<string, ListFile>()
  const roles = new Map<string, FileRole>()
  for (const table of found) takeTable(state, file, table, { before, read, roles })
  // An old copy that has got a new date shows that on some of its sheets. The others are as old.
  const goesOn = [...roles].flatMap(([id, role]) =>
    role === 'other' && before.has(id) ? listWith(state, id)!.files.at(-1)!.path === file.path : [],
  )
  if (goesOn.includes(true) && goesOn.includes(false)) {
    state.folderLists = lists
    read.clear()
    roles.clear()
    for (const table of found) takeTable(state, file, table, { before, read, roles, isBehind: true })
  }
  for (const id of read.keys()) {
    const last = before.get(id)
    if (last) put(state, withLinesBeside(last, listWith(state, id)!))
  }
  for (const headings of new Set(found.map((table) => table.headings))) namePlaces(state, headings)
  tellLeftOut(state, file, lists)
  // Its sheets may be states of one list: what it says is what they say together.
  const taken = enter(state, file, [...read.keys()], before, roles, whileReading)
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

interface WorkbookReading {
  /** The lists as they were. */
  before: ReadonlyMap<string, KnownList>
  /** Those that the workbook has been a state of so far. */
  read: Map<string, ListFile>
  /** What it is to them. */
  roles: Map<string, FileRole>
  /** It has stayed behind them, whatever its date says. */
  isBehind?: boolean
}

/** Adds a table to the list of which it is a state; `returned` is the list that somebody sends back in it. */
function takeTable(
  state: DeskState,
  file: IndexedFile,
  table: WorkbookList,
  reading: WorkbookReading,
  returned?: string,
): void {
  const { before, read, roles, isBehind = false } = reading
  const here: ListFile = { path: file.path, sheet: table.sheet, savedAt: orderOf(file) }
  const said = table.kind === 'other' ? undefined : signsOf(table.rows)
  const back = returned && listWith(state, returned)
  const { list: known, like } = back ? { list: back } : listOf(state.folderLists, table, here, file)
  const parts =
    !back && (!(known ?? like) || isSharedOut(state, here)) && sharedOut(state.folderLists, table, file.path)
  if (parts) {
    for (const [id, rows] of parts) takeTable(state, file, { ...table, rows }, reading, id)
    return
  }
  const found = known
    ? { ...asFound(askedAgain(state, known, here), table), ...(like && { like }) }
    : newList(state, table, like)
  const convention = table.dates && (found.convention ?? conventionOf(state, file.path, table))
  const older = { ...found, ...(convention && { convention }) }
  // It was saved by a clock that is behind, or laid over from another disk: what the file says by now holds.
  const last = before.get(older.id)
  const was = last?.files.find(({ path, sheet }) => path === here.path && sheet === here.sheet)
  if (was && was.savedAt > here.savedAt && !was.savedAt.startsWith(here.savedAt)) {
    here.savedAt = was.said === said ? was.savedAt : `${was.savedAt}+`
  }
  const earlier = read.get(older.id)
  // "CR 12" is what "CR 11" has become, if its lines go on; "En cours" and "Soldées" stand side by side.
  // Each may have its table of who was there.
  const isBefore = ({ sheet, kind }: WorkbookList) => sheet === earlier?.sheet && kind === table.kind
  const rowsBefore = file.lists!.filter(isBefore).flatMap(({ rows }) => rows)
  const isNext =
    earlier && ![earlier, here].some(({ sheet }) => isSheetOfStates(sheet)) && isCopy(table.rows, rowsBefore)
  if (earlier) here.savedAt = isNext ? `${earlier.savedAt}+` : earlier.savedAt
  if (said !== undefined) here.said = said
  const savedOn = here.savedAt.slice(0, 10)
  const rows = table.dates && convention ? applyDateConvention(table.rows, convention, savedOn) : table.rows
  const role = back ? 'answer' : roleIn(state, older.id, file, before)
  roles.set(older.id, role)
  const typed = last && typedBeside(last, rows, file.path, role, isBehind)
  const lines = new Set(last?.lines)
  const now = typed
    ? withTyped(older, rows, typed, here, role)
    : withState(older, table, here, (line) => !isNext && !lines.has(line))
  if (typed?.length !== 0) read.set(older.id, here)
  const askedAt = known?.dates?.askedAt ?? new Date().toISOString()
  const list = {
    ...{ ...now, headings: back ? back.headings : table.headings },
    ...(here.said && { said: signsOf(table.rows, now.said), ...(!typed && { news: newsIn(table.rows, now) }) }),
    ...(table.columns && !back && { columns: table.columns }),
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

/**
 * A list that was left out as a copy of another one, and goes on while that one stays behind, may be the user's own by now:
 * its next state is asked about.
 */
function askedAgain(state: DeskState, list: KnownList, { savedAt }: ListFile): KnownList {
  const { answered, ...open } = list
  const [last, other] = [list, list.like && listWith(state, list.like.list)].map(
    (one) => one?.files.at(-1)?.savedAt ?? '',
  )
  return answered && !list.isIn && other && other < last! && last! < savedAt ? open : list
}

/** Whether several lists have got what somebody has sent back on a sheet. */
function isSharedOut({ folderLists }: DeskState, { path, sheet }: ListFile): boolean {
  const there = folderLists.flatMap(({ files }) => files.filter((file) => file.path === path && file.sheet === sheet))
  return there.length > 1 && there.every(isBeside)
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
export function isEntered({ isIn, dates, isExport }: KnownList): boolean {
  return isIn && !dates && !isExport
}

/** Brings what the lists of a workbook say by now into the register. */
function enter(
  state: DeskState,
  file: IndexedFile,
  read: readonly string[],
  before: ReadonlyMap<string, KnownList>,
  roles: ReadonlyMap<string, FileRole>,
  whileReading: boolean,
): Taken {
  // Some people save "Suivi - Copie" and go on with that. A copy that has stayed behind is none of the newest.
  const isCopyOfNewest = ({ files }: KnownList) =>
    files.at(-1)!.path === file.path && isSameName({ ...files.at(-1)!, sheet: '' }, { ...files.at(-2)!, sheet: '' })
  const goesOn = (id: string) => {
    const list = listWith(state, id)!
    return roles.get(id) === 'own' || (list.files.length > 1 && isCopyOfNewest(list))
  }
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
      if (goesOn(id)) noteGone(state, id, gone)
    } else if (!whileReading) {
      noteGone(state, id, goneLines(list))
    }
  }
  const added = bringLines(state, ids, file.name)
  const saved = { name: file.name, at: momentOf(state, file.savedAt ?? file.date) }
  // An older state that is read again says nothing new, unless somebody has typed something in it.
  const isNews = (id: string) => {
    const { files, lines } = listWith(state, id)!
    return files.at(-1)!.path === file.path || before.get(id)?.lines.some((line, at) => line !== lines[at])
  }
  const newest = ids.filter((id) => isNews(id) && roles.get(id) !== 'answer')
  const isOwn = new Map(newest.map((id) => [id, goesOn(id)]))
  return { added, commitments: closingsOf(state, ids, file), followed: followLists(state, isOwn, saved) }
}

function roleIn(state: DeskState, id: string, file: IndexedFile, before: ReadonlyMap<string, KnownList>): FileRole {
  const tables = file.lists!.filter(({ kind }) => kind !== 'other')
  const workbook = { path: file.path, savedAt: orderOf(file), tables }
  const initials = state.firm.members.flatMap((member) => (member.name ? member.initials : []))
  return roleOf(workbook, before.get(id) ?? { files: [] }, before.values(), initials)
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

/** Part of a write. */
export function noteGone(state: DeskState, id: string, gone: readonly ListLine[]): void {
  const list = listWith(state, id)!
  const isGone = new Set(gone)
  put(state, { ...list, lines: list.lines.map((line) => (isGone.has(line) ? { ...line, isGone: true } : line)) })
}

/**
 * What some lists have as done, or no longer have, waits for the user like any promise, if it is still open here. It is told
 * once, unless the workbook that told it is gone.
 */
export function closingsOf(
  { actions, pieces, folderLists }: DeskState,
  ids: readonly string[],
  { path, date, savedAt = date }: Pick<IndexedFile, 'date' | 'savedAt'> & Partial<Pick<IndexedFile, 'path'>>,
): Commitment[] {
  const open = new Set(actions.flatMap(({ ref, status }) => (status === 'open' ? ref : [])))
  const lists = folderLists.filter(({ id }) => ids.includes(id))
  const over = lists.flatMap(({ lines }) =>
    lines.filter(({ action = '', status, isGone }) => (isGone || status === 'closed') && open.has(action)),
  )
  if (over.length === 0) return []
  const files = new Map(lists.flatMap((list) => list.files.map((file) => [file.path, file])))
  // What the user has ignored in somebody's answer counts once the list itself says it.
  const isTold = (href: string, { disposition, processed }: Commitment) =>
    disposition === 'close-action' && !(processed && href !== path && isBeside(files.get(href)!))
  const told = new Set(
    pieces.flatMap(({ href = '', commitments = [] }) =>
      files.has(href) ? commitments.flatMap((one) => (isTold(href, one) ? one.actionRef : [])) : [],
    ),
  )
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
    proposeNewest(state, id)
  }
  if (isOlder) forgetOlderLines(state)
  settle(state, () => true)
  // What an earlier version was told holds for the lists that lay in the folder.
  const isTold = ({ files, lines, answered }: KnownList) => answered && files.length + lines.length === 0
  if (state.folderLists.some(isTold)) state.folderLists = state.folderLists.filter((list) => !isTold(list))
}

/** What the newest of a list's files has as done, or no longer has, waits for the user. Part of a write. */
export function proposeNewest(state: DeskState, id: string): void {
  noteGone(state, id, goneLines(listWith(state, id)!))
  const { path, savedAt } = listWith(state, id)!.files.at(-1)!
  propose(state, path, closingsOf(state, [id], { date: savedAt.slice(0, 16) }))
}

function settle(state: DeskState, isOver: (list: KnownList) => boolean): void {
  const isFresh = (list: KnownList) => list.fresh && isOver(list)
  if (!state.folderLists.some(isFresh)) return
  state.folderLists = state.folderLists.map((list) => {
    const { fresh: _, ...settled } = list
    return isFresh(list) ? settled : list
  })
}

/** What the dossier says of a workbook whose lists are in the register; nothing for another file. */
export function registerText(
  state: Pick<DeskState, 'folderLists'>,
  { path }: Pick<IndexedFile, 'path'>,
): string | undefined {
  const isHere = (list: KnownList) => list.files.some((file) => file.path === path)
  const lists = state.folderLists.filter((list) => (list.isIn || list.isExport) && isHere(list))
  const lines = lists.flatMap((list) => list.lines.filter(({ savedAt }) => savedAt === stateIn(list, path)?.savedAt))
  // Of a copy that has stayed behind, others hold the lines.
  const count = lines.length || lists.flatMap((list) => stateIn(list, path)?.said?.split(' ') ?? []).length
  if (count === 0) return undefined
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

/** A file's own state of a list. */
function stateIn({ files }: KnownList, path: string): ListFile | undefined {
  return files.findLast((file) => file.path === path)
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
