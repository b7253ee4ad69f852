// What the user's answer to a proposal means for the promises that it leans on. A mail may hold several, and each waits
// for its own answer.

import type { Commitment, Moment } from '../../../core/siteRecords.ts'
import { promisesBehind } from '../../../core/register/pendingCommitments.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import type { DeskState } from '../state.ts'
import { amongParticulars } from '../inEitherLanguage.ts'

export type Answerable = Pick<DeskState, 'actions' | 'pieces' | 'emails' | 'worksheets'>

/** A validated proposal sorts a mail of the demonstration's mailbox whole. Part of a write. */
export function markSource(state: DeskState, worksheet: Worksheet, proposal: WorksheetProposal): void {
  for (const id of citedPieces(worksheet, proposal)) {
    if (state.emails.some((email) => email.id === id && email.status === 'to-sort')) markIntegrated(state, id)
  }
  markAnswered(state, worksheet, proposal)
}

/**
 * The promises that a proposal came of have the user's yes or no; those made after `until` are others, and so is another day
 * that was named since the worksheet was made. Part of a write.
 */
export function markAnswered(
  state: Answerable,
  worksheet: Worksheet,
  proposal: WorksheetProposal,
  until?: Moment,
): void {
  const cited = new Set(citedPieces(worksheet, proposal))
  if (cited.size === 0) return
  const day = 'newDeadline' in proposal ? proposal.newDeadline : 'deadline' in proposal && proposal.deadline
  const answer = <Source extends { id: string; date?: Moment; commitments?: Commitment[] }>(source: Source): Source => {
    const behind = cited.has(source.id) ? promisesBehind(proposal, source.commitments ?? [], state.actions) : []
    const answered = behind.filter(({ deadline, saidAt = source.date ?? '' }) => {
      const isMoved = !!day && !!deadline && deadline !== day
      return saidAt <= (until ?? worksheet.createdAt) || (!until && !isMoved)
    })
    if (answered.length === 0) return source
    const commitments = source.commitments!.map((each) =>
      answered.includes(each) ? { ...each, processed: true } : each,
    )
    return { ...source, commitments }
  }
  state.pieces = state.pieces.map(answer)
  state.emails = state.emails.map(answer)
}

export function citedPieces({ citations }: Worksheet, { cites }: WorksheetProposal): string[] {
  return cites.flatMap((number) => citations.find(({ n }) => n === number)?.pieceId ?? [])
}

const TO_SORT = amongParticulars('store.piece.toSort')

/** A mail of the demonstration's mailbox no longer waits to be sorted. Part of a write. */
export function markIntegrated(state: DeskState, emailId: string): void {
  state.emails = state.emails.map((email) => (email.id === emailId ? { ...email, status: 'integrated' } : email))
  state.pieces = state.pieces.map((piece) =>
    piece.id === emailId ? { ...piece, meta: piece.meta.replace(TO_SORT, ''), commitmentsProcessed: true } : piece,
  )
}
