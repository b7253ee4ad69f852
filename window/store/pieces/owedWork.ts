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
  askModels(
    fromFiles.map((piece) => ({ piece, isNew: false })),
    'backlog',
  )
  void retryPendingKinds()
}

/** Has scans and photos read, and commitments looked for: at once in what arrives, later in what a folder held. */
export function askModels(pieces: { piece: Piece; isNew: boolean }[], turn: 'arrival' | 'backlog'): void {
  const state = getState()
  if (isTutorial(state)) return
  const processed = new Set(state.commitmentsProcessed)
  const since = addDaysIso(state.today, -COMMITMENT_DAYS)
  const old = new Set<string>()
  for (const { piece, isNew } of pieces) {
    const date = turn === 'backlog' ? piece.date : null
    const name = `${generation}|${piece.id}|${piece.revision}`
    const isRecent = piece.date >= since || piece.commitmentsOwed
    if (piece.inProgress) {
      if (wantsReading(state, piece)) modelQueue.add(() => readPiece(piece), date, `read|${name}`)
    } else if (
      !processed.has(piece.id) &&
      (isRecent || turn === 'arrival') &&
      !isUnread(piece) &&
      wantsCommitments(state, piece)
    ) {
      if (!isRecent) old.add(piece.id)
      modelQueue.add(() => readCommitments(piece, isNew || piece.commitmentsOwed === true), date, name)
    }
  }
  if (old.size === 0) return
  set((next) => {
    next.pieces = next.pieces.map((piece) => (old.has(piece.id) ? { ...piece, commitmentsOwed: true } : piece))
  })
}
