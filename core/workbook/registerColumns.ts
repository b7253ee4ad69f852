// Which columns of a list answer best where several name the same thing.

import { type Field, fieldOf, isDate, mentions, tellsEnd } from './headings.ts'

/**
 * For each field its columns, the best first. A later one speaks where the cell of the better ones is empty. What a line
 * asks for may stand among the remarks alone.
 */
export type Columns = Record<Field | 'remarks', number[]>

export interface Column {
  at: number
  heading: string
  /** Its filled cells. */
  cells: string[]
}

export function columnsOf(table: Column[]): Columns {
  const description = descriptionColumns(table)
  const others = table.filter((column) => !description.includes(column))
  const best = (field: Field, rank: (column: Column) => number) => ranked(claimants(others, field), rank)

  const numbers = others.filter((column) => fieldOf(column.heading) === 'description' && textIn(column) === 0)
  const refs = best('ref', refRank)
  const people = others.filter(({ heading }) => !REMARKS.test(heading))
  const owners = ranked(claimants(people, 'owner'), ownerRank)
  const columns: Record<keyof Columns, Column[]> = {
    description,
    ref: [...refs, ...numbers.filter(({ cells }) => cells.some((cell) => !isDate(cell)))].slice(0, 1),
    tradeCode: best('tradeCode', ({ heading }) => Number(!heading.includes('corps'))).slice(0, 1),
    owner: owners.filter((column, at) => at === 0 || ownerRank(column) > 1),
    deadline: deadlineColumns(others),
    status: best('status', statusRank),
    place: others.filter(({ heading }) => fieldOf(heading) === 'place'),
    remarks: ranked(
      others.filter(({ heading }) => !KINDS.test(heading) && (!fieldOf(heading) || REMARKS.test(heading))),
      ({ heading }) => Number(REMARKS.test(heading)),
    ),
  }
  return Object.fromEntries(
    Object.entries(columns).map(([field, found]) => [field, found.map(({ at }) => at)]),
  ) as Columns
}

/** The columns that name a field; without any, those that name it in second place ("Lot / Entreprise", "Action owner"). */
function claimants(table: Column[], field: Field): Column[] {
  const named = table.filter(({ heading }) => fieldOf(heading) === field)
  if (named.length > 0) return named
  return table.filter(
    ({ heading, cells }) =>
      mentions(heading.replace(/^lots?\W+/, ''), field) &&
      textIn({ cells }) <= 45 * cells.length &&
      (field === 'deadline' || !cells.some(isDate)),
  )
}

/** The highest rank first, and among equals the leftmost. */
function ranked(table: Column[], rank: (column: Column) => number): Column[] {
  const ranks = new Map(table.map((column) => [column, rank(column)]))
  return table.toSorted((a, b) => ranks.get(b)! - ranks.get(a)!)
}

/** Beside "N° CR" or "Réf. plan", the number of the action is the one that counts. */
function refRank({ heading, cells }: Column): number {
  if (/\b(?:cr|reunion|plan|doc|document|photo|cctp)\b/.test(heading) && !heading.includes('action')) return 0
  return 1 + Number(heading.includes('action')) + 2 * Number(cells.some(referenceOf))
}

/** The firm that owes the work comes before its man, and both before whoever asked for it or follows it. */
function ownerRank({ heading }: Column): number {
  if (/referent|\b(?:moe|moa|opc|amo)\b|emett|demand|suivi|control|valid|mail|\btel\b/.test(heading)) return 1
  return /entreprise|societ|contractor|company/.test(heading) ? 3 : 2
}

/** What somebody wrote about the status comes before the day on which the work ended. */
function statusRank({ heading, cells, at }: Column): number {
  if (isShare({ heading, cells })) return 0
  if (/des lieux|initial/.test(heading) || tellsEnd(heading)) return 1
  // "Statut au 12/03", "Statut au 19/03": each meeting adds its column on the right.
  if (/statut|\betat|status/.test(heading)) return /\d/.test(heading) ? 5 + at : 4
  return 3
}

const NEW_DEADLINE = /nouve|recal|revis|report|actuel|actualis|a jour|\bnew\b|current|updated/
const FIRST_DEADLINE = /initial|origin|ancien|premiere|baseline|\bold\b/

/** Columns of dates, the latest agreement first. A number of days is a deadline only where nothing else is. */
function deadlineColumns(table: Column[]): Column[] {
  const named = ranked(claimants(table, 'deadline'), ({ heading, at }) =>
    NEW_DEADLINE.test(heading) ? 2 + at : FIRST_DEADLINE.test(heading) ? 0 : 1,
  )
  const dated = named.filter(({ cells }) => cells.some(isDate))
  if (dated.length > 0) return dated
  // Beside a beginning, the end is that of a period.
  const end = table.find(({ heading, cells }) => /\b(?:fin|end|finish)\b/.test(heading) && cells.some(isDate))
  if (end && (named.length > 0 || !table.some(isBeginning))) return [end]
  return [...named.filter((column) => !isNumbers(column)), ...named].slice(0, 1)
}

export function isBeginning({ heading }: Column): boolean {
  return /\b(?:debut|demarrage|commencement|start|begin)/.test(heading)
}

/**
 * The columns that say what is to be done, never one of numbers: rather "Action" than "Objet", but rather "Objet" than an
 * "Action" that is mostly empty. Where no heading names an action, the column that no field claims and that holds the
 * most text does.
 */
function descriptionColumns(table: Column[]): Column[] {
  const written = table.filter((column) => textIn(column) > 0 && !KINDS.test(column.heading))
  const named = written.filter(({ heading }) => fieldOf(heading) === 'description')
  const plain = named.filter(({ heading }) => !REMARKS.test(heading))
  if (plain.length === 0)
    return [
      ...named,
      ...ranked(
        written.filter(({ heading }) => !fieldOf(heading)),
        textIn,
      ),
    ].slice(0, 1)
  const fullest = Math.max(...plain.map(({ cells }) => cells.length))
  return ranked(plain, (column) => 4 * Number(column.cells.length * 2 >= fullest) + descriptionRank(column))
}

function descriptionRank({ heading }: Column): number {
  if (/^(?:action|description|libell|tache|task)/.test(heading)) return 2
  return /^(?:objet|point)/.test(heading) ? 1 : heading === 'nature' ? -1 : 0
}

/** What sort of action it is, or something of it that has a column of its own. */
const KINDS = /^(?:type|origine|source|categorie|priorite)\b|^action (?:type|owner|due|deadline|status)/
const REMARKS = /observation|remar[qk]|comment|precision|reponse|\bnotes?\b|detail(?! de)/

/** The characters that a column holds, its numbers, references and dates left out. */
function textIn({ cells }: Pick<Column, 'cells'>): number {
  return cells.reduce((sum, cell) => (/^\p{L}{0,4}[\s.°-]*\d[\d\s./-]*$/u.test(cell) ? sum : sum + cell.length), 0)
}

/** Mostly amounts, days or shares: "15", "15 j", "0.8", "80 %". */
export function isNumbers({ cells }: Pick<Column, 'cells'>): boolean {
  const numbers = cells.filter((cell) => /^-?\d+(?:[.,]\d+)? ?(?:%|j|d|jours?|days?)?$/i.test(cell))
  return numbers.length * 2 > cells.length
}

/** How far a work has got, in figures. */
export function isShare(column: Pick<Column, 'heading' | 'cells'>): boolean {
  return (
    /%|pourcent|percent/.test(column.heading) ||
    (/avancement|progress|realise|complete/.test(column.heading) && isNumbers(column))
  )
}

/** "a12" is written A-12. A plain number is no reference: the register gives its own. */
export function referenceOf(cell: string): string {
  const parts = /^([a-z]{1,3})-?(\d{1,4})$/i.exec(cell)
  return parts ? `${parts[1]}-${parts[2]}`.toUpperCase() : ''
}
