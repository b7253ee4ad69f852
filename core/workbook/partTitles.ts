// Lines that stand among the actions of a list and ask nobody for anything: titles of its parts, and notes.

import { TRADES } from '../register/trades.ts'
import { plainHeading } from './headings.ts'
import { placesIn } from './listStates.ts'
import type { Table } from './registerTables.ts'

/** The text of such a line; nothing for an action. `next` is the line below. */
export function titleIn(cells: string[], { columns, fields }: Table, next: string[] = []): string | undefined {
  const filled = cells.flatMap((cell, at) => (cell.trim() ? at : []))
  const ofTitles = [...fields.ref, ...fields.tradeCode, ...fields.description]
  if (columns.length < 3 || (filled.length > 1 && !filled.every((at) => ofTitles.includes(at)))) return undefined
  const text = cells[filled.length === 1 ? filled[0]! : (fields.description[0] ?? -1)]?.trim() ?? ''
  const plain = plainHeading(text)
  // "1" over "1.1"
  const isParent = fields.ref.some((at) => cells[at]?.trim() && next[at]?.trim().startsWith(`${cells[at].trim()}.`))
  const isPlace = placesIn(plain).length > 0 && plain.split(' ').length < 3
  return text && (isParent || isPlace || NOTE.test(plain) || isTrade(plain)) ? text : undefined
}

const NOTE =
  /^(?:nota|n\.?b\b|notes? ?:|remarques? ?:|legende|total|prochaine?s? (?:reunion|visite|rendez|rdv)|next (?:meeting|visit)|(?:document |liste )?(?:edite|etabli|mise? a jour)e? )/

const TRADE_WORDS = new Set(
  `${TRADES.map(({ code, label }) => `${code} ${label}`).join(' ')} lot second corps d etat charpente couverture façade
  carrelage sol chauffage ventilation terrassement maçonnerie démolition espace vert divers généralité et`
    .split(/[\s—/]+/)
    .map((word) => plainHeading(word).replace(/s$/, '')),
)

/** "LOT 02 - GROS ŒUVRE" */
function isTrade(plain: string): boolean {
  const words = plain.match(/[a-zœ]+/g) ?? []
  return words.length > 0 && words.every((word) => TRADE_WORDS.has(word.replace(/s$/, '')))
}
