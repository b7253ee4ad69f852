import { addDaysIso } from '../../../core/dates.ts'
import { COMMITMENT_DAYS } from '../../../core/files.ts'
import type { Piece } from '../../../core/records.ts'
import { modelQueue } from '../models/queue.ts'
import { isTutorial } from '../site/entry.ts'
import { generation } from '../site/generation.ts'
import { getState, set } from '../state.ts'
import { readCommitments, wantsCommitments } from './commitments.ts'
import { retryPendingKinds } from './judgments.ts'
import { readPiece, wantsReading } from './readings.ts'
import { isUnread } from './unread.ts'

// The readings and the commitments that pieces wait for. The queue is lost at a quit or a switch of site; what is owed
// can be told from the pieces themselves.

/** Goes on with all that the open site's pieces still wait for. */
export function resumeModelWork(): void {
  const { pieces, ready, frozen, mode } = getState()
  if (!ready || frozen) return
  // The demonstration's own pieces name files too, but nobody wants to pay for having them read.
  const fromFiles = pieces.filter(({ href, revision }) => href && (mode === 'real' || revision))
  askModels(fromFiles, 'backlog')
  retryPendingKinds()
  modelQueue.goOn()
}

/** Has scans and photos read, and commitments looked for: at once in what arrives, later in what a folder held. */
export function askModels(pieces: readonly Piece[], turn: 'arrival' | 'backlog'): void {
  const state = getState()
  if (isTutorial(state)) return
  const processed = new Set(state.commitmentsProcessed)
  const since = addDaysIso(state.today, -COMMITMENT_DAYS)
  const old = new Set<string>()
  for (const piece of pieces) {
    const date = turn === 'backlog' ? piece.date : null
    const name = `${generation}|${piece.id}|${piece.revision}`
    const isRecent = piece.date >= since || piece.commitmentsOwed
    const { id } = piece
    if (piece.inProgress) {
      if (!wantsReading(state, piece)) continue
      modelQueue.add(() => readThenAsk(id), { name: `read|${name}`, treatment: 'document_reading', date })
    } else if (
      !processed.has(piece.id) &&
      (isRecent || turn === 'arrival') &&
      !isUnread(piece) &&
      wantsCommitments(state, piece)
    ) {
      const quietIn = piece.searchedText === undefined ? 0 : untilQuiet(piece)
      if (quietIn > 0) {
        setTimeout(askAgain, quietIn, id)
        continue
      }
      if (!isRecent) old.add(id)
      modelQueue.add(() => readCommitments({ id }), { name, treatment: 'commitment_extraction', date })
    }
  }
  if (old.size === 0) return
  set((next) => {
    next.pieces = next.pieces.map((piece) => (old.has(piece.id) ? { ...piece, commitmentsOwed: true } : piece))
  })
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
