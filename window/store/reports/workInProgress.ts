import { reportWorkInProgress } from './drafts.ts'

export type BusyReason = 'recording' | 'sending' | 'run'

let isRecording = (): boolean => false

/** The recorder tells whether any site records, or is starting or stopping to. */
export function watchRecordings(isAnyRecording: () => boolean): void {
  isRecording = isAnyRecording
}

/** What the window must not be interrupted in, or null. */
export function deskBusy(): BusyReason | null {
  return isRecording() ? 'recording' : reportWorkInProgress()
}
