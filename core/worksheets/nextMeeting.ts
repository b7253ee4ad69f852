import type { IsoDay, Language } from '../siteRecords.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { lastMeetingReport } from './issuedReports.ts'

interface UpcomingMeeting {
  number: number
  date: IsoDay
  time: string
  place: string
}

/** The meeting that the last report announced, as long as it lies ahead. */
export function nextMeeting(ctx: WorksheetContext): UpcomingMeeting | undefined {
  const announced = lastMeetingReport(ctx)?.nextMeeting
  const number = nextMeetingNumber(ctx)
  return number && announced && announced.date >= ctx.today ? { ...announced, number } : undefined
}

/** Unknown before the first meeting report: the site may have met twenty times before it was kept here. */
export function nextMeetingNumber(ctx: WorksheetContext): number | undefined {
  return lastMeetingReport(ctx) && 1 + ctx.reports.reduce((highest, report) => Math.max(highest, report.number), 0)
}

/** An hour, then minutes written 9h30, 9 heures 30, 9:30 or, before am or pm only, 9.30. */
const TIME = /(\d{1,2})(?:(\s*(?:heures?|h)\s*)(\d{2})?|(:)(\d{2})|(\.)(\d{2})(?=\s*[ap]\.?m))?(?:\s*([ap])\.?m\.?)?/gi

const BEFORE_A_TIME = /(?<![\p{L}\p{N}])(?:a|à|at|vers|around)\s*$/u
const BEFORE_A_DURATION = /(?<![\p{L}\p{N}])(?:de|d|for|pendant|during)\s*$/u

/** Reads the time of the site meetings out of free text such as "le mardi à 9h (durée 1h30)". */
export function meetingTime(cadence: string, language: Language): string | undefined {
  let best: { hour: number; minutes: string; score: number } | undefined
  for (const match of cadence.matchAll(TIME)) {
    const meridiem = match[8]?.toLowerCase()
    if (!(match[2] ?? match[4] ?? match[6] ?? meridiem)) continue
    const minutes = match[3] ?? match[5] ?? match[7]
    const hour = onTheClock(Number(match[1]), meridiem)
    if (hour > 23 || Number(minutes ?? 0) > 59) continue

    const before = cadence.slice(0, match.index).toLowerCase()
    const score =
      (BEFORE_A_TIME.test(before) ? 4 : 0) - (BEFORE_A_DURATION.test(before) ? 4 : 0) + (minutes || meridiem ? 1 : 0)
    if (!best || score > best.score) best = { hour, minutes: minutes ?? '00', score }
  }
  return best && `${best.hour}${language === 'en' ? ':' : 'h'}${best.minutes}`
}

function onTheClock(hour: number, meridiem: string | undefined): number {
  if (meridiem === 'p' && hour < 12) return hour + 12
  return meridiem === 'a' && hour === 12 ? 0 : hour
}
