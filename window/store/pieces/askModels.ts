import { addDaysIso } from '../../../core/dates.ts'
import { COMMITMENT_DAYS } from '../../../core/register/commitmentSearchLimits.ts'
import type { IsoDay, Piece } from '../../../core/siteRecords.ts'
import type { KnownList } from '../../../core/siteState.ts'
import { isHeld } from '../../../core/workbook/following/listStates.ts'
import { modelQueue } from '../models/modelQueue.ts'
import { isTutorial } from '../site/catalogEntry.ts'
import { isFolderBeingRead } from '../site/folderProgress.ts'
import { loadNumber } from '../site/loadNumber.ts'
import { offTopicOf } from '../siteContext.ts'
import { type DeskState, getState, set } from '../state.ts'
import { readCommitments } from './keepCommitments.ts'
import { wantsCommitments } from './findCommitmentsIn.ts'
import { retryPendingKinds } from './applyJudgments.ts'
import { readPiece, wantsReading } from './scannedPieces.ts'
import { isUnread } from './unreadableFiles.ts'

// The readings and the commitments that pieces wait for. The queue is lost at a quit or a switch of site; what is owed
// can be told from the pieces themselves.

/** Goes on with all that the open site's pieces still wait for. */
export function resumeModelWork(): void {
  const state = getState()
  if (!state.ready || state.frozen) return
  askModels(fromFiles(state), 'backlog')
  retryPendingKinds()
  modelQueue.goOn()
}

/** The demonstration's own pieces name files too, but nobody wants to pay for having them read. */
function fromFiles({ pieces, mode }: DeskState): Piece[] {
  return pieces.filter(({ href, revision }) => href && (mode === 'real' || revision))
}

/** The day from which on a model that has just been activated looks for commitments in what is there already. */
export function searchedSince(today: IsoDay): IsoDay {
  return addDaysIso(today, -COMMITMENT_DAYS)
}

/** Has scans and photos read, and commitments looked for: at once in what arrives, later in what a folder held. */
export function askModels(pieces: readonly Piece[], turn: 'arrival' | 'backlog'): void {
  const state = getState()
  if (isTutorial(state)) return
  const owes = owing(state)
  const old = new Set<string>()
  for (const piece of pieces) {
    const date = turn === 'backlog' ? piece.date : null
    const name = `${loadNumber}|${piece.id}|${piece.revision}`
    const { id } = piece
    if (piece.inProgress) {
      if (!wantsReading(state, piece)) continue
      modelQueue.add(() => readThenAsk(id), { name: `read|${name}`, treatment: 'document_reading', date })
    } else if (owes(piece, turn)) {
      const quietIn = piece.searchedText === undefined ? 0 : untilQuiet(piece)
      if (quietIn > 0) {
        setTimeout(askAgain, quietIn, id)
        continue
      }
      if (!owes(piece, 'backlog')) old.add(id)
      modelQueue.add(() => askWithRegister(id, turn), { name, treatment: 'commitment_extraction', date })
    }
  }
  if (old.size === 0) return
  set((next) => {
    next.pieces = next.pieces.map((piece) => (old.has(piece.id) ? { ...piece, commitmentsOwed: true } : piece))
  })
}

/** Tells of a piece whether its promises are still to be looked for: in what has just arrived, however old it is. */
function owing(state: DeskState): (piece: Piece, turn: 'arrival' | 'backlog') => boolean {
  const processed = new Set(state.commitmentsProcessed)
  const since = searchedSince(state.today)
  const offTopic = offTopicOf(state)
  return (piece, turn) =>
    (turn === 'arrival' || piece.date >= since || piece.commitmentsOwed === true) &&
    !processed.has(piece.id) &&
    !offTopic.has(piece) &&
    !isUnread(piece) &&
    wantsCommitments(state, piece)
}

/** So long do promises wait for the user's word on a list. */
const PATIENCE_MS = 24 * 60 * 60_000

/** Whether the register lacks something that a promise may speak of: of a new action it would make a second one. */
function isRegisterComing({ folderLists }: Pick<DeskState, 'folderLists'>): boolean {
  const isWaitedFor = (list: KnownList) => {
    return isHeld(list) && Date.now() - Date.parse(list.dates?.askedAt ?? '') < PATIENCE_MS
  }
  return isFolderBeingRead() || folderLists.some(isWaitedFor)
}

let waiting: ReturnType<typeof setInterval> | undefined
/** Of what waits for the register, the pieces that had just arrived. */
const arrived = new Set<string>()

/** Whether the register is in, and what waited for it is not asked yet. */
export function arePromisesDue(): boolean {
  return waiting !== undefined && !isRegisterComing(getState())
}

/** What comes before the register leaves the queue, and is found again once that is in. */
async function askWithRegister(id: string, turn: 'arrival' | 'backlog'): Promise<'pending' | void> {
  if (!isRegisterComing(getState())) return readCommitments({ id })
  if (turn === 'arrival') arrived.add(id)
  waiting ??= setInterval(() => {
    const state = getState()
    if (!state.ready || state.frozen || isRegisterComing(state)) return
    clearInterval(waiting)
    waiting = undefined
    const read = fromFiles(state).filter(({ inProgress }) => !inProgress)
    for (const turn of ['arrival', 'backlog'] as const) {
      askModels(
        read.filter((piece) => arrived.has(piece.id) === (turn === 'arrival')),
        turn,
      )
    }
    arrived.clear()
  }, 500)
}

/** How many mails are read only once the register is in. */
export function mailsWaiting(state: DeskState): number {
  if (!isRegisterComing(state)) return 0
  const owes = owing(state)
  return fromFiles(state).filter((piece) => piece.kind === 'email' && owes(piece, 'backlog')).length
}

/** Notes are saved while they are being written, and half a sentence promises something else. */
const QUIET_MS = 2 * 60_000

function untilQuiet({ date }: Piece): number {
  return Math.min(Date.parse(date) + QUIET_MS - Date.now(), QUIET_MS)
}

function askAgain(id: string): void {
  const piece = getState().pieces.find((entry) => entry.id === id)
  if (piece?.searchedText !== undefined) askModels([piece], 'arrival')
}

/** What a scan turns out to say is asked about like any other text. */
async function readThenAsk(id: string): Promise<unknown> {
  const read = await readPiece({ id })
  if (read !== 'read') return read
  retryPendingKinds()
  const piece = getState().pieces.find((entry) => entry.id === id)
  if (piece?.commitmentsOwed) askModels([piece], 'arrival')
}
