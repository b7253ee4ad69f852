// Titles that say who does the lines below them: "Entreprise Roy", "LOT 02 - PEINTURE - Durand et Fils", "Hamel Peinture".

import { partsOf } from '../../register/firmNames.ts'
import { isBare, plainHeading } from './columnHeadings.ts'
import { isNameOrTrade, isName, isTrade, LINES, partsOfTitle } from './namesInTitles.ts'
import { isRoom, saysMore } from './titlesOfPlaces.ts'

/** "LOT 02 – GROS ŒUVRE – Ent. DURAND - 06 12 34 56 78" */
export function firmIn(title: string): string {
  const [name = ''] = partsOfTitle(title)
  return firmNamedIn(title) || firmBehindTrade(title) || (isCalledAfterTrade(name) ? name : '')
}

/** "Hamel Peinture", "Plomberie" */
export function isOfFirm(title: string): boolean {
  return firmIn(title) !== '' || isTrade(title)
}

/** "Entreprise Roy", "LOT 02 - GROS ŒUVRE", "ROOFING: Harrow Ltd": it says itself that it is one. */
export function isOfLot(title: string): boolean {
  return firmNamedIn(title) !== '' || firmBehindTrade(title) !== '' || (/^lot\b/i.test(title) && isTrade(title))
}

/** Whether a title can be nothing but a firm's name: "Hamel Peinture - 06 12 34 56 78", "SARL Tivoli", "Harrow Ltd" */
export function isFirmsName(title: string): boolean {
  const [name = ''] = partsOfTitle(title)
  return !saysMore(title) && (isCalledAfterTrade(name) || LEGAL_FORM.test(name))
}

const LEGAL_FORM = /^(?:sarl|sas|sasu|eurl|ets) | (?:sarl|sas|sasu|eurl|(?:&|et) fils|fr[èe]res|ltd|limited|llp|plc)$/i

/** "Réserves de l’entreprise Roy", but not "Devis de l’entreprise Roy" or "L’entreprise Roy doit repasser" */
function firmNamedIn(title: string): string {
  const [, before = '', behind = ''] = NAMED.exec(title) ?? []
  const [name = ''] = partsOfTitle(behind)
  const isOfIt = LINES_OF.test(plainHeading(before)) || isTrade(before)
  return isOfIt && isNameOrTrade(name) ? name : ''
}

const NAMED = /^(.*?)(?<!\p{L})(?:ent|entreprise|soci[ée]t[ée]|contractor|company)(?: ?:|\.| ) ?(?!tou|all\b)(.+)/iu
const LINES_OF = new RegExp(`^(?:${LINES}(?: de)? ?)?(?:l.)?$`)

/** "LOT 02 PEINTURE - Durand et Fils", "ROOFING: Harrow Ltd" */
function firmBehindTrade(title: string): string {
  const parts = partsOfTitle(title)
  const [trade = ''] = parts
  const isHeading = isTrade(trade) && (trade === trade.toUpperCase() || /^lot\b/i.test(trade))
  const firm = parts.find((part) => !isTrade(part)) ?? ''
  return isHeading && isNameOrTrade(firm) ? firm : ''
}

/** "MAÇONNERIE JEANNIN", "Geddes Joinery", but not "Réserves MOE" */
function isCalledAfterTrade(title: string): boolean {
  const { words, trades } = partsOf(title)
  const [name = ''] = words
  const isFirm = trades.length > 0 && words.length === 1 && !isRoom(name) && !isBare(name)
  return isFirm && !/\d/.test(title) && isName(title)
}
