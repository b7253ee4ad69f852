import { formatTime } from '../../core/dates.ts'
import { localToday } from '../store/interfaceDates.ts'

const NAMED = 'reunion-'

/** The name of a recording that starts now, without the number of its part. */
export function recordingName(meetingDate: string, start: number): string {
  return `${NAMED}${meetingDate || localToday()}-${formatTime(start).replace(':', 'h')}`
}

/** Whether a source is a meeting that was recorded here: it bears the recording's name. */
export function isRecorded({ label }: { label: string }): boolean {
  return label.startsWith(NAMED)
}
