import { type Answerable, citedPieces, markAnswered } from '../worksheets/answeredCommitments.ts'

/** Earlier versions forgot that a proposal was ignored. Their worksheets tell. */
export function recallAnswers(state: Answerable): void {
  const waiting = state.pieces.filter(({ commitments }) => commitments?.some(({ processed }) => !processed))
  const ids = new Set(waiting.map(({ id }) => id))
  if (ids.size === 0) return
  for (const worksheet of state.worksheets) {
    for (const proposal of worksheet.proposals) {
      const isAnswered = proposal.status === 'ignored' || proposal.status === 'validated'
      if (isAnswered && citedPieces(worksheet, proposal).some((id) => ids.has(id))) {
        markAnswered(state, worksheet, proposal, worksheet.createdAt)
      }
    }
  }
}
