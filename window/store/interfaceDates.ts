import * as days from '../../core/dates.ts'
import type { IsoDay, Moment } from '../../core/siteRecords.ts'
import { currentLanguage, t } from './interfaceLanguage.ts'

// Days in the interface language. A component that shows one also calls `useText`, so that it follows the language.

/** "17 juillet 2026" */
export function formatDate(day: string | undefined): string {
  return days.formatDate(day, currentLanguage())
}

/** "17/07/2026" */
export function formatDateShort(day: string | undefined): string {
  return days.formatDateShort(day, currentLanguage())
}

/** "vendredi 17 juillet" */
export function formatDateLong(day: string | undefined): string {
  return days.formatDateLong(day, currentLanguage())
}

/** When something happened, for a sentence that names both: "vendredi 17 juillet" and "09:05". */
export function dayAndTime(utc: string): { date: string; time: string } {
  return { date: formatDateLong(localToday(new Date(utc))), time: days.formatTime(utc) }
}

export function formatDeadlineShort(deadline: IsoDay | undefined): string {
  return deadline ? formatDateShort(deadline) : t('labels.noDeadline')
}

/** The machine's own day. */
export function localToday(now = new Date()): IsoDay {
  return days.localDay(now)
}

/** The machine's clock, "09:05:00". */
export function clockTime(now = new Date()): string {
  return `${days.formatTime(now)}:${String(now.getSeconds()).padStart(2, '0')}`
}

/** The stamp of a record made now, on the site's own day. */
export function time(today: IsoDay): Moment {
  return `${today}T${clockTime()}`
}

/** A file's moment in UTC as the machine's clock showed it; none for one that cannot have been yet. */
export function localMoment(utc: string, now = new Date()): Moment | undefined {
  const moment = new Date(`${utc}Z`)
  if (!days.isPossibleMoment(moment, now)) return undefined
  return `${localToday(moment)}T${clockTime(moment)}`
}
