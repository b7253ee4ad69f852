// Which columns of a list say what is to be done, who does it, where, until when, and whether it is done.

import { type Field, fieldOf } from './columnHeadings.ts'
import { isDate, isValue, type Table } from './workbookTables.ts'

export interface Column {
  at: number
  heading: string
  field?: Field
  /** Its filled cells. */
  cells: string[]
}

/** For each question the columns that answer it, the best first. Where its cell is empty, the next one speaks. */
export interface Columns {
  number?: Column
  what: Column[]
  who: Column[]
  trade: Column[]
  place: Column[]
  deadline: Column[]
  state: Column[]
  end: Column[]
  /** It tells when works begin, how long they take or how far they are, not until when they have to be done. */
  isSchedule: boolean
}

/** What may say what is to be done, the least telling first. */
const WHAT: (Field | undefined)[] = ['note', undefined, 'remark', 'subject', 'task', 'defect']

export function columnsOf({ headings, lines }: Table): Columns {
  const columns = headings.map((heading, at): Column => {
    return { at, heading, field: fieldOf(heading), cells: lines.flatMap(({ cells }) => cells[at]?.trim() || []) }
  })
  const named = (...fields: Column['field'][]) => columns.filter(({ field }) => fields.includes(field))

  const about = named(...WHAT).filter(textIn)
  const fullest = Math.max(...about.map(({ cells }) => cells.length))
  const rank = (column: Column) => (column.cells.length * 2 < fullest ? 0 : 10) + WHAT.indexOf(column.field)
  const what = about.sort((a, b) => rank(b) - rank(a) || textIn(b) - textIn(a))

  const numbers = named(...WHAT).filter((column) => column.at < (what[0]?.at ?? 0) && column.cells.every(isNumber))
  // "N° CR" is shared by many lines.
  const isOwn = ({ cells }: Column) => new Set(cells).size / (cells.length || 1)

  const due = named('deadline').filter((column) => !holdsAmounts(column))
  const completion = named('completion')
  const ends = named('period').filter(({ heading, cells }) => /\b(?:fin|finish)\b/.test(heading) && cells.some(isDate))
  const isFirm = ({ heading }: Column) => Number(/entreprise|societe|contractor|company|firm/.test(heading))
  return {
    number: [...named('number'), ...numbers].sort((a, b) => isOwn(b) - isOwn(a))[0],
    what: what.length > 0 ? what : columns.toSorted((a, b) => textIn(b) - textIn(a)),
    // The firm comes before its man.
    who: named('who').sort((a, b) => isFirm(b) - isFirm(a)),
    trade: named('trade'),
    place: named('place'),
    // The latest agreement stands on the right.
    deadline: [due, completion, ends].find(({ length }) => length > 0)?.toReversed() ?? [],
    state: named('state').toReversed(),
    end: [...named('end'), ...(due.length > 0 ? completion : [])],
    isSchedule:
      due.length + completion.length === 0 &&
      (named('period', 'deadline').length > 0 || named('state').some(holdsAmounts)),
  }
}

/** The characters of a column, its values left out. */
function textIn({ cells }: Column): number {
  return cells.reduce((sum, cell) => (isValue(cell) ? sum : sum + cell.length), 0)
}

function isNumber(cell: string): boolean {
  return isValue(cell) && !isDate(cell)
}

/** Days, shares or sums. One of them may have slipped in among deadlines. */
function holdsAmounts({ cells }: Column): boolean {
  // "15.01" is a day.
  return cells.some((cell) => /^(?!\d\d\.\d\d$)[\d\s.,]+%?$/.test(cell)) && !cells.some(isDate)
}
