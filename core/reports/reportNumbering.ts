// How a report is numbered. The first that is made here goes on from those that the site's folder holds, as the names of
// their files give it.

import { comparable } from '../search/withoutAccents.ts'
import { liesWithReports } from '../siteFolderNames.ts'
import { patternOf } from '../wording/patternOfText.ts'

/** Report 7 of the site KPR is KPR-007. */
export function formatReportRef(siteCode: string, number: number): string {
  return `${siteCode}-${String(number).padStart(3, '0')}`
}

/** Whether a file is one of the site's own reports, where these are filed, or a signed copy. `path` begins in the site's folder. */
export function isOwnReport(path: string, siteCode: string): boolean {
  return liesWithReports(path) && /\.pdf$/i.test(path) && referenceIn(fileNameOf(path), siteCode) !== undefined
}

/** The code in the names of the reports that a new site's folder holds: it was a site before. None where there are several. */
export function codeInReports(files: readonly string[]): string | undefined {
  const codes = new Set(files.flatMap((file) => /^([A-Z\d]{1,4})-\d{3,}(?: — .+)?\.pdf$/.exec(file)?.[1] ?? []))
  // "CR-014.pdf" and "2026-014.pdf" are the reports of any site.
  const [code, other] = [...codes].filter((found) => comparable(found).replace(PLAIN, ''))
  return other ? undefined : code
}

export interface Numbering {
  /** The next free number. Undefined where the folder leaves a doubt. */
  next: number | undefined
  /** The last that was issued under the site's own references, 0 without any. */
  last: number
  /** The files that bear a number of our own series. */
  taken: ReadonlyMap<number, string>
}

/** `issued` are the numbers of the site's own reports, `files` the reports of its folder, by name or by "folder/name". */
export function numberingOf(siteCode: string, issued: readonly number[], files: readonly string[]): Numbering {
  const inOurs = files.flatMap((file) => numberedFile(file, referenceIn(fileNameOf(file), siteCode)))
  const known = issued.length > 0 ? issued : inOurs.map(({ number }) => number)
  const elsewhere = seriesToFollow(files)
  if (known.length === 0) {
    const after = elsewhere.length > 0 ? highest(elsewhere.map(({ number }) => number)) + 1 : undefined
    return { next: files.length === 0 ? 1 : after, last: 0, taken: new Map() }
  }
  // One that has the numbers of our own reports too runs beside them: it is the architect's.
  const own = new Set([...known, ...inOurs.map(({ number }) => number)])
  const followed = elsewhere.some(({ number }) => own.has(number)) ? [] : elsewhere
  const taken = new Map([...followed, ...inOurs].map(({ number, file }) => [number, fileNameOf(file)]))
  const last = highest(known)
  let next = last + 1
  while (taken.has(next)) next++
  return { next, last, taken }
}

export function isNumberFree({ last, taken }: Numbering, number: number): boolean {
  return number > last && !taken.has(number)
}

interface NumberedFile {
  file: string
  number: number
}

/** The reports of the one series that the folder holds, or of the one that says OPC. None where there are several. */
function seriesToFollow(files: readonly string[]): NumberedFile[] {
  const read = files.flatMap((file) => {
    const { number, series } = reportNumberIn(fileNameOf(file)) ?? {}
    return numberedFile(file, number).map((numbered) => ({ ...numbered, series }))
  })
  const ofCoordinator = read.filter(({ file }) => /(?<![a-z])opc(?![a-z])/i.test(file))
  const candidates = ofCoordinator.length > 0 ? ofCoordinator : read
  return new Set(candidates.map(({ series }) => series)).size > 1 ? [] : candidates
}

const MONTH = '(?:jan|fe[vb]|mars|march|a[vp]r|mai|may|jui|ju[nl]|aou|aug|sep|oct|nov|dec)[a-z]*'
const DATE = new RegExp(
  String.raw`(?<!\d)(?:\d{4}([-. ]?)\d\d\1\d\d|\d{1,2}([-./ ])\d{1,2}\2(?:\d{4}|\d\d)|\d{1,2}(?:er)? ${MONTH})(?!\d)`,
  'g',
)
const WORD = String.raw`(?<![a-z])(?:crc?|pv|comptes?[- ]rendus?|report|minutes|meeting|(?<![a-z].*)reunion)`
const FILLER = '(?:de|chantier|site|reunion|report|opc)'
/** A number that follows a word for a report, or a "n°" behind one. */
const REPORT = new RegExp(
  String.raw`${WORD}(?:(?:[- ]+${FILLER})*[- ]*|[^\d|]*(?<![a-z])n[°ºo.]+ *)(\d{1,3})(?!\d|[-./ ]+\d)`,
)
const PLAIN = new RegExp(String.raw`${WORD}|(?<![a-z])(?:${FILLER}|no?)(?![a-z])|[^a-z]+`, 'g')
/** What is written before its meeting, or before its report is. */
const AHEAD = /\b(?:ordre du jour|odj|agenda|convocation|projet|brouillon|draft)\b/

/** Its series is what else the name says before the number: "CR MOE n°58" is of another than "CR n°14". */
export function reportNumberIn(fileName: string): { number: number; series: string } | undefined {
  const name = comparable(fileName)
    .replace(/[_\s]+/g, ' ')
    .replace(DATE, '|')
  const found = AHEAD.test(name) ? null : REPORT.exec(name)
  if (!found || Number(found[1]) === 0) return undefined
  const before = name.slice(0, found.index + found[0].length)
  return { number: Number(found[1]), series: before.replace(PLAIN, ' ').replace(/ +/g, ' ').trim() }
}

/** "KPR-007.pdf", "KPR-007 — 2026-12-01.pdf", "Copie de KPR-007 signé.pdf"; "KPR-2026-12-01.pdf" bears a day alone. */
function referenceIn(fileName: string, siteCode: string): number | undefined {
  const reference = new RegExp(String.raw`(?<![a-z\d])${patternOf(comparable(siteCode))}-(\d{3})(?!\d)`)
  const [, number] = reference.exec(comparable(fileName)) ?? []
  return number === undefined ? undefined : Number(number)
}

function numberedFile(file: string, number: number | undefined): NumberedFile[] {
  return number ? [{ file, number }] : []
}

function fileNameOf(file: string): string {
  return file.replace(/^.*[\\/]/, '')
}

function highest(numbers: readonly number[]): number {
  return Math.max(...numbers)
}
