// The tables of a workbook that has just been saved.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { fingerprint } from '../../fingerprint.ts'
import type { KnownList, ListFile, ListLine } from '../../siteState.ts'

export interface SavedTable extends WorkbookList {
  /** Where it stands, and what it says there. */
  file: ListFile
}

/**
 * The tables of a workbook as they stand there. What is done may have its own headings on a sheet, below what is open. It is a
 * part of the same list, unless something under these headings was ever open. `known` are the folder's lists.
 */
export function tablesOf(
  { path, date, savedAt = date, lists = [] }: IndexedFile,
  known: readonly Pick<KnownList, 'headings' | 'lines'>[],
): SavedTable[] {
  const wasOpen = ({ status, taken }: ListLine) => status === 'open' || taken?.status === 'open'
  const ofOpen = new Set(known.flatMap(({ headings, lines }) => (lines.some(wasOpen) ? headings : [])))
  const tables: SavedTable[] = []
  for (const table of lists) {
    const last = tables.at(-1)
    const isDone = !ofOpen.has(table.headings) && table.rows.every(({ status }) => status === 'closed')
    if (isDone && last?.sheet === table.sheet && last.kind === table.kind) {
      tables[tables.length - 1] = { ...last, rows: [...last.rows, ...table.rows] }
    } else tables.push({ ...table, file: { path, sheet: table.sheet, savedAt, said: whatItSays(table) } })
  }
  return tables
}

/** A program that touches a file changes nothing of this; somebody who remarks on a line in it does. */
function whatItSays({ rows, cells = '' }: WorkbookList): string {
  const lines = rows.map(({ deadline, deadlineCell = deadline, ...row }) =>
    [row.ref, row.description, row.owner, row.place, deadlineCell, row.status, row.statusCell].join('\n'),
  )
  return fingerprint([cells, ...lines].join('\n\n'))
}

/** What a list has last said on the sheet of a table. */
export function fileOn({ files }: KnownList, { file: { path, sheet } }: SavedTable): ListFile | undefined {
  return files.find((file) => file.path === path && file.sheet === sheet)
}

/** Whether a list has last said on its sheet what a table says there. */
export function hasSaid({ files }: KnownList, { file: { path, sheet, said } }: SavedTable): boolean {
  return files.some((file) => file.path === path && file.sheet === sheet && file.said === said)
}

/** The lines of some tables that may be actions. */
export function rowsOf(tables: readonly WorkbookList[]): RegisterRow[] {
  return tables.flatMap(({ kind, rows }) => (kind === 'other' ? [] : rows))
}
