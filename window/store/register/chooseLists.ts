import { applyDateConvention } from '../../../core/workbook/reading/workbookDates.ts'
import type { DateConvention } from '../../../core/intakeRecords.ts'
import { type PendingCommitment, pendingCommitments, saidAt } from '../../../core/register/pendingCommitments.ts'
import type { ActionEntry, Commitment } from '../../../core/siteRecords.ts'
import type { KnownList, ListLine } from '../../../core/siteState.ts'
import { askedCopies, goneOn, pathOf } from '../../../core/workbook/following/copies.ts'
import { heldWorkbooks } from '../../../core/workbook/following/listStates.ts'
import { remindersOf } from '../../../core/worksheets/remindersOf.ts'
import { bridge } from '../bridge.ts'
import { context, registerCtx } from '../siteContext.ts'
import { type DeskState, edit, getState, set } from '../state.ts'
import {
  actionFrom,
  bringLines,
  takenFrom,
  isUntouched,
  listWith,
  momentOf,
  namePlaces,
  put,
} from './actionsFromLists.ts'
import { closeAction } from './changeActions.ts'
import { stakeholdersOf } from './changeStakeholders.ts'
import { propose } from './proposeClosings.ts'
import { enter, forgetReading, retell, takeWorkbook } from './takeWorkbooks.ts'
import { fileOf, tellDismissed } from './tellLeftOut.ts'
// oxlint-disable-next-line no-restricted-imports -- Upwards: the morning's sheets ask for what a list has brought.
import { writeMorningAnew } from '../worksheets/dailyWorksheets.ts'

// What the user says of the folder's lists. It holds for their next files.

/** The user brings a list into the register. Answers how many actions came; null if its file can't be read just now. */
export async function bringIn(id: string): Promise<number | null> {
  const list = listWith(getState(), id)
  if (!list || list.isIn) return 0
  const { copyOf, more, laterDays: _, goesOn: __, isFurther: ___, removed = [], ...kept } = list
  const own: KnownList = { ...kept, isIn: true, answered: true }
  // Of a copy, and of a long list that was no part of the register, only some lines are kept.
  if (copyOf || more) {
    const unread = { ...own, lines: [], files: [{ ...list.files.at(-1)!, said: '' }] }
    const isCopyHere = (one: KnownList) => one.id === id || (one.copyOf && pathOf(one) === pathOf(list))
    return readAnew(list, (lists) => [...lists.filter((one) => !isCopyHere(one)), unread])
  }
  return edit((state) => {
    put(state, own)
    namePlaces(state, list.headings)
    return (list.dates ? 0 : bringBack(state, own, removed)) + enterAll(state, [id])
  })
}

/**
 * The user says that a list goes on in the file of its copy: from now on, that speaks for it, and the one before is a copy. If it
 * was a slip, they are asked again as soon as they save their own file.
 */
export async function goOnIn(id: string): Promise<number | null> {
  const copy = listWith(getState(), id)
  return copy?.copyOf ? readAnew(copy, (lists) => goneOn(lists, copy)) : 0
}

/** Reads the file of a list again, once the user has said what some lists are to it. */
async function readAnew(
  { id, files }: KnownList,
  tell: (lists: readonly KnownList[]) => KnownList[],
): Promise<number | null> {
  const { site } = getState()
  const [file] = await bridge().readFiles(site.id, [files.at(-1)!.path])
  // It may be gone by now.
  if (getState().site.id !== site.id || !listWith(getState(), id)) return 0
  if (!file || file.error) return null
  return edit((state) => {
    state.folderLists = tell(state.folderLists)
    const { added, closings } = takeWorkbook(state, file)
    for (const [of, some] of closings) propose(state, of, some)
    return added
  })
}

/** The user takes what is new in the copies of a list, or in an export of the register. */
export function takeNew(id: string): number {
  return (
    edit((state) => {
      const copies = copiesAskedWith(state, id)
      const ids = copies.map((copy) => copy.id)
      const count = bringLines(state, ids, fileOf(copies[0]!))
      for (const copy of ids) put(state, settled(listWith(state, copy)!))
      return count
    }) ?? 0
  )
}

/** The user wants nothing of a list that is asked about, or of what is new in the copies of one. */
export function leaveOut(id: string): void {
  set((state) => {
    for (const list of copiesAskedWith(state, id)) {
      const isLeft = list.copyOf || list.isExport
      const lines = list.lines.map((line) => (line.action ? line : { ...line, isOver: true as const }))
      put(state, isLeft ? { ...settled(list), lines } : { ...list, answered: true })
    }
  })
}

/** One answer is for all copies of a list. */
function copiesAskedWith({ folderLists }: DeskState, id: string): KnownList[] {
  const asked = askedCopies(folderLists).find(({ next, copies }) => [next, ...copies].some((copy) => copy.id === id))
  return asked?.copies ?? folderLists.filter((list) => list.id === id)
}

function settled({ laterDays: _, goesOn: __, ...copy }: KnownList): KnownList {
  return copy
}

/** What went with a list comes as it was, in the days and firms that the list has by now. */
function bringBack(state: DeskState, list: KnownList, removed: readonly ActionEntry[]): number {
  const there = new Set(state.actions.map(({ ref }) => ref))
  const lines = new Map(list.lines.map((line) => [line.action, line]))
  // Their firms went with them.
  const inCharge = stakeholdersOf(state, [...removed, ...list.lines])
  const back = removed
    .filter(({ ref }) => !there.has(ref))
    .map(({ stakeholderId: _, ...action }) => {
      const line = lines.get(action.ref)
      const isAsBefore = line && isAsSaid(action, line)
      const { deadline: __, ...undated } = action
      const now = isAsBefore ? takenFrom(list, line) : action
      const stakeholder = inCharge(now)
      const linked = { ...action, ...(stakeholder && { stakeholderId: stakeholder.id }) }
      return isAsBefore ? { ...undated, ...actionFrom(takenFrom(list, line), stakeholder) } : linked
    })
  state.actions = [...state.actions, ...back]
  return back.length
}

/** Whether an action is as its line has brought it, in the day and the firm that the list has given it last. */
function isAsSaid(action: ActionEntry, { taken, said }: ListLine): boolean {
  // Whoever takes a day away by hand leaves a postponement.
  const undated = !action.deadline && { deadline: '' }
  return taken !== undefined && isUntouched(action, { ...taken, ...said, ...undated })
}

/** Brings what the user has told to come in. Answers how many actions came. Part of a write. */
function enterAll(state: DeskState, ids: string[]): number {
  const { path, savedAt } = listWith(state, ids[0]!)!.files.at(-1)!
  const { added, closings } = enter(state, { path, name: fileOf({ files: [{ path }] }), date: savedAt }, ids)
  retell(state, ids)
  for (const [of, some] of closings) propose(state, of, some)
  return added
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
    const ids = lists.map((list) => list.id)
    if (convention) return enterAll(state, ids)
    tellDismissed(state, fileOf(lists[0]!))
    retell(state, ids)
    return 0
  })
  return added ?? 0
}

/** The user agrees to close what the files of a list say to be done, or what it no longer has. */
export function closeAsListed(id: string, as: 'done' | 'gone' = 'done'): void {
  answerClosings(id, as, (state, closing) => {
    const { piece, commitment } = closing
    const reason = `${commitment.description} (${piece.file})`
    closeAction(registerCtx(state), commitment.actionRef!, reason, momentOf(state, saidAt(closing)))
    return true
  })
}

/** The user declines to close one of these actions. It is asked about anew once the list has had it open again. */
export function ignoreClosing(id: string, as: 'done' | 'gone', ref: string): void {
  answerClosings(id, as, (_, { commitment }) => commitment.actionRef === ref)
}

/** `answer` tells whether it was one. */
function answerClosings(
  id: string,
  as: 'done' | 'gone',
  answer: (state: DeskState, closing: PendingCommitment) => boolean,
): void {
  set((state) => {
    const paths = new Set(listWith(state, id)?.files.map(({ path }) => path))
    for (const closing of pendingCommitments(context(state))) {
      const { piece, commitment } = closing
      const { disposition, actionRef, isGone = false } = commitment
      if (!paths.has(piece.href ?? '') || disposition !== 'close-action' || !actionRef) continue
      if (isGone !== (as === 'gone') || !answer(state, closing)) continue
      const answered = (one: Commitment) => (one === commitment ? { ...one, processed: true } : one)
      state.pieces = state.pieces.map((one) =>
        one.id === piece.id ? { ...one, commitments: one.commitments!.map(answered) } : one,
      )
    }
  })
}

interface TakenOut {
  removed: number
  /** The actions that stay, since somebody has dealt with them. */
  kept: string[]
}

/** The user takes lists out: their actions go, but for those that somebody has dealt with, or that another list holds too. */
export function takeOut(...ids: string[]): TakenOut | null {
  const taken = edit((state) => {
    const left = ids.map((id) => takeOne(state, id))
    return {
      removed: left.reduce((sum, { removed }) => sum + removed, 0),
      kept: left.flatMap(({ kept }) => kept),
    }
  })
  if (taken?.removed) void writeMorningAnew()
  return taken
}

/** Part of a write. */
function takeOne(state: DeskState, id: string): TakenOut {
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
  const came = new Map(list.lines.flatMap((line) => (line.action && line.taken ? [[line.action, line]] : [])))
  const { gone = [], stay = [] } = Object.groupBy(
    state.actions.filter(({ ref }) => came.has(ref)),
    (action) => {
      const isKept = elsewhere.has(action.ref) || chased.has(action.ref)
      return !isKept && isAsSaid(action, came.get(action.ref)!) ? 'gone' : 'stay'
    },
  )
  state.actions = state.actions.filter((action) => !gone.includes(action))
  const { isFurther: _, ...kept } = list
  put(state, { ...kept, isIn: false, answered: true, removed: [...(list.removed ?? []), ...gone] })
  namePlaces(state, list.headings, true)
  forgetReading(state, [list])
  forgetFirms(
    state,
    gone,
    letters.map(({ company }) => company),
  )
  return { removed: gone.length, kept: stay.map(({ ref }) => ref) }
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
