// What the user's answer to a proposal means for the promises that it leans on. A mail may hold several, and each waits
// for its own answer.

import type { Commitment } from '../../../core/records.ts'
import { coverage, terms } from '../../../core/search/search.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { markIntegrated } from '../demo/mailbox.ts'
import type { DeskState } from '../state.ts'

/** The share of its words that a model's new action has in common with the promise that it rewords, at least. */
const REWORDED = 0.6

/** A validated proposal sorts a mail of the demonstration's mailbox whole. Part of a write. */
export function markSource(state: DeskState, worksheet: Worksheet, proposal: WorksheetProposal): void {
  for (const id of citedPieces(worksheet, proposal)) {
    if (state.emails.some((email) => email.id === id && email.status === 'to-sort')) markIntegrated(state, id)
  }
  markAnswered(state, worksheet, proposal)
}

/** The promises that a proposal came of have the user's yes or no. Part of a write. */
export function markAnswered(state: DeskState, worksheet: Worksheet, proposal: WorksheetProposal): void {
  const cited = new Set(citedPieces(worksheet, proposal))
  if (cited.size === 0) return
  const answer = <Source extends { id: string; commitments?: Commitment[] }>(source: Source): Source => {
    const answered = cited.has(source.id) ? answeredBy(proposal, source.commitments ?? []) : []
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
