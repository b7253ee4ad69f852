// Where the tables of a sheet begin, and whether they list actions. An action that enters wrongly cannot be deleted and
// is chased by letter: in doubt, a table is no register.

import { columnsOf, fieldOf, isDate, isNumbers, isShare, mentions, plainHeading } from './registerColumns.ts'
import type { Column, Columns, Field } from './registerColumns.ts'

export interface RegisterTable {
  /** Without accents and capitals. */
  headings: string[]
  columns: Columns
  lines: string[][]
  /** What stands above its header. */
  titles: string[]
}

/** A header lies among the first lines of its sheet. */
const HEADER_LINES = 15

/** The tables of actions in a sheet: each runs from its header to the next one. */
export function registerTables(rows: string[][], namedSchedule: boolean): RegisterTable[] {
  const tables: RegisterTable[] = []
  let start = firstHeader(rows)
  const titles = rows.slice(0, Math.max(0, start)).flat()
  while (start >= 0 && start < rows.length) {
    let headings = rows[start]!.map(plainHeading)
    let first = start + 1
    const below = rows[first]?.map(plainHeading)
    if (below && continuesHeader(below, headings)) {
      const above = headings
      const length = Math.max(above.length, below.length)
      headings = Array.from({ length }, (_, at) => finerHeading(above[at] ?? '', below[at] ?? ''))
      first++
    }
    let end = first
    while (end < rows.length && !isLaterHeader(rows[end]!)) end++
    const lines = rows.slice(first, end)
    const table = headings.map((heading, at) => ({
      at,
      heading,
      cells: lines.flatMap((line) => line[at]?.trim() || []),
    }))
    const columns = columnsOf(table)
    if (listsActions(table, columns, namedSchedule)) tables.push({ headings, columns, lines, titles })
    start = end
  }
  return tables
}

/** The first line of true headings; -1 without one. A title that reads like a header gives way to a fuller one below. */
function firstHeader(rows: string[][]): number {
  const lines = rows.slice(0, HEADER_LINES).map(readLine)
  const first = lines.findIndex((line) => line !== undefined)
  const line = lines[first]
  if (!line || (line.certain && (line.fields.has('deadline') || line.fields.has('status')))) return first
  const fuller = lines.findIndex(
    (other) => other?.certain && other.fields.size + Number(!line.certain) > line.fields.size,
  )
  if (fuller < 0) return first
  const merged = fuller === first + 1 && line.certain
  return merged ? first : fuller
}

/** Among lines of data, only one that could be nothing else. */
function isLaterHeader(row: string[]): boolean {
  const short = row.filter((cell) => cell.length < 40 && /action|descr|libell|objet|t[âa]che|point/i.test(cell))
  if (!short.map(plainHeading).some(isBare)) return false
  return !row.some((cell) => cell.trim() && isValue(cell)) && readLine(row)?.certain === true
}

interface HeaderLine {
  fields: Set<Field>
  /** Two of its cells at least are headings and could be nothing else. */
  certain: boolean
}

/** What a line names, if it can be a header: an action, and something of it other than its status. */
function readLine(row: string[]): HeaderLine | undefined {
  const cells = row.map(plainHeading).filter(Boolean)
  const headings = cells.filter((cell, at) => looksLikeHeading(cell) && !isLabel(cell, cells[at + 1]))
  const fields = new Set(headings.flatMap((heading) => fieldOf(heading) ?? []))
  const bare = new Set(headings.filter(isBare).flatMap((heading) => fieldOf(heading) ?? []))
  for (const heading of headings) {
    for (const field of ['owner', 'deadline'] as const)
      if (isBare(heading) && mentions(heading, field)) fields.add(field)
  }
  // "Plan d’action" is a title, unless it stands among headings.
  const amongHeadings = bare.size >= 2 || cells.every(fieldOf)
  const ofActions = headings.filter(
    (heading) => mentions(heading, 'description') && (amongHeadings || !TITLE.test(heading)),
  )
  // "Responsible for action" stands in schedules too.
  const named = ofActions.some((heading) => fieldOf(heading) !== 'owner' || fields.has('deadline'))
  if (!named || cells.length < 2) return undefined
  fields.add('description')
  if (fields.size - Number(fields.has('status')) < 2) return undefined

  const opensWithAction = ofActions.some((heading) => /^(?:action|description|libell|objet|tache)/.test(heading))
  if (bare.size >= 2 && (opensWithAction || ofActions.some(isBare))) return { fields, certain: true }
  // A column for each meeting has a day for its heading.
  if (bare.size < 2 && cells.some(isValue) && !(fields.size > 2 && ofActions.some(isBare))) return undefined
  return opensWithAction || bare.size > 0 || ofActions.some(namesActions) ? { fields, certain: false } : undefined
}

/** "Détail de l’action" does; "Faire le point" and "Relancer l’action" are actions themselves. */
function namesActions(heading: string): boolean {
  return (
    TITLE.test(heading) || (/\b(?:action|description|libelle|tache)s?\b/.test(heading) && !INSTRUCTION.test(heading))
  )
}

const INSTRUCTION = /^\w+(?:er|ir|re) (?:l['’]|(?:le|la|les|un|une) )/

const TITLE = /^(?:suivi|liste|registre|tableau|plan|journal|releve) d|^action (?:log|list|plan|tracker|register)\b/

/** Not so a label with its value ("Entreprise : Durand"), a reference ("Réf. PA-07") or a sentence. */
function looksLikeHeading(cell: string): boolean {
  const words = withoutHints(cell)
  return words.length <= 80 && !/:\s*\S/.test(words) && !/^(?:ref|n[°º]|num|lot)\D{0,12}\d/.test(words)
}

/** "Numéro d’affaire :" before "214" is a label, although its words would do for a heading. */
function isLabel(cell: string, next = ''): boolean {
  if (fieldOf(cell) === 'ref' && isValue(next)) return true
  return cell.endsWith(':') && next !== '' && !next.endsWith(':') && (!fieldOf(next) || TITLE.test(next))
}

function isValue(cell: string): boolean {
  return isDate(cell) || /^[\d\s.,]+$/.test(cell)
}

/** A heading without what it tells in brackets, its year and its day. */
function withoutHints(heading: string): string {
  return heading.replace(/\(.*?(?:\)|$)|\b\d{1,2}\/\d{1,2}(?:\/\d{2,4})?\b|\b20\d\d\b|jj\/mm\S*|dd\/mm\S*/g, ' ').trim()
}

const HEADING_WORDS = new Set(
  `n no num numero ref reference id item lot trade corp etat statut status avancement fait entreprise societe resp
  responsable responsible referent qui quand owner contractor company pilote porteur acteur intervenant assigned assignee
  equipe echeance delai deadline due date limite prevue prevu butoir cible target action description libelle objet tache
  point a au de du d l la le des et en par pour avant by to of for when faire mener realiser traiter engager corrective
  concerne concernee charge initiale initial nouvelle titulaire nom technique package contractuel contractuelle
  fin levee realisation ordre jour reserve sujet vigilance discussion aborde evoque`.split(/\s+/),
)

/** Made of the words of headings alone, which "Entreprise Martin" and "Délai à confirmer" are not. */
function isBare(heading: string): boolean {
  const words = withoutHints(heading).match(/[a-z\d]+/g) ?? []
  return words.every((word) => HEADING_WORDS.has(word) || HEADING_WORDS.has(word.replace(/s$/, '')))
}

/** Merged headings stand over a second line of finer ones. */
function continuesHeader(row: string[], headings: string[]): boolean {
  const filled = row.filter(Boolean)
  const at = headings.findIndex((heading) => fieldOf(heading) === 'description')
  const action = row[at] ?? ''
  return (
    filled.length > 1 &&
    filled.every((cell) => looksLikeHeading(cell) && !isValue(cell)) &&
    filled.some(fieldOf) &&
    // "Lot GO" under "N°" opens a part of the list.
    row.every((cell, column) => isBare(cell) || fieldOf(headings[column] ?? '') !== 'ref' || fieldOf(cell) === 'ref') &&
    (!action || action === headings[at] || (isBare(action) && filled.filter(isBare).length > 1))
  )
}

/** "Initiale" under "Échéance" tells which deadline; "Lot" under "Intervenant" is a heading by itself. */
function finerHeading(above: string, below: string): string {
  return fieldOf(below) || !above ? below : `${above} ${below}`.trim()
}

/** Columns of price lists, address lists and lists of plans. */
const OTHER_LISTS =
  /^(?:u\.?$|unit|qt|quantit|p\.? ?u\b|prix|price|montant|amount|total|tel(?:\b|eph)|phone|e-?mail|courriel|indice|rev(?:\b|ision)|question)/
const MONEY = /\b(?:ht|ttc|eur|budget|cout|cost|cumul|paye)\b|€|montant|factur/
const BILLS = /^(?:factures?|invoices?|situations?|acomptes?)(?: n[°º]| no\b| #|\W+\w{0,3}\W?\d|$)/
const DURATION = /\b(?:duree|duration)\b|^(?:(?:nb|nbr|nbre|nombre|working|work)\W+(?:de )?)?(?:jours|days)\b/
const OTHER_NUMBERS = /^n[°º] ?(?:de |du )?(?:plan|doc|piece|article|march|devis|facture)/

function listsActions(table: Column[], columns: Columns, namedSchedule: boolean): boolean {
  const description = table[columns.description[0] ?? -1]
  if (!description || (namedSchedule && columns.owner.length === 0)) return false
  const any = (heading: RegExp) => table.some((column) => heading.test(column.heading))
  const dayCounts =
    columns.deadline.length > 0 && table.some((column) => mentions(column.heading, 'deadline') && isNumbers(column))
  const hasDeadline = table.some((column) => mentions(column.heading, 'deadline') && !isNumbers(column))
  const hasStatus = columns.status.some((at) => !isShare(table[at]!) && !isNumbers(table[at]!))
  const mostly = (words: RegExp) =>
    description.cells.filter((cell) => words.test(plainHeading(cell))).length * 2 >= description.cells.length
  // Bills fall due as well.
  if (any(MONEY) && mostly(BILLS)) return false
  if (hasDeadline) return true

  const duration = table.some(({ heading }) => DURATION.test(heading) && !/\b(?:h|heures|hours|min)\b/.test(heading))
  const start = any(/\b(?:debut|demarrage|commencement|start|begin)\b/)
  if (start && (duration || table.some(isShare) || (dayCounts && !hasStatus))) return false
  if (/^(?:\w+ )?actions?\b/.test(description.heading)) return true
  const priced = any(/^(?:qt|quantit)/) && any(/^(?:p\.? ?u\b|prix|price|unit price)/)
  if (priced || OTHER_NUMBERS.test(table.find(({ heading }) => heading)!.heading)) return false
  if (mostly(INSTRUCTION)) return true
  if (/\bplans?$/.test(description.heading) && any(/^ind(?:ice)?\b/)) return false
  return hasStatus || dayCounts || !(any(OTHER_LISTS) || any(MONEY) || any(OTHER_NUMBERS))
}
