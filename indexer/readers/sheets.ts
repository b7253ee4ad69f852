import { read, utils } from '@e965/xlsx'
import type { IndexedFile } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/records.ts'
import { mapRegisterSheets } from '../../core/registerSheet.ts'
import { applyDateConvention, readDateConvention } from '../../core/workbookDates.ts'
import { clean } from '../text.ts'
import { sanitizeWorkbook } from '../workbook.ts'

type WorkbookReading = Pick<IndexedFile, 'text' | 'pages' | 'register' | 'registerDates'>

/** A workbook's text, and the register of actions that it may hold. */
export function readRegisterWorkbook(bytes: Uint8Array, language: Language): WorkbookReading {
  const { text, rows, sheets } = readXlsx(bytes)
  const reading = { text, pages: Math.max(1, Math.ceil(rows.length / 40)) }
  const register = mapRegisterSheets(sheets, language)
  if (!register) return reading

  const dates = readDateConvention(register)
  if (dates.kind === 'resolved') return { ...reading, register: applyDateConvention(register, dates.convention) }
  return dates.kind === 'undecidable' ? { ...reading, register, registerDates: dates } : { ...reading, register }
}

export function readXlsx(bytes: Uint8Array): { text: string; rows: string[][]; sheets: string[][][] } {
  // Dense sheets: two filled cells far apart would otherwise keep the library busy with all that lies between them.
  const workbook = read(sanitizeWorkbook(bytes), { cellDates: true, dense: true })
  const sheets = workbook.SheetNames.map((name) => rowsOf(workbook.Sheets[name] ?? {})).filter(
    (rows) => rows.length > 0,
  )
  const rows = sheets.flat()
  return { text: clean(rows.map((row) => row.filter(Boolean).join(' · ')).join('\n')), rows, sheets }
}

function rowsOf(sheet: object): string[][] {
  return utils
    .sheet_to_json<unknown[]>(sheet, { header: 1, UTC: true, raw: true, blankrows: false })
    .map((row) => Array.from(row, cellText))
    .filter((row) => row.some(Boolean))
}

function cellText(value: unknown): string {
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString().slice(0, 10)
  return value === undefined || value === null ? '' : String(value)
}
