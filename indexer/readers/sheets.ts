import { type DenseWorkSheet, read, utils } from '@e965/xlsx'
import type { DateConvention, IndexedFile } from '../../core/intakeRecords.ts'
import type { IsoDay, Language } from '../../core/records.ts'
import { mapRegisterSheets } from '../../core/workbook/registerSheet.ts'
import { readDateConvention } from '../../core/workbook/workbookDates.ts'
import { clean } from '../text.ts'
import { sanitizeWorkbook } from '../workbook.ts'

type WorkbookReading = Pick<IndexedFile, 'text' | 'pages' | 'register' | 'registerDates' | 'doubtful'>

export interface WorkbookToRead {
  language: Language
  /** What its name says. */
  name: string
  today: IsoDay
  /** Somebody else's workbook: nothing of it is for the register. */
  byMail: boolean
}

/** A workbook's text, and the lists in it that are or may be registers of actions. */
export function readRegisterWorkbook(
  bytes: Uint8Array,
  { language, byMail, ...named }: WorkbookToRead,
): WorkbookReading {
  const { text, rows, sheets, sheetNames } = readXlsx(bytes)
  const reading = { text, pages: Math.max(1, Math.ceil(rows.length / 40)) }
  const listed = (convention: DateConvention) =>
    (!byMail && mapRegisterSheets(sheets, language, convention, { ...named, sheetNames })) || []

  const lines = listed('day-first')
  const dates = readDateConvention(lines)
  const settled = dates.kind === 'resolved' && dates.convention !== 'day-first' ? listed(dates.convention) : lines
  const register = settled.filter((row) => !row.doubtful)
  const doubtful = settled.filter((row) => row.doubtful)
  const registerDates = dates.kind === 'undecidable' && readDateConvention(register)
  return {
    ...reading,
    ...(register.length > 0 && { register }),
    ...(registerDates && registerDates.kind === 'undecidable' && { registerDates }),
    ...(doubtful.length > 0 && { doubtful }),
  }
}

interface WorkbookContent {
  text: string
  /** Of all sheets, the empty ones left out. */
  rows: string[][]
  /** The rows of each sheet, where a merged cell counts for every line that it covers. */
  sheets: string[][][]
  sheetNames: string[]
}

export function readXlsx(bytes: Uint8Array): WorkbookContent {
  // Dense sheets: two filled cells far apart would otherwise keep the library busy with all that lies between them.
  const workbook = read(sanitizeWorkbook(bytes), { cellDates: true, dense: true })
  // A sheet may hold nothing but a chart.
  const worksheets = workbook.SheetNames.flatMap((name) => {
    const sheet = workbook.Sheets[name] as DenseWorkSheet | undefined
    return sheet?.['!data'] ? [{ name, sheet }] : []
  })
  const rows = worksheets.flatMap(({ sheet }) => rowsOf(sheet))
  const filled = worksheets
    .map(({ name, sheet }) => ({ name, lines: rowsOf(spreadMergedCells(sheet)) }))
    .filter(({ lines }) => lines.length > 0)
  return {
    text: clean(rows.map((row) => row.filter(Boolean).join(' · ').replace(/\s+/g, ' ')).join('\n')),
    rows,
    sheets: filled.map(({ lines }) => lines),
    sheetNames: filled.map(({ name }) => name),
  }
}

function rowsOf(sheet: DenseWorkSheet): string[][] {
  return utils
    .sheet_to_json<unknown[]>(sheet, { header: 1, UTC: true, raw: true, blankrows: false })
    .map((row) => Array.from(row, cellText))
    .filter((row) => row.some(Boolean))
}

/** A company written once beside its five actions is the owner of all five. */
function spreadMergedCells(sheet: DenseWorkSheet): DenseWorkSheet {
  const lines = sheet['!data'].map((line) => [...line])
  for (const { s: first, e: last } of sheet['!merges'] ?? []) {
    const cell = lines[first.r]?.[first.c]
    if (!cell) continue
    for (const line of lines.slice(first.r + 1, last.r + 1)) {
      if (line?.some((own) => own?.v !== undefined)) line[first.c] = cell
    }
  }
  return { ...sheet, '!data': lines }
}

function cellText(value: unknown): string {
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : dayOrTime(value)
  return value === undefined || value === null ? '' : String(value)
}

/** A time of day alone comes as one of the last day before workbooks begin to count. */
function dayOrTime(date: Date): string {
  const moment = date.toISOString()
  return moment < '1900' ? new Date(date.getTime() + 500).toISOString().slice(11, 16) : moment.slice(0, 10)
}
