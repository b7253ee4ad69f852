import type { WorksheetContext } from '../../../core/worksheetRecords.ts'
import { short } from './shortenPiece.ts'

const LONGEST = 300

/**
 * A promise may be as long as its mail, and a worksheet names each twice. A model reads the beginnings alone; where it
 * writes one down again, the whole promise takes its place.
 */
export function promisesCutIn({ pieces, emails }: Pick<WorksheetContext, 'pieces' | 'emails'>) {
  const promises = [...pieces, ...emails].flatMap(({ commitments = [] }) => commitments)
  const long = new Set(promises.flatMap(({ description }) => (description.length > LONGEST ? description : [])))
  // Some begin alike, so each is cut at a place of its own.
  const cuts = [...long].map((whole, at) => ({ whole, cut: short(whole, LONGEST - (at % 100)) }))
  function withAll<T>(value: T, change: (text: string) => string): T {
    if (cuts.length === 0) return value
    return JSON.parse(JSON.stringify(value), (_, member) => (typeof member === 'string' ? change(member) : member)) as T
  }
  return {
    cut: <T>(sheet: T): T =>
      withAll(sheet, (text) => cuts.reduce((rest, { whole, cut }) => rest.replaceAll(whole, () => cut), text)),
    restore: <T>(answer: T): T =>
      withAll(answer, (text) => cuts.reduce((rest, { whole, cut }) => rest.replaceAll(cut, () => whole), text)),
  }
}
