// How a report is numbered. The first that is made here goes on from the number under which the firms know the last one,
// as the name of its file gives it.

import { comparable } from '../search/foldedLetters.ts'

/** Report 7 of the site KPR is KPR-007. */
export function formatReportRef(siteCode: string, number: number): string {
  return `${siteCode}-${String(number).padStart(3, '0')}`
}

const MONTHS =
  'janv|fevr?|mars|avr|mai|juin|juil|aout|sept|oct|nov|dec|jan|feb|apr|may|june?|july?|aug|march|april|january|february'
/** A day, a month, a year or a week, written in any of the ways that names have. */
const DATES = [
  /(?<!\d)(?:19|20)\d\d[-./ ]?\d\d[-./ ]?\d\d(?!\d)/g,
  /(?<!\d)\d{1,2}[-./ ]\d{1,2}[-./ ](?:(?:19|20)\d\d|\d\d)(?!\d)/g,
  new RegExp(
    String.raw`(?:\b(?:du|le) +)?(?<!\d)(?:\d{1,2}(?:er|st|nd|rd|th)? +)?\b(?:${MONTHS})[a-z]*\.?(?: +\d{4})?\b`,
    'g',
  ),
  /\b(?:du|le) +\d{1,2}\b(?! *-)/g,
  /(?<!\d)\d{6}(?!\d)|(?<!\d)\d{8}(?!\d)/g,
  /\bs(?:em(?:aine)?)? ?\d{1,2}\b/g,
  /(?<!\d)(?:19|20)\d\d(?!\d)/g,
]
const WORDS = '(?:de|la|of|chantier|reunion|seance|hebdo|hebdomadaire|opc|site|meeting|report)'
const SIGN = String.raw`(?:n *[°ºo]?\.? ?|no\.? ?|num(?:ero)?\.? ?|# ?)?`
const NUMBER = String.raw`0*(\d{1,3})(?:bis|ter)?(?![\d.,/]*\d|[a-z])`
const REPORT = new RegExp(
  String.raw`(?<![a-z])(?:crc?|comptes? rendus?|report|minutes)(?: +${WORDS})* *${SIGN}${NUMBER}`,
)
/** In the folder of reports a name need not say what it is: "14", "Réunion 14", "PAR-014". */
const FILED = new RegExp(
  String.raw`^(?:(?:reunion|seance|meeting|chantier) +)*${SIGN}${NUMBER}|^[a-z\d]{1,4} 0*(\d{3,4})(?!\d)`,
)
/** What is about a report, or will be one. */
const OTHERS =
  /\b(?:ordre du jour|odj|agenda|projet|modele|trame|brouillon|annexes?|observations?|convocation|template|draft)\b/
/** Numbers of something else that may follow: a version, a lot, a building. */
const FURTHER = /\b(?:v|ver|version|ind|indice|rev|lots?|bat|batiment|phase|tranche|zone|page|p) *\d+\b|\(\d\)/g

/** Undefined where a name leaves any doubt. */
export function reportNumberIn(fileName: string, isFiled = false): number | undefined {
  let name = comparable(fileName.replace(/\.[a-z]\w{1,4}$/i, ''))
  for (const date of DATES) name = name.replace(date, ' | ')
  name = name.replace(/[-_–—\s]+/g, ' ').trim()
  if (OTHERS.test(name)) return undefined
  const found = REPORT.exec(name) ?? (isFiled ? FILED.exec(name.replace(/^[| ]+/, '')) : null)
  if (!found) return undefined
  const after = name.slice(name.indexOf(found[0]) + found[0].length).replace(FURTHER, '')
  return /\d/.test(after) ? undefined : Number(found[1] ?? found[2]) || undefined
}

/** The highest number of a site's reports that were made elsewhere, 0 without any. */
export function lastNumberIn(names: readonly string[], isFiled = false): number {
  return Math.max(0, ...names.map((name) => reportNumberIn(name, isFiled) ?? 0))
}
