import { applyDateConvention } from '../../../core/workbook/reading/workbookDates.ts'
import type { DateConvention, IndexedFile } from '../../../core/intakeRecords.ts'
import { pendingCommitments } from '../../../core/register/pendingCommitments.ts'
import type { ActionEntry, Commitment } from '../../../core/siteRecords.ts'
import type { ListFile } from '../../../core/siteState.ts'
import { isRegisterWorkbook } from '../../../core/worksheets/quotedPassages.ts'
import { type FileRole, holdsAnswers, isAnswerTo } from '../../../core/workbook/following/answeredCopies.ts'
import {
  bySaved,
  goneLines,
  heldWorkbooks,
  standingLines,
  withState,
  withTyped,
} from '../../../core/workbook/following/listVersions.ts'
import { signsOf } from '../../../core/workbook/following/lineSigns.ts'
import { typedBeside } from '../../../core/workbook/following/typedSince.ts'
import { bridge } from '../bridge.ts'
import { remindersOf } from '../mail/reminderDelivery.ts'
import { context, registerCtx } from '../siteContext.ts'
import { type DeskState, edit, getState, set } from '../state.ts'
import { bringLines, followNewest, isUntouched, listWith, momentOf, namePlaces, put } from './actionsFromLists.ts'
import { closeAction } from './changeActions.ts'
import { stakeholdersOf } from './changeStakeholders.ts'
import { findOlderActions } from './findOlderActions.ts'
import { followLists } from './followLists.ts'
import { closingsOf, isEntered, noteGone, propose, proposeNewest, registerText, takeWorkbook } from './importLists.ts'
import { fileOf, tellDismissed } from './tellLeftOut.ts'

// One click takes a list of the folder in or out, and the user's word holds for its next copies.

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
  if (isEntered(listWith(state, id)!)) proposeNewest(state, id)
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
    const rows = standingLines(list)
    const isAnswer = target.files.some(({ path }) => isAnswerTo(path, file.path)) || holdsAnswers([{ rows }], [target])
    const role = isAnswer ? 'answer' : 'other'
    const typed = typedBeside(target, rows, file.path, role)
    const joined = typed ? withTyped(target, rows, typed, file, role) : withState(target, { rows }, file)
    state.folderLists = state.folderLists.filter((one) => one !== list)
    const files = joined.files.concat(list.files.slice(0, -1)).toSorted(bySaved)
    put(state, { ...joined, files, said: signsOf(rows, joined.said) })
    return enterFile(state, [joined.id], file, role)
  })
  return added ?? 0
}

/** What a file says of its lists once the user has told how to take it. Answers how many actions came. Part of a write. */
function enterFile(state: DeskState, ids: string[], file: ListFile, role: FileRole = 'own'): number {
  findOlderActions(state, ids)
  const entered = ids.filter((id) => isEntered(listWith(state, id)!))
  const name = fileOf({ files: [file] })
  const count = entered.length > 0 ? bringLines(state, entered, name) : 0
  if (role !== 'answer') {
    const at = momentOf(state, file.savedAt.slice(0, 16))
    followLists(state, new Map(entered.map((id) => [id, true])), { name, at })
  }
  for (const id of ids) retell(state, id)
  const piece = state.pieces.find(({ href }) => href === file.path)
  if (piece) propose(state, file.path, closingsOf(state, ids, { date: piece.date }))
  return count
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
    if (convention) {
      for (const id of ids) noteGone(state, id, goneLines(listWith(state, id)!))
      return enterFile(state, ids, lists[0]!.files.at(-1)!)
    }
    tellDismissed(state, fileOf(lists[0]!))
    for (const one of ids) retell(state, one)
    return 0
  })
  return added ?? 0
}

/** The user agrees to close what some files of a list say to be done, or what they no longer have. */
export function closeAsListed(id: string, as: 'done' | 'gone' = 'done', files?: readonly ListFile[]): void {
  set((state) => {
    const list = listWith(state, id)
    const paths = new Set((files ?? list?.files)?.map(({ path }) => path))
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
