// Where the lists of a sheet begin: under the line that reads most like headings, whatever titles stand above it.

import { type Field, fieldOf, isBare, isValue, looksLikeHeading, mentions, plainHeading } from './headings.ts'
import { type Column, type Columns, columnsOf } from './registerColumns.ts'

export interface Table {
  columns: Column[]
  /** Which columns answer for each field. */
  fields: Columns
  lines: string[][]
  /** The lines above its header, cells between bars. */
  titles: string[]
}

/** A header lies among the first lines of its sheet. */
const HEADER_LINES = 15

/** The lists of a sheet: each runs from its header to the next one. */
export function tablesOf(rows: string[][]): Table[] {
  const first = firstHeader(rows.slice(0, HEADER_LINES))
  if (first < 0) return []

  const tables: Table[] = []
  const titles = rows.slice(0, first).map((row) => row.filter(Boolean).join(' | '))
  for (let start = first; start < rows.length;) {
    const { headings, height } = headerAt(rows, start)
    let end = start + height
    while (end < rows.length && !isPlainHeader(rows[end]!)) end++
    const lines = rows.slice(start + height, end)
    const columns = headings.map((heading, at) => ({
      at,
      heading,
      cells: lines.flatMap((line) => line[at]?.trim() || []),
    }))
    tables.push({ columns, fields: columnsOf(columns), lines, titles })
    start = end
  }
  return tables
}

/** The first line that could be nothing else, or the one that reads most like headings; -1 without any. */
function firstHeader(rows: string[][]): number {
  const certain = rows.findIndex(isPlainHeader)
  if (certain >= 0) return certain
  const weights = rows.map(headingWeight)
  const heaviest = Math.max(...weights)
  return heaviest > 0 ? weights.indexOf(heaviest) : -1
}

/** How much a line reads like the headings of a list of actions; 0 where it can't be its header. */
function headingWeight(row: string[]): number {
  const cells = row.map(plainHeading).filter(Boolean)
  const named = new Map<Field, number>()
  for (const [at, cell] of cells.entries()) {
    if (isValue(cell) || !looksLikeHeading(cell) || isLabel(cell, cells[at + 1])) continue
    const field = fieldOf(cell)
    if (field) named.set(field, Math.max(isBare(cell) ? 2 : 1, named.get(field) ?? 0))
    // "N° action" and "Responsable de l’action" speak of actions too.
    if (mentions(cell, 'description')) named.set('description', Math.max(0, named.get('description') ?? 0))
  }
  const others = [...named.keys()].filter((field) => !['description', 'status', 'place'].includes(field))
  const weights = [...named.values()]
  // A sentence beside a name may hold the same words by chance.
  const certain = weights.includes(2) || named.size >= 4
  return certain && named.has('description') && others.length > 0 ? weights.reduce((sum, weight) => sum + weight) : 0
}

/** "Numéro d’affaire :" before "214" is a label, although its words would do for a heading. */
function isLabel(cell: string, next = ''): boolean {
  return (fieldOf(cell) === 'ref' && isValue(next)) || (cell.endsWith(':') && next !== '' && !next.endsWith(':'))
}

/** Made of headings, and therefore no title above them nor a line of data below. */
function isPlainHeader(row: string[]): boolean {
  const cells = row.map(plainHeading).filter(Boolean)
  const bare = cells.filter(isBare)
  const named = new Set(bare.map(fieldOf))
  const plain = named.has('description') && named.size > 1 && bare.length * 2 > cells.length
  return plain && !cells.some(isValue) && headingWeight(row) > 0
}

/** Merged headings may stand over a second line of finer ones. */
function headerAt(rows: string[][], start: number): { headings: string[]; height: number } {
  const above = rows[start]!.map(plainHeading)
  const below = rows[start + 1]?.map(plainHeading)
  if (!below || !areFiner(below)) return { headings: above, height: 1 }
  const length = Math.max(above.length, below.length)
  const headings = Array.from({ length }, (_, at) => finerHeading(above[at] ?? '', below[at] ?? ''))
  return { headings, height: 2 }
}

function areFiner(row: string[]): boolean {
  const filled = row.filter(Boolean)
  return (
    filled.length > 1 &&
    filled.some(fieldOf) &&
    filled.every((cell) => looksLikeHeading(cell) && !isValue(cell)) &&
    filled.filter(isBare).length * 2 > filled.length
  )
}

/** "Initiale" under "Échéance" tells which deadline; "Lot" under "Intervenant" is a heading by itself. */
function finerHeading(above: string, below: string): string {
  return fieldOf(below) || !above ? below : `${above} ${below}`.trim()
}
