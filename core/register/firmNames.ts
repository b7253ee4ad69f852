// What a name says, whoever is on the site. People write "GARREC", "B. Garrec", "Garrec (plombier)" or "lot 02" for one and
// the same firm: it is the one of which all that they say is true.

import { STOPWORDS } from '../search/ignoredWords.ts'
import { comparable, normalize } from '../search/withoutAccents.ts'
import { WORDING } from '../wording/wording.ts'
import { tradeLabel } from './trades.ts'
import { splitTrades, tradesBegunBy } from './tradeWords.ts'

/** What is known of somebody. */
export interface Known {
  company: string
  contact: string
  tradeCode: string
}

/** A name as somebody has said or written it. */
export interface SaidName {
  name: string
  /** The trade beside it. "TCE" and "OPC" tell none. */
  tradeCode?: string
  /** In a list or by hand, and not said at a meeting or in a mail. */
  isWritten?: boolean
}

/** A name without what differs from one hand to the next: capitals, accents, blanks and the shape of an apostrophe. */
export function nameKey(name: string): string {
  return comparable(name).replaceAll('œ', 'oe').replaceAll('’', "'").replace(/\s+/g, ' ')
}

export function isCalled({ company }: Pick<Known, 'company'>, name: string): boolean {
  return nameKey(company) === nameKey(name)
}

const UNASSIGNED = new Set(Object.values(WORDING).map((words) => comparable(words.register.unassignedOwner)))

/** Whether an action still waits for an owner, in whichever language that was written. */
export function isUnassignedOwner(owner: string | undefined): boolean {
  return !owner || UNASSIGNED.has(comparable(owner))
}

/** Words that tell no firm: legal forms, little words, and what stands for nobody yet or for everybody. */
const TELLING_NOTHING = new Set(
  `sarl sas sasu eurl scop sci snc ets etablissements ltd limited llp plc inc co cie ste societe company ent entreprise
  entreprises firm firms group groupe and et ou or of the les le la de du des en au aux m mr mrs mme monsieur madame
  lot lots eng engineer engineers
  definir determiner confirmer preciser designer affecter attribuer voir attente cours non pas encore attribue to be
  confirmed defined tbc tbd tba not yet assigned aucun personne none nobody unknown inconnu
  tous toutes tout le monde chaque ensemble selon concerne concernes corps etat intervenants techniques tce
  all each every everyone everybody various trades subcontractors contractors companies parties`.split(/\s+/),
)

interface NameParts {
  /** What sets a firm or somebody apart. */
  words: string[]
  trades: string[]
  /** "Le Bris Peinture" without its trade, in one word: people write "LEBRIS". */
  joined: string
}

const known = new Map<string, NameParts>()

/** They are asked for again and again. */
export function partsOf(name: string): NameParts {
  const before = known.get(name)
  if (before) return before
  const { trades, rest } = splitTrades(normalize(name).replaceAll('-', ' '))
  const words = rest.match(/[a-z]+|\d+/g) ?? []
  const joined = words.join('')
  const telling = words.filter((word) => !TELLING_NOTHING.has(word)).map((word) => word.replace(/^0+(?=\d)/, ''))
  // Some people are called Le Du.
  const parts = { words: /^l[ea]d[eu]s?$/.test(joined) ? [joined] : telling, trades, joined }
  if (known.size > 5000) known.clear()
  known.set(name, parts)
  return parts
}

/** Whether a name leaves open who it is: "à définir", "Ent.", "Tous", "?", or the initials of somebody unknown. */
export function isNobody(name: string): boolean {
  const { words, trades } = partsOf(name)
  return trades.length === 0 && words.every((word) => word.length < 3)
}

/** The trades of a register's code. The coordinator's own stands where nobody has given any. */
export function tradesOfCode(code: string): string[] {
  if (['', 'TCE', 'OPC'].includes(code)) return []
  const { trades, words } = partsOf(tradeLabel(code))
  if (trades.length > 0) return trades
  // What a list says is cut after six letters: "TERRAS".
  const begun = code.length === 6 ? tradesBegunBy(normalize(code).replace('-', ' ')) : []
  return begun.length > 0 ? begun : words
}

export function tradesOf({ company, tradeCode }: Pick<Known, 'company' | 'tradeCode'>): string[] {
  return [...partsOf(company).trades, ...tradesOfCode(tradeCode)]
}

/**
 * Whether all that a name says is true of somebody or their firm. Under another trade than theirs, a first name alone is
 * somebody else's.
 */
export function answersTo(name: string, tradeCode = ''): (person: Known) => boolean {
  const said = partsOf(name)
  const asked = tradesOfCode(tradeCode)
  return (person) => {
    // Beside "CFO", "CFA" is another firm.
    if (isCode(name) && isCode(person.company) && normalize(name) !== normalize(person.company)) return false
    const firm = partsOf(person.company)
    const trades = tradesOf(person)
    const man = person.contact === person.company ? [] : normalize(person.contact).split(/[ -]/)
    const isOfAnother = asked.length > 0 && trades.length > 0 && !asked.some((trade) => trades.includes(trade))
    const isParty = ['MOA', 'MOE'].includes(person.tradeCode) && !isOfAnother
    const isInitials =
      (man.length > 1 && said.joined === initialsOf(man)) || (isParty && areInitials(said.joined, person.company))
    if (isInitials && !ROLES.has(said.joined)) return true
    if (!said.trades.every((trade) => trades.includes(trade))) return false
    if (said.words.every((word) => /^[a-z]$/.test(word))) {
      // "Bricklayer" and "Main contractor" stand in one list, and are two.
      return said.trades.length > 0 && (!isTradeAlone(person.company) || areOneWord(name, person.company))
    }
    const isFirms = (word: string) => firm.words.includes(word) || trades.includes(word)
    const isMans = (word: string) => man.some((full) => full === word || (word.length === 1 && full.startsWith(word)))
    if (said.joined === firm.joined || said.words.every(isFirms)) return true
    return said.words.every((word) => isFirms(word) || isMans(word)) && (said.words.length > 1 || !isOfAnother)
  }
}

/** "WFRS" is the Westmarch Fire and Rescue Service. Two letters may be anybody's. */
function areInitials(letters: string, company: string): boolean {
  const words = normalize(company).split(/[ -]/)
  const telling = words.filter((word) => !STOPWORDS.has(word))
  return letters.length > 2 && [words, telling].some((spelt) => initialsOf(spelt) === letters)
}

function initialsOf(words: readonly string[]): string {
  return words.map((word) => word[0]).join('')
}

/** What people are on a site, in short: "PM" isn't Paul Martin. */
const ROLES = new Set('pm qs ca pc mc se sm cm ct dt opc moe moa amo bet sps'.split(' '))

function isTradeAlone(name: string): boolean {
  const { words, trades } = partsOf(name)
  return trades.length > 0 && words.length === 0
}

/** "Le plombier" and "Lot Plomberie" */
function areOneWord(one: string, other: string): boolean {
  const [said, known] = [one, other].map((name) => {
    const words = normalize(name).split(/[ -]/)
    return words.flatMap((word) => (TELLING_NOTHING.has(word) ? [] : word.slice(0, 4)))
  })
  return known!.includes(said![0] ?? '')
}

/** What a list writes for a firm may be the code of its lot. */
function isCode(name: string): boolean {
  return /^\p{Lu}{2,5}$/u.test(name) && partsOf(name).trades.length > 0
}

/** Whether two names may be one firm's, as a list writes it from week to week: one says all that the other does. */
export function isSameFirmName(one: string, other: string): boolean {
  const isSaidBy = (name: string, company: string) =>
    partsOf(name).words.length > 0 && answersTo(name)({ company, contact: '', tradeCode: '' })
  return one === other || isSaidBy(one, other) || isSaidBy(other, one)
}

/** Whether some lines ask several firms for something. */
export function areOfSeveralFirms(lines: readonly { owner: string }[]): boolean {
  const [first = '', ...others] = new Set(lines.flatMap(({ owner }) => (isUnassignedOwner(owner) ? [] : owner)))
  return others.some((name) => !isSameFirmName(first, name))
}

/** The line of a cell that names a firm, below its lot or above its number. */
export function lineWithName(cell: string): string {
  const lines = cell.split('\n')
  return lines.find((line) => partsOf(line).words.some((word) => /[a-z]{2}/.test(word))) ?? cell
}

/** What stands between two names, and what may also stand within one: "Garrec / Toupin", "Garrec & Toupin". */
const BETWEEN = /[/;]|\s\+\s/
const PERHAPS_BETWEEN = /[/;\n+,&]|\s(?:et|ou|and|or)\s/i

export function isSeveral(name: string): boolean {
  return name.split(BETWEEN).filter((part) => part.trim()).length > 1
}

/** The names in one that may be several. */
export function namesIn(name: string): string[] {
  const names = name.split(PERHAPS_BETWEEN).filter((part) => part.trim())
  return names.length > 1 ? names : []
}
