// Titles that say who does the lines below them: "Entreprise Roy", "LOT 02 - PEINTURE - Durand et Fils", "Hamel Peinture".

import { isNobody, partsOf } from '../../register/firmNames.ts'
import { isBare, plainHeading } from './columnHeadings.ts'
import { isNameOrTrade, isName, isTrade, LINES, partsOfTitle } from './namesInTitles.ts'
import { isPlace, isRoom, saysMore } from './titlesOfPlaces.ts'

/** The firm that a title names which stands above the headings, or alone: "LOT 02 – GROS ŒUVRE – DURAND - 06 12 34 56 78" */
export function firmIn(title: string): string {
  const [name = ''] = partsOfTitle(title)
  // Not in "Présents : Mme Roy (architecte)".
  const isOfWork = isNumbered(title) || (isTrade(name) && name === name.toUpperCase())
  return (isOfWork && firmsBesideTrades([title]).get(title)) || firmCalledIn(title)
}

/** The firm that a title calls so itself: "Entreprise Durand", "Hamel Peinture" */
export function firmCalledIn(title: string): string {
  const [name = ''] = partsOfTitle(title)
  return firmNamedIn(title) || (isCalledAfterTrade(name) ? name : '')
}

/**
 * The firm that each title names beside its trade: "Lot 03 – Charpente bois – Roy". Nobody knows the names of all trades, but
 * the titles of one list are written alike: on one side of most of them stands a trade that is known, and so on the other side
 * of all of them stands the firm.
 */
export function firmsBesideTrades(titles: readonly string[]): Map<string, string> {
  // Where one begins with "Lot", "Peinture – Plinthes" is none.
  const areNumbered = titles.some(isNumbered)
  const alike = titles.filter((title) => isNumbered(title) === areNumbered)
  const pairs = alike.map(namesIn).filter((names) => names.length > 1)
  const allOn = (side: number) => pairs.map((names) => names.at(side)!)
  const [inFront, behind] = [allOn(0).filter(holdsTrade).length, allOn(-1).filter(holdsTrade).length]
  const [ofTrades, ofFirms] = inFront < behind ? [-1, 0] : [0, -1]
  const areTrades = Math.max(inFront, behind) * 2 >= pairs.length
  const areOfWork = areNumbered || allOn(ofTrades).some(isTrade)
  // "Lot 3 – Charpente – Couverture"
  const areTradesAlone = allOn(ofFirms).filter(isTradeAlone).length * 2 >= pairs.length
  const nameFirms = areTrades && areOfWork && !areTradesAlone

  const firms = alike.flatMap((title) => {
    const names = namesIn(title)
    const isAlone = names.length === 1 && areNumbered
    const firm = isAlone || (names.length > 1 && nameFirms) ? names.at(ofFirms)! : ''
    if (!firm || names.some(isPlace)) return []
    if (isNobody(firm)) return [[title, ''] as const]
    // "Mairie : arrêté à demander" is an action, "Roy (rainscreen)" a title.
    const beside = names.at(ofTrades)!
    const saysMore = /^\p{Ll}/u.test(beside) && !holdsTrade(beside) && !title.includes(`(${beside}`)
    return isNameOrTrade(firm) && !saysMore ? [[title, firm] as const] : []
  })
  return new Map(firms)
}

/** "Couverture", but not "Elec 40" */
function isTradeAlone(name: string): boolean {
  return isTrade(name) && !/\d/.test(name)
}

function holdsTrade(name: string): boolean {
  return partsOf(name).trades.length > 0
}

/** The trade that a title names: "COUVERTURE" in "LOT 04 – COUVERTURE – à désigner" */
export function tradeIn(title: string): string {
  return isTrade(title) && !isPlace(title) ? (namesIn(title).find(isTrade) ?? title) : ''
}

/** What a title says behind its number, without whom to call: "LOT N° 03 - Charpente (Ent. Roy) - M. Petit" */
function namesIn(title: string): string[] {
  const own = title.replace(NUMBER, '').replace(TO_CALL_THERE, '')
  const parts = partsOfTitle(own.replace(/\((.*?)(?:\)|$)/g, ' - $1'))
  return parts.filter((part) => !TO_CALL.test(part)).map((part) => part.replace(/^(?:ent|entreprise)\b[ .]*/i, ''))
}

const LOT = '(?:lot|(?:(?:work|trade) )?(?:package|pkg)|wp)(?![a-z])'
const NUMBER = new RegExp(`^(?:${LOT}[ .]*(?:n[°ºo] ?)?\\d*\\b|\\d+(?= ?[-–—:]))[ :–—-]*`, 'i')
const NUMBERED = new RegExp(`^${LOT}`, 'i')
/** "M. Petit", "06 12 34 56 78", but also "2 semaines de retard" */
const TO_CALL = /^(?:M\.|(?:Mr|Mme|Mlle|Mrs|Ms)\b|[+\d][\d .]*(?: |$))/
/** "(Paul 06 12 34 56 78)" */
const TO_CALL_THERE = /\([^)]*\d[\d .]{9,}\)/g

/** "Lot 3 - …", "WP03 …" */
export function isNumbered(title: string): boolean {
  return NUMBERED.test(title)
}

/** "Hamel Peinture", "Plomberie" */
export function isOfFirm(title: string): boolean {
  return firmIn(title) !== '' || isTrade(title)
}

/** "Entreprise Roy", "LOT 02 - GROS ŒUVRE": it says itself that it is one. */
export function isOfLot(title: string): boolean {
  const [, before = ''] = NAMED.exec(title) ?? []
  const isOfIt = LINES_OF.test(plainHeading(before))
  return (isOfIt && firmNamedIn(title) !== '') || (/^lot\b/i.test(title) && isTrade(title))
}

/** Whether a title can be nothing but a firm's name: "Hamel Peinture - 06 12 34 56 78", "SARL Tivoli", "Harrow Ltd" */
export function isFirmsName(title: string): boolean {
  const [name = ''] = partsOfTitle(title)
  return !saysMore(title) && (isCalledAfterTrade(name) || LEGAL_FORM.test(name))
}

const LEGAL_FORM = /^(?:sarl|sas|sasu|eurl|ets) | (?:sarl|sas|sasu|eurl|(?:&|et) fils|fr[èe]res|ltd|limited|llp|plc)$/i

/** "Liste des réserves - Entreprise Roy". But the "siège de la société Roy" is what is being built. */
function firmNamedIn(title: string): string {
  const [, before = '', word = '', behind = ''] = NAMED.exec(title) ?? []
  const [name = ''] = partsOfTitle(behind)
  const isBuilt = /^(?:soc|comp)/i.test(word) && !/^$|r[ée]serve|snag/i.test(before)
  return !isBuilt && isNameOrTrade(name) ? name : ''
}

const NAMED = /^(.*?)(?<!\p{L})(ent|entreprise|soci[ée]t[ée]|contractor|company)(?: ?:|\.| ) ?(?!tou|all\b)(.+)/iu
const LINES_OF = new RegExp(`^(?:${LINES}(?: de)? ?)?(?:l.)?$`)

/** "MAÇONNERIE JEANNIN", "Geddes Joinery", but not "Réserves MOE" */
function isCalledAfterTrade(title: string): boolean {
  const { words, trades } = partsOf(title)
  const [name = ''] = words
  const isFirm = trades.length > 0 && words.length === 1 && !isRoom(name) && !isBare(name)
  return isFirm && !/\d/.test(title) && isName(title)
}
