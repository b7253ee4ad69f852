// What the user's answer to a proposal means for the pieces that it leans on. A mail may hold several promises, and waits
// until each of them has had its answer.

import type { ActionEntry, Commitment } from '../../../core/records.ts'
import { coverage, terms } from '../../../core/search/search.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { markIntegrated } from '../demo/mailbox.ts'
import type { DeskState } from '../state.ts'

/** The share of its words that a model's new action has in common with the promise that it rewords, at least. */
const REWORDED = 0.6

/** What a validated proposal answers has been dealt with. Part of a write. */
export function markSource(state: DeskState, worksheet: Worksheet, proposal: WorksheetProposal): void {
  for (const pieceId of citedPieces(worksheet, proposal)) {
    if (state.emails.some(({ id, status }) => id === pieceId && status === 'to-sort')) markIntegrated(state, pieceId)
    else markAnswered(state, pieceId, worksheet, proposal)
  }
}

/** Ignoring counts as an answer only in a piece of which the user has taken something. Part of a write. */
export function markIgnored(state: DeskState, worksheet: Worksheet, proposal: WorksheetProposal): void {
  for (const pieceId of citedPieces(worksheet, proposal)) {
    const commitments = state.pieces.find(({ id }) => id === pieceId)?.commitments
    if (commitments?.some(({ processed }) => processed)) markAnswered(state, pieceId, worksheet, proposal)
  }
}

export function citedPieces({ citations }: Worksheet, { cites }: WorksheetProposal): string[] {
  return cites.flatMap((number) => citations.find(({ n }) => n === number)?.pieceId ?? [])
}

function markAnswered(state: DeskState, pieceId: string, worksheet: Worksheet, proposal: WorksheetProposal): void {
  if (state.commitmentsProcessed.includes(pieceId)) return
  const piece = state.pieces.find(({ id }) => id === pieceId)
  const held = piece?.commitments ?? []
  const ignored = worksheet.proposals.filter(
    (other) => other.status === 'ignored' && citedPieces(worksheet, other).includes(pieceId),
  )
  const answered = [proposal, ...ignored].flatMap((answer) => answeredBy(answer, held))
  const commitments = held.map((entry) => (answered.includes(entry) ? { ...entry, processed: true } : entry))
  const isDone = piece?.commitmentsProcessed || !commitments.some((entry) => stillAsks(entry, state.actions))
  if (isDone) state.commitmentsProcessed = [...state.commitmentsProcessed, pieceId]
  if (!piece?.commitments) return
  const after = { ...piece, commitments, commitmentsProcessed: isDone }
  state.pieces = state.pieces.map((entry) => (entry === piece ? after : entry))
}

function answeredBy(proposal: WorksheetProposal, commitments: readonly Commitment[]): Commitment[] {
  if (proposal.kind === 'postpone' || proposal.kind === 'close') {
    const asked = proposal.kind === 'close' ? 'close-action' : 'postpone-deadline'
    return commitments.filter(({ disposition, actionRef }) => disposition === asked && actionRef === proposal.ref)
  }
  if (proposal.kind !== 'create') return []
  const promised = commitments.filter(({ disposition }) => disposition === 'new-action')
  const same = promised.filter(({ description }) => description === proposal.description)
  if (same.length > 0) return same
  const likeness = ({ description }: Commitment) =>
    coverage(proposal.description, description) / terms(proposal.description).length
  return promised
    .filter((commitment) => likeness(commitment) >= REWORDED)
    .toSorted((a, b) => likeness(b) - likeness(a))
    .slice(0, 1)
}

/** Whether the register could still take it. One that it can't would keep its piece waiting for ever. */
function stillAsks(commitment: Commitment, actions: readonly ActionEntry[]): boolean {
  const { processed, disposition, actionRef, deadline } = commitment
  if (processed) return false
  if (disposition === 'new-action') return true
  const action = actions.find(({ ref }) => ref === actionRef)
  return action?.status === 'open' && (disposition === 'close-action' || (!!deadline && deadline !== action.deadline))
}
