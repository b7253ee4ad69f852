import { inlineText } from '../../../core/worksheets/worksheetAsText.ts'
import type { InlineRun } from '../../../core/worksheetRecords.ts'

export interface TableLayout {
  /** The columns that stand side by side. */
  beside: number[]
  /** The one of them that holds sentences, and gets the room for them. */
  widest: number | undefined
  /** A last column of passages, which would leave no room to the others: each stands under its row. */
  below: number | undefined
}

/** A head for each cell: a model may write longer rows than it gave heads. */
export function headsOver(rows: readonly InlineRun[][][], heads: string[]): string[] {
  const missing = Math.max(0, ...rows.map((row) => row.length - heads.length))
  return missing > 0 ? [...heads, ...Array<string>(missing).fill('')] : heads
}

const MOST_BESIDE = 4
const SENTENCE = 30

/** How a worksheet's table fits on the page. A crowded one leaves out the columns in which nothing stands. */
export function tableLayout(columns: readonly string[], rows: readonly InlineRun[][][]): TableLayout {
  const all = columns.map((_, at) => at)
  if (all.length <= MOST_BESIDE) return { beside: all, widest: undefined, below: undefined }
  const longest = all.map((at) => longestOf(rows.map((row) => textOf(row[at]))))
  const last = all.length - 1
  const below = longest[last]! > SENTENCE ? last : undefined
  const beside = all.filter((at) => at !== below && longest[at]! > 0)
  return { beside, widest: beside.find((at) => longest[at]! > SENTENCE), below }
}

/** Empty for a cell that only holds a dash. */
export function textOf(cell: readonly InlineRun[] = []): string {
  return inlineText(cell).replace(/^—$/, '')
}

/** The browser fits a table's columns to all its rows, anew for each one that comes: beyond so many that is felt. */
const MOST_FITTED = 30
const LONGEST_WORD = 14
const LONGEST_LINE = 70

/** The widths of a long table's columns, from their texts: room for the longest word, the rest by the longest text. */
export function columnWidths(
  columns: readonly string[],
  rows: readonly InlineRun[][][],
  { beside }: TableLayout,
): string | undefined {
  if (rows.length <= MOST_FITTED) return undefined
  const widths = beside.map((at) => {
    const texts = rows.map((row) => textOf(row[at]))
    const line = Math.min(LONGEST_LINE, longestOf([columns[at]!, ...texts]))
    const word = Math.min(LONGEST_WORD, longestOf([columns[at]!, ...texts.flatMap((text) => text.split(' '))]))
    return `minmax(min(${word + 3}ch, ${Math.floor(100 / beside.length)}%), ${line}fr)`
  })
  return widths.join(' ')
}

function longestOf(texts: readonly string[]): number {
  return texts.reduce((most, { length }) => Math.max(most, length), 0)
}
