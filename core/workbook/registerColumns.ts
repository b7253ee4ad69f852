// What the headings of a sheet name, and which column answers best where several name the same thing.

import { workbookDate } from '../dates.ts'
import { comparable } from '../search/foldedLetters.ts'

export type Field = 'ref' | 'tradeCode' | 'owner' | 'deadline' | 'status' | 'description'

/** For each field its columns, the best first. A later one speaks where the cell of the better ones is empty. */
export type Columns = Record<Field, number[]>

/** The words that name a column. Where two fields claim the same word of a heading, the first of this list has it. */
const HEADINGS: Record<Field, RegExp> = {
  ref: /^(?!n[°º] ?(?:de |du )?lots?\b)(?:ref(?!erent)|n[°º]|num|id|(?:action|point|tache|item)s? ?(?:n[°º]|num|no\b|id\b|ref\b|#))|^(?:no\.?|#)$/,
  tradeCode: /^(?:n[°º] ?(?:de |du )?)?lots?(?![a-z])|^trade|corps d.etat/,
  owner:
    /entreprise|\bresp\b|responsab|responsib|referent|\bqui\b|owner|contractor|company|pilote|porteur|acteur|intervenant|societ|assign|^action by\b(?! (?:when|date))|(?:faire|realiser) par\b|\bequipes?\b/,
  deadline:
    /echeance|delai|deadline|\bdue|date (?:limite|prevue|butoir|cible|recalee)|nouvelle date|^reportee? au|^(?:recalee|revisee)$|target date|by when|pour (?:le|quand)|avant le/,
  status:
    /statut|\betat|status|avancement|\bfait(?!.* par\b)|\bok\b|^(?:solde|clos|cloture|leve|realise|termine|complete|done)(?!.* (?:par|by|prevue?)\b)/,
  description: /action|description|libell|\bobjets?\b|tache|point(?!age)/,
}
const FIELDS = Object.keys(HEADINGS) as Field[]

/** A heading as it is looked into: on one line, without accents and capitals. */
export function plainHeading(cell: string): string {
  return comparable(cell).replace(/[\s_]+/g, ' ')
}

/** What a plain heading names: the field whose word comes first, so that "Responsable de l’action" is an owner. */
export function fieldOf(heading: string): Field | undefined {
  let found: Field | undefined
  let first = Infinity
  for (const field of FIELDS) {
    const position = heading.search(HEADINGS[field])
    if (position >= 0 && position < first) {
      found = field
      first = position
    }
  }
  return found
}

export function mentions(heading: string, field: Field): boolean {
  return HEADINGS[field].test(heading)
}

export interface Column {
  at: number
  heading: string
  /** Its filled cells. */
  cells: string[]
}

export function columnsOf(table: Column[]): Columns {
  const description = descriptionColumn(table)
  const others = table.filter((column) => column !== description)
  const best = (field: Field, rank: (column: Column) => number) => ranked(claimants(others, field), rank)

  const numbers = others.filter((column) => fieldOf(column.heading) === 'description' && textIn(column) === 0)
  const refs = best('ref', refRank)
  const people = others.filter(({ heading }) => !/reponse|comment/.test(heading))
  const owners = ranked(claimants(people, 'owner'), ownerRank)
  const columns: Record<Field, Column[]> = {
    description: description ? [description] : [],
    ref: [...refs, ...numbers.filter(({ cells }) => cells.some((cell) => !isDate(cell)))].slice(0, 1),
    tradeCode: best('tradeCode', ({ heading }) => Number(!heading.includes('corps'))).slice(0, 1),
    owner: owners.filter((column, at) => at === 0 || ownerRank(column) > 1),
    deadline: deadlineColumns(others),
    status: best('status', statusRank),
  }
  return Object.fromEntries(FIELDS.map((field) => [field, columns[field].map(({ at }) => at)])) as Columns
}

/** The columns that name a field; without any, those that name it in second place ("Lot / Entreprise", "Action owner"). */
function claimants(table: Column[], field: Field): Column[] {
  const named = table.filter(({ heading }) => fieldOf(heading) === field)
  if (named.length > 0) return named
  return table.filter(
    (column) =>
      mentions(column.heading.replace(HEADINGS.tradeCode, ''), field) && textIn(column) <= 45 * column.cells.length,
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

function statusRank({ heading, cells, at }: Column): number {
  if (isShare({ heading, cells })) return 0
  if (/^date|des lieux|initial/.test(heading)) return 1
  // "Statut au 12/03", "Statut au 19/03": each meeting adds its column on the right.
  if (/statut|\betat|status/.test(heading)) return /\d/.test(heading) ? 5 + at : 4
  return /avancement|\bok\b/.test(heading) ? 3 : 2
}

const NEW_DEADLINE = /nouve|recal|revis|report|actuel|actualis|a jour|\bnew\b|current|updated/
const FIRST_DEADLINE = /initial|origin|ancien|premiere|baseline|\bold\b/

/** Columns of dates, the latest agreement first. A number of days is a deadline only where nothing else is. */
function deadlineColumns(table: Column[]): Column[] {
  const named = ranked(claimants(table, 'deadline'), ({ heading, at }) =>
    NEW_DEADLINE.test(heading) ? 2 + at : FIRST_DEADLINE.test(heading) ? 0 : 1,
  )
  const dated = named.filter(({ cells }) => cells.some(isDate))
  if (dated.length > 0 || named.length === 0) return dated
  const end = table.find(({ heading, cells }) => /\b(?:fin|end|finish)\b/.test(heading) && cells.some(isDate))
  return [end ?? named.find((column) => !isNumbers(column)) ?? named[0]!]
}

/**
 * The column that says what is to be done: rather "Action" than "Objet", and never one of numbers. Under "N° action,
 * Désignation, Responsable" it is the one that no other field claims and that holds the most text.
 */
function descriptionColumn(table: Column[]): Column | undefined {
  const written = table.filter((column) => textIn(column) > 0)
  const named = written.filter(({ heading }) => fieldOf(heading) === 'description')
  if (named.length > 0) return ranked(named, descriptionRank)[0]
  return ranked(
    written.filter(({ heading }) => !fieldOf(heading)),
    textIn,
  )[0]
}

function descriptionRank({ heading }: Column): number {
  if (/^(?:type|origine|source|categorie|nature|priorite)\b|^action (?:type|owner|due|deadline|status)/.test(heading))
    return 0
  if (/^(?:action|description|libell|tache)/.test(heading)) return 3
  return /^(?:objet|point)/.test(heading) ? 2 : 1
}

/** The characters that a column holds, its numbers, references and dates left out. */
function textIn({ cells }: Column): number {
  return cells.reduce((sum, cell) => (/^\p{L}{0,4}[\s.°-]*\d[\d\s./-]*$/u.test(cell) ? sum : sum + cell.length), 0)
}

export function isDate(cell: string): boolean {
  return workbookDate(cell, 'day-first') !== ''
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
