// How a workbook writes its days. 03/09/2026 is never guessed: either another cell of the same register settles it, or
// the user does.

import { addDaysIso, daysFromToday, isValidIsoDate, isoDay } from '../../dates.ts'
import type { DateConvention, RegisterDates, RegisterRow } from '../../intakeRecords.ts'
import type { IsoDay } from '../../siteRecords.ts'
import { comparable } from '../../search/withoutAccents.ts'

type DateEvidence = 'none' | 'ambiguous' | DateConvention

type ConventionVerdict =
  | { kind: 'resolved'; convention: DateConvention }
  | RegisterDates
  | { kind: 'nothing-to-decide' }

/**
 * What the deadlines of a register say, together, about the order of day and month. Those without a year speak last,
 * and never against the usual order.
 */
export function readDateConvention(rows: RegisterRow[], usual?: DateConvention): ConventionVerdict {
  const cells = rows.flatMap(({ deadlineCell = '' }) => {
    const found = dayIn(deadlineCell)
    return found ? { cell: deadlineCell.trim(), evidence: evidenceOf(deadlineCell), hasYear: found.year !== '' } : []
  })
  const first = (wanted: DateEvidence, isWhole: boolean) =>
    cells.find(({ evidence, hasYear }) => evidence === wanted && hasYear === isWhole)?.cell

  const [dayFirst, monthFirst] = [first('day-first', true), first('month-first', true)]
  if (dayFirst && monthFirst) {
    return { kind: 'undecidable', reason: 'conflicting', samples: [dayFirst, monthFirst] }
  }
  const isWhole = Boolean(dayFirst ?? monthFirst)
  const isDayFirst = first('day-first', isWhole) !== undefined
  const isMonthFirst = first('month-first', isWhole) !== undefined && (isWhole || !usual)
  if (isDayFirst !== isMonthFirst) return { kind: 'resolved', convention: isDayFirst ? 'day-first' : 'month-first' }

  const ambiguous = first('ambiguous', true)
  return ambiguous ? { kind: 'undecidable', reason: 'ambiguous', samples: [ambiguous] } : { kind: 'nothing-to-decide' }
}

/** What one cell says about the order of day and month. */
export function evidenceOf(cell: string): DateEvidence {
  const [dayFirst, monthFirst] = readingsOf(dayIn(cell), A_LEAP_YEAR)
  if (dayFirst === monthFirst) return 'none'
  if (dayFirst && monthFirst) return 'ambiguous'
  return dayFirst ? 'day-first' : 'month-first'
}

/** The same rows with every deadline read again from its cell. */
export function applyDateConvention<Row extends RegisterRow>(
  rows: readonly Row[],
  convention: DateConvention,
  near?: IsoDay,
): Row[] {
  return rows.map((row) => ({
    ...row,
    deadline: row.deadlineCell ? workbookDate(row.deadlineCell, convention, near) : '',
  }))
}

/**
 * The day that a workbook's cell names, or '' when it names none: of several the new one. A missing year is the one
 * nearest to the day on which the cell was written; where that is unknown, 15/01 is no day. Nor is 03/09 as long as
 * nobody knows which of its numbers comes first.
 */
export function workbookDate(cell: string, convention: DateConvention | undefined, near?: IsoDay): IsoDay | '' {
  const found = dayIn(cell)
  if (!found) return near ? weekdayNear(cell, near) : ''
  const [dayFirst, monthFirst] = readingsOf(found, near)
  if (!convention && !found.year && dayFirst && monthFirst && dayFirst !== monthFirst) return ''
  return convention === 'month-first' ? monthFirst || dayFirst : dayFirst || monthFirst
}

/** Whether a cell has words in place of a day: "fin janvier", "S3". A dash is none, nor is a day that has lost its format. */
export function isWordsForDay(cell: string): boolean {
  return /\p{L}/u.test(cell) && !dayIn(cell) && !WEEKDAY_AND_DAY.test(comparable(cell).trim())
}

/** What a cell says beside its days, their weekdays and times. Undefined where it names no day. */
export function besideDay(cell: string): string | undefined {
  if (!/\d/.test(cell)) return undefined
  const text = inNumbers(cell)
  const rest = text.replace(DAY, ' ')
  if (rest === text) return undefined
  return rest
    .replace(WEEKDAY_OR_TIME, ' ')
    .replace(/[^a-z\d]+/g, ' ')
    .trim()
}

/**
 * The day to which a remark moves its line: "Reporté au 22/01 suite à la réunion du 14/12", "Moved from 17/12 to 22/01".
 * "Reported to the client 21/12" and "Décalé, fermeture du 24/12 au 03/01" move nothing.
 */
export function dayMovedTo(cell: string): string {
  return MOVED.exec(inNumbers(cell))?.[1] ?? ''
}

/** Year, if there is one, and two numbers of which either may be the month. */
interface FoundDay {
  year: string
  numbers: [string, string]
  /** Its order is certain. */
  isMonthFirst: boolean
}

/** Each month as people begin its name, in French and English. */
const MONTHS = [
  'jan(?:[vu][a-z]*)?',
  'fe[vb][a-z]*',
  'mar(?:s|ch)?',
  'avr(?:il)?|apr(?:il)?',
  'mai|may',
  'juin|june?',
  'jui?l[a-z]*',
  'aout|aug(?:ust)?',
  'sep(?:t[a-z]*)?',
  'oct(?:o[a-z]*)?',
  'nov(?:e[a-z]*)?',
  'dec(?:e[a-z]*)?',
].map((name) => new RegExp(`^(?:${name})$`))

/** "15 janvier 2027", "1st of Feb", "15-Jan-27", "12/15 janvier" */
const DAY_MONTH = new RegExp(
  String.raw`(?<![a-z\d/.])(?:\d\d?[/-])?(\d\d?)(?:er|st|nd|rd|th)?[\s.-]*(?:of )?([a-z]{3,})` +
    String.raw`(?:[\s.,-]+(\d{4}|[2-9]\d)(?![\d:h%/]))?`,
  'g',
)
/** "January 15th, 2027", "Jan 8". "Jan 27" is a month. */
const MONTH_DAY =
  /(?<![a-z])([a-z]{3,})\.? (\d\d?(?:st|nd|rd|th|(?=,? \d{4}))|1?\d|2[0-3])(?:,? (\d{4}))?(?![\d:h%/.-])/g
/** Numbers that are no part of longer ones, nor of a duration: "10/15 jours". */
const DAY = new RegExp(
  String.raw`(?<![a-z\d]|\d[/.-])(\d{4}|\d\d?)([/.-])(\d\d?)(?:[/.-](\d{4}|\d\d?))?` +
    String.raw`(?![\d%]|[/.-]\d| ?(?:j|jours?|sem[a-z]*|mois|days?|weeks?|months?)\b)`,
  'g',
)
const NO_YEAR = '0000'
/** Without a year, "01/27" is a month. */
const LAST_DAY_BEFORE_YEARS = 23
/** It has a 29 February. */
const A_LEAP_YEAR = '2024-01-01'

const WEEKDAY = [
  '(?:lun|mar|mercre|jeu|vendre|same)di|dimanche|(?:mon|tues|wednes|thurs|fri|satur|sun)day',
  'lun|mar|mer|jeu|ven|sam|dim|mon|tues?|wed|thu(?:rs?)?|fri|sat|sun',
].join('|')
/** "lundi 18", "by Fri 15th" */
const WEEKDAY_AND_DAY = new RegExp(
  String.raw`^(?:(?:pour|avant|by|for|before) )?(?:le )?(?!mar \d)(${WEEKDAY})\.? (?:le |the )?(\d\d?)(?:er|st|nd|rd|th)?$`,
)
const WEEKDAYS = ['dim sun', 'lun mon', 'mar tue', 'mer wed', 'jeu thu', 'ven fri', 'sam sat']
const TIME = String.raw`\d\d?(?:[:h]\d\d[\d:.]*z?|h)(?: ?[ap]m)?`
const WEEKDAY_OR_TIME = new RegExp(String.raw`\b(?:${WEEKDAY}|t?${TIME})\b`, 'g')
const MOVED = new RegExp(
  String.raw`^(?:(?:report|decal|repouss)ee?s?|moved|postponed|rescheduled)\b(?: (?:du|from) [\d/. -]+)?` +
    String.raw`[^\d.,;]*\b(?:au|a|to|until) (?:(?:${WEEKDAY})\.? )?(${DAY.source})`,
)

/** A cell with the names of its months in numbers, and ranges like "13/01-15/01" in two. */
function inNumbers(cell: string): string {
  function named(text: string, day: string, name: string, year = NO_YEAR): string {
    const month = MONTHS.findIndex((names) => names.test(name)) + 1
    return month > 0 ? `${isoDay(year.length === 2 ? `20${year}` : year, month, Number.parseInt(day))} ` : text
  }
  return comparable(cell)
    .replace(DAY_MONTH, named)
    .replace(MONTH_DAY, (text, name, day, year) => named(text, day, name, year))
    .replace(/(?<!\d)(\d\d?) (\d\d?) (\d{4})(?!\d)/g, '$1/$2/$3')
    .replace(/(?<=\d)-(?=\d\d?\/\d)/g, ' au ')
}

/** What stands before a day that doesn't say until when, unless "pour le", "by" or the like comes in between. */
const NOT_UNTIL = new RegExp(
  String.raw`\b(?:${[
    // something done, a reminder, or a paper
    'fait|done|recue?|received|envoyee?|sent|(?:relanc|rappel|chas|remind|demand|request)[a-z]*|asked',
    'cf|voir|see|selon|suivant|per|cr|pv|planning|mail|courrier|devis|letter|minutes',
    // a beginning
    'depuis|since|from|a (?:partir|compter)|apres|after|des|(?:pas|not) (?:avant|before)',
    '(?:semaine|sem|week|wk) (?:du|of|commencing)|w/?c',
    // the day that held before
    'was|ex|initial[a-z]*|orig[a-z]*|anciens?|1er|premier|first|au lieu|instead|(?:report|decal|repouss)[a-z]* du',
  ].join('|')})\b(?!.*\b(?:pour|avant|au|for|by|before|to|until|now)\b)`,
)
/** What stands behind a day that isn't agreed, or no longer holds. */
const NOT_HELD = new RegExp(
  String.raw`^[^a-z\d]*(?:a confirmer|a valider|previsionnel|tbc|to be confirmed|provisional|` +
    String.raw`report|postponed|annul|cancelled)|\?`,
)

/** The last day of a cell that says until when. */
function dayIn(cell: string): FoundDay | undefined {
  if (!/\d/.test(cell)) return undefined
  const text = inNumbers(cell)
  let found: FoundDay | undefined
  let isUntil = true
  let end = 0
  for (const match of text.matchAll(DAY)) {
    const before = text
      .slice(end, match.index)
      .split(/[,;(]| - /)
      .at(-1)!
    // "Relancé le 03/12 et le 10/12"
    if (/[a-z]/.test(before.replace(/\b(?:le|et|on|and)\b/g, ''))) isUntil = !NOT_UNTIL.test(before)
    if (isUntil) found = toDay(match) ?? found
    end = match.index + match[0].length
  }
  return NOT_HELD.test(text.slice(end)) ? undefined : found
}

function toDay([, first = '', separator, second = '', third = '']: RegExpMatchArray): FoundDay | undefined {
  const isYearFirst = first.length === 4
  // "1.2" is a chapter.
  if (!isYearFirst && !third && separator !== '/' && second.length < 2) return undefined
  const year = isYearFirst ? first.replace(NO_YEAR, '') : third.length === 2 ? `20${third}` : third
  const numbers: FoundDay['numbers'] = isYearFirst ? [second, third] : [first, second]
  const [low, high] = numbers.map(Number).toSorted((one, other) => one - other)
  return low! <= 12 && high! <= 31 ? { year, numbers, isMonthFirst: isYearFirst } : undefined
}

/** A found day, read day first and month first; '' where that gives none. */
function readingsOf(found: FoundDay | undefined, near?: IsoDay): [dayFirst: IsoDay | '', monthFirst: IsoDay | ''] {
  if (!found) return ['', '']
  const { year, isMonthFirst } = found
  const [first, second] = found.numbers
  const read = (month: string, day: string) => {
    return year ? (isValidIsoDate(isoDay(year, month, day)) ?? '') : near ? nearestDay(month, day, near) : ''
  }
  const monthFirst = !year && !isMonthFirst && Number(second) > LAST_DAY_BEFORE_YEARS ? '' : read(first, second)
  return [isMonthFirst ? monthFirst : read(second, first), monthFirst]
}

/** The nearest day of that number on which that weekday falls, if it isn't months away. */
function weekdayNear(cell: string, near: IsoDay): IsoDay | '' {
  const [, name = '', number = ''] = WEEKDAY_AND_DAY.exec(comparable(cell).trim()) ?? []
  if (!name) return ''
  const weekday = WEEKDAYS.findIndex((names) => names.includes(name.slice(0, 3)))
  for (let distance = 0; distance <= 31; distance += 1) {
    for (const day of [addDaysIso(near, distance), addDaysIso(near, -distance)]) {
      if (Number(day.slice(8)) === Number(number) && new Date(`${day}T12:00`).getDay() === weekday) return day
    }
  }
  return ''
}

function nearestDay(month: string, day: string, near: IsoDay): IsoDay | '' {
  const days = [-1, 0, 1].flatMap((years) => isValidIsoDate(isoDay(Number(near.slice(0, 4)) + years, month, day)) ?? [])
  const distance = (other: IsoDay) => Math.abs(daysFromToday(other, near))
  return days.toSorted((one, other) => distance(one) - distance(other))[0] ?? ''
}
