import { reportWorkInProgress } from './reportDrafts.ts'

export type BusyReason = 'recording' | 'sending' | 'run'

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

/** What the window must not be interrupted in, or null. */
export function deskBusy(): BusyReason | null {
  return isRecording() ? 'recording' : reportWorkInProgress()
}
