// Lines that stand among the actions of a list and ask nobody for anything: titles of its parts, and notes.

import { TRADES } from '../register/trades.ts'
import { plainHeading } from './headings.ts'
import { placesIn } from './listStates.ts'
import type { Table } from './registerTables.ts'

/** The text of the line at this place, if it is such a one. */
export function titleIn({ columns, fields, lines }: Table, at: number): string | undefined {
  const cells = lines[at]!
  const filled = cells.flatMap((cell, column) => (cell.trim() ? column : []))
  const ofTitles = [...fields.ref, ...fields.tradeCode, ...fields.description]
  if (columns.length < 3 || (filled.length > 1 && !filled.every((column) => ofTitles.includes(column))))
    return undefined

  const text = cells[filled.length === 1 ? filled[0]! : (fields.description[0] ?? -1)]?.trim() ?? ''
  const plain = plainHeading(text)
  const words = plain.split(' ').length
  const numberOf = (line: string[]) => line[fields.ref[0] ?? -1]?.trim() ?? ''
  const number = numberOf(cells)
  let below = at + 1
  while (below < lines.length && !numberOf(lines[below]!)) below++
  // "1" over "1.1", or "Martin SARL" over the numbered actions of that firm
  const isOverOthers =
    below < lines.length &&
    (number
      ? numberOf(lines[below]!).startsWith(`${number}.`)
      : filled.length === 1 && words < 5 && (text === text.toUpperCase() || FIRM.test(plain)))
  // A door may be a defect by itself.
  const isPlace = placesIn(plain).length > 0 && words < 3 && !plain.startsWith('porte')
  return text && (isOverOthers || isPlace || NOTE.test(plain) || isTrade(plain)) ? text : undefined
}

const FIRM = /^(?:entreprise|societe|ste|ets|company) |\b(?:sarl|sas|sa|ltd|llc|inc)\b/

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
