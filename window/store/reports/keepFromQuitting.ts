import { LONGEST_ANSWER_MS } from '../../../core/models/modelTimeLimits.ts'
import { drafts, isMailPending } from './reportDrafts.ts'
import { getState } from '../state.ts'

type BusyReason = 'recording' | 'sending' | 'run'

let isRecording = (): boolean => false
let endRecordings = async (): Promise<void> => {}

/** The recorder tells whether any site records, or is starting or stopping to, and how all of that ends at once. */
export function watchRecordings(isAnyRecording: () => boolean, endAll: () => Promise<void>): void {
  isRecording = isAnyRecording
  endRecordings = endAll
}

/** Files what was recorded until now. The machine is about to go, and nobody is asked. */
export function fileRecordings(): Promise<void> {
  return endRecordings()
}

let awaited = 0

/** Keeps the window open until an answer is there that closing would not wait for. */
export async function stayOpenFor<Answer>(answer: Promise<Answer>): Promise<Answer> {
  awaited++
  return answer.finally(() => awaited--)
}

/** What the window must not be interrupted in, or null. */
export function deskBusy(): BusyReason | null {
  if (isRecording()) return 'recording'
  return awaited > 0 ? 'sending' : reportWorkInProgress()
}

/** What keeps the window busy with reports and reviews, on any site. */
export function reportWorkInProgress(): 'sending' | 'run' | null {
  const { reportDraft, rewrites } = getState()
  const all = [...drafts.values(), reportDraft]
  if (all.some((draft) => draft && isMailPending(draft.sending))) return 'sending'
  // A review that takes longer than any answer may never end, and closing ends it.
  const reviewing = Object.values(rewrites).some(({ state, since, unasked }) => {
    return state === 'in-progress' && !unasked && Date.now() - since < LONGEST_ANSWER_MS
  })
  return reviewing || all.some((draft) => draft?.phase === 'run') ? 'run' : null
}
