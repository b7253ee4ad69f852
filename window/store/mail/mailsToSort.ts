import type { DeskState } from '../state.ts'
import { waiting } from '../register/usePendingCommitments.ts'

/** How many mails hold a promise that waits. Those of the demonstration's mailbox are sorted whole. */
export function mailsToSort(state: DeskState): number {
  if (state.mode === 'demo') return state.emails.filter(({ status }) => status === 'to-sort').length
  const { pieces } = waiting(state)
  return pieces.size === 0 ? 0 : state.pieces.filter(({ id, kind }) => kind === 'email' && pieces.has(id)).length
}
