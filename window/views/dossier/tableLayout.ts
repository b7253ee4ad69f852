import { inlineText } from '../../../core/pieces.ts'
import type { InlineRun } from '../../../core/worksheetRecords.ts'

export interface TableLayout {
  /** The columns that stand side by side. */
  beside: number[]
  /** The one of them that holds sentences, and gets the room for them. */
  widest: number | undefined
  /** A last column of passages, which would leave no room to the others: each stands under its row. */
  below: number | undefined
}

const MOST_BESIDE = 4
const SENTENCE = 30

/** How a worksheet's table fits on the page. A crowded one leaves out the columns in which nothing stands. */
export function tableLayout(columns: readonly string[], rows: readonly InlineRun[][][]): TableLayout {
  const all = columns.map((_, at) => at)
  if (all.length <= MOST_BESIDE) return { beside: all, widest: undefined, below: undefined }
  const longest = all.map((at) => rows.reduce((most, row) => Math.max(most, textOf(row[at]).length), 0))
  const last = all.length - 1
  const below = longest[last]! > SENTENCE ? last : undefined
  const beside = all.filter((at) => at !== below && longest[at]! > 0)
  return { beside, widest: beside.find((at) => longest[at]! > SENTENCE), below }
}

/** Empty for a cell that only holds a dash. */
export function textOf(cell: readonly InlineRun[] = []): string {
  return inlineText(cell).replace(/^—$/, '')
}
