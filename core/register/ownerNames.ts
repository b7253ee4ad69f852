// How people write who has to act: "GARREC", "B. Garrec", "Garrec (plombier)", "lot 02", "MOA / MOE", "à définir".

import { comparable } from '../search/withoutAccents.ts'
import { areApart, isOtherFamily, isMistyped, isShort, type NameParts, partsOf, tradesOfCode } from './firmNames.ts'

/** What is known of somebody. */
export interface Known {
  company: string
  contact: string
  tradeCode: string
  /** Their place on the site's sheet. */
  party?: 'MOA' | 'MOE'
}

const NOBODY = new RegExp(
  [
    String.raw`^a (?:definir|determiner|confirmer|preciser|designer|affecter|attribuer|choisir|nommer|voir|valider)\b`,
    String.raw`^(?:to be \w+|tb[acd]|en attente|en cours|chacune?|whoever)\b`,
    String.raw`\b(?:non|pas encore|not|not yet) \w+ed?s?$`,
    String.raw`^(?:n/?[ac]|aucune?|personne|neant|inconnue?|none|nobody|no one|unknown|pending)\W*$`,
  ].join('|'),
)

/** Whether a name leaves open who it is: "à définir", "TBC", "Ent.", "?" */
export function isNobody(name: string): boolean {
  return NOBODY.test(comparable(name)) || partsOf(name).letters === ''
}

/** "KZ", "J.-L. F." They mean somebody whom one knows, or nobody. */
export function areInitials(name: string): boolean {
  return /^\s*(?:\p{L}{2}|(?:\p{L}\.[ -]?){2,3})\s*$/u.test(name) && partsOf(name).trades.length === 0
}

/** What people call all firms, or some that they don't name. */
const EVERYBODY = new Set(
  `tous toutes tout chaque ensemble monde selon concerne concernes concernees corps etat etats intervenants entreprises
  tce all each every everyone everybody both various relevant trades subbies subs subcontractors contractors firms
  companies parties`.split(/\s+/),
)

/** "Toutes les entreprises", "Lots techniques", "MOE + entreprises" */
export function isEverybody(name: string): boolean {
  return name.split(MAYBE_AND).some((part) => {
    const { words } = partsOf(part)
    const isNoName = (word: string) => EVERYBODY.has(word) || (!/\d/.test(word) && partsOf(word).letters === '')
    return words.includes('lots') || (words.some((word) => EVERYBODY.has(word)) && words.every(isNoName))
  })
}

/** Whether an owner is nobody in particular: everybody, or two firms or trades at once. */
export function isSeveral(name: string): boolean {
  const firms = name.split(AND).map(partsOf)
  const isTrade = ({ own, common, trades }: NameParts) => trades.length > 0 && own.length + common.length === 0
  const trades = namesIn(name).map(partsOf)
  return (
    isEverybody(name) ||
    firms.filter(({ own, initials }) => own.length + initials.length > 0).length > 1 ||
    (trades.every(isTrade) && trades.some((part) => areApart(part.trades, trades[0]!.trades)))
  )
}

/** What stands between two firms. "Déco+ Maison" is one. */
const AND = /\s*[/;\n]\s*|\s+\+\s+|(?<=[^\s+])\+(?=[^\s+])/
/** What may also stand within the name of one. */
const MAYBE_AND = new RegExp(String.raw`${AND.source}|,\s*|\s*&\s*|\s+(?:et|ou|and|or)\s+`, 'i')

/** The names in one of several: "Garrec & Toupin". None where there is but one. */
export function namesIn(name: string): string[] {
  const names = name.split(MAYBE_AND).filter((part) => partsOf(part).letters !== '')
  return names.length > 1 ? names : []
}

/**
 * Whether all that a name says is true of somebody or their firm. One name alone isn't enough for a man of another
 * trade than the line's.
 */
export function answersTo(name: string, tradeCode: string): (person: Known) => boolean {
  const said = partsOf(name)
  const signs = areInitials(name) || /^\s*\p{Lu}{3}\s*$/u.test(name) ? said.letters : undefined
  return (person) => {
    const firm = partsOf(person.company)
    const man = person.contact === person.company ? [] : partsOf(person.contact).words
    if (signs && man.length > 1 && initialsOf(man).includes(signs)) return true

    const isFirms = (word: string) => [...firm.own, ...firm.common].some((full) => isLike(word, full))
    const isMans = (word: string) => man.some((full) => isShort(word, full))
    const isMansInitial = (letter: string) => letter === 'm' || man.some((full) => full.startsWith(letter))
    const isSame =
      (said.letters === firm.letters && said.letters !== '') || (said.joined === firm.joined && said.joined !== '')
    if (!isSame && ![...said.own, ...said.common].every((word) => isFirms(word) || isMans(word))) return false

    const trades = tradesOf(person)
    const isTheirTrade = said.trades.every((trade) => trades.includes(trade))
    if (isSame || said.own.some(isFirms)) {
      // "Rozec menuiserie" is Rozec, as long as nobody knows Rozec for another trade.
      const isWhole = isSame || firm.own.every((word) => said.own.some((part) => isLike(part, word)))
      return (
        !areApart(said.numbers, firm.numbers) &&
        !isOtherFamily(said, firm) &&
        (said.initials.every(isMansInitial) || man.length === 0) &&
        (isTheirTrade || (isWhole && !areApart(said.trades, trades) && !isOtherFamily(firm, said)))
      )
    }
    if (!isTheirTrade) return false
    const names = said.own.length + said.initials.length
    if (names > 0) {
      return said.own.length > 0 && said.initials.every(isMansInitial) && (names > 1 || !isOfAnother(person, tradeCode))
    }
    const lot = /^\D*(\d+)/.exec(person.tradeCode)?.[1]
    const isLot = said.numbers.length === 1 && said.common.length === 0 && (lot || said.trades.length === 0)
    return isLot ? Number(lot) === said.numbers[0] : said.trades.length > 0
  }
}

function isLike(word: string, full: string): boolean {
  return isShort(word, full) || isMistyped(word, full)
}

/** What somebody's firm is known for. */
export function tradesOf({ company, tradeCode, party }: Known): number[] {
  return [...partsOf(company).trades, ...tradesOfCode(tradeCode), ...(party ? tradesOfCode(party) : [])]
}

/** Whether a line's trade and somebody's are both known, and not one. */
function isOfAnother(person: Known, tradeCode: string): boolean {
  const isKnown = (code: string) => !['', 'TCE', 'OPC'].includes(code)
  const trades = tradesOf(person)
  const isTheirs = tradeCode === person.tradeCode || tradesOfCode(tradeCode).some((trade) => trades.includes(trade))
  return isKnown(tradeCode) && (isKnown(person.tradeCode) || trades.length > 0) && !isTheirs
}

/** "Denis Le Goff" signs DLG or DG. */
function initialsOf(words: readonly string[]): string[] {
  const first = (some: readonly string[]) => some.map((word) => word[0]).join('')
  return [first(words), first(words.filter((word) => partsOf(word).letters !== ''))]
}
