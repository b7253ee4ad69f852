// Everything about days. Days are worded from the tables below and never from the runtime's locale
// data, so that the main part, the indexer and the window write the same worksheet.

import type { IsoDay, Language, Moment } from './siteRecords.ts'

/** Shown in place of a day or a time that is missing or cannot be read. */
export const NO_DATE = '—'

const NAMES = {
  fr: {
    months: 'janvier février mars avril mai juin juillet août septembre octobre novembre décembre'.split(' '),
    weekdays: 'dimanche lundi mardi mercredi jeudi vendredi samedi'.split(' '),
  },
  en: {
    months: 'January February March April May June July August September October November December'.split(' '),
    weekdays: 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' '),
  },
}

/** The day that a text begins with, when it is a real one between 1900 and 2200. */
export function isValidIsoDate(value: string | null | undefined): IsoDay | undefined {
  return value && calendarDay(value) ? value.slice(0, 10) : undefined
}

/** "17 juillet 2026", "17 July 2026" */
export function formatDate(iso: string | undefined, language: Language): string {
  const day = calendarDay(iso)
  return day ? `${day.getUTCDate()} ${monthOf(day, language)} ${day.getUTCFullYear()}` : NO_DATE
}

/** "17/07/2026" in both languages */
export function formatDateShort(iso: string | undefined, _language: Language): string {
  const day = isValidIsoDate(iso)
  return day ? `${day.slice(8)}/${day.slice(5, 7)}/${day.slice(0, 4)}` : NO_DATE
}

/** "vendredi 17 juillet", "Friday, 17 July" */
export function formatDateLong(iso: string | undefined, language: Language): string {
  const day = calendarDay(iso)
  if (!day) return NO_DATE
  const weekday = namesOf(language).weekdays[day.getUTCDay()]
  return `${weekday}${language === 'en' ? ',' : ''} ${day.getUTCDate()} ${monthOf(day, language)}`
}

/** A day inside running text. English names the month: 03/09/2026 is two days to a British and an American reader. */
export function proseDate(iso: string | undefined, language: Language): string {
  return language === 'en' ? formatDate(iso, language) : formatDateShort(iso, language)
}

/** The machine's own day at a moment. */
export function localDay(moment: Date): IsoDay {
  return isoDay(moment.getFullYear(), moment.getMonth() + 1, moment.getDate())
}

/** The local clock time of a moment, "09:05". */
export function formatTime(value: Date | Moment | number): string {
  const moment = new Date(value)
  return Number.isNaN(moment.getTime()) ? NO_DATE : `${twoDigits(moment.getHours())}:${twoDigits(moment.getMinutes())}`
}

/** Whether something can have been written at that moment. Clocks differ, but not by more than a day. */
export function isPossibleMoment(moment: Date, now: Date): boolean {
  return moment.getUTCFullYear() >= 1900 && moment.getTime() <= now.getTime() + 86_400_000
}

/** Whole days from today to a day, negative when it is past. */
export function daysFromToday(iso: IsoDay, today: IsoDay): number {
  return Math.round((utcNoon(iso).getTime() - utcNoon(today).getTime()) / 86_400_000)
}

export function addDaysIso(iso: IsoDay, days: number): IsoDay {
  const day = utcNoon(iso)
  day.setUTCDate(day.getUTCDate() + days)
  return isoDay(day.getUTCFullYear(), day.getUTCMonth() + 1, day.getUTCDate())
}

export function isoDay(year: number | string, month: number | string, day: number | string): IsoDay {
  return `${year}-${twoDigits(month)}-${twoDigits(day)}`
}

function twoDigits(value: number | string): string {
  return String(value).padStart(2, '0')
}

function namesOf(language: Language) {
  return language === 'en' ? NAMES.en : NAMES.fr
}

function monthOf(day: Date, language: Language): string {
  return namesOf(language).months[day.getUTCMonth()] ?? ''
}

function calendarDay(value: string | undefined): Date | undefined {
  if (!value || !/^\d{4}-\d\d-\d\d/.test(value)) return undefined
  const day = utcNoon(value)
  // Not the year of `day`, which takes 0026 for 1926.
  const year = Number(value.slice(0, 4))
  const real = day.getUTCMonth() + 1 === Number(value.slice(5, 7)) && day.getUTCDate() === Number(value.slice(8, 10))
  return real && year >= 1900 && year <= 2200 ? day : undefined
}

// A day has no time zone: counting in UTC keeps daylight-saving changes out of it.
function utcNoon(iso: IsoDay): Date {
  return new Date(Date.UTC(Number(iso.slice(0, 4)), Number(iso.slice(5, 7)) - 1, Number(iso.slice(8, 10)), 12))
}
