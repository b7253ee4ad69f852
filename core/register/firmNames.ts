// What a firm's name is made of, and which names are one firm's: "ROZEC SAS", "Rozec menuiserie", "Rozec".

import { comparable } from '../search/withoutAccents.ts'
import { tradeLabel } from './trades.ts'
import { joinTrades, tradeOf } from './tradeWords.ts'

export interface NameParts {
  /** All of them, folded. */
  words: string[]
  /** What sets a firm or a man apart. */
  own: string[]
  /** What many firms are called: towns, regions, "Concept", "Services". */
  common: string[]
  trades: number[]
  initials: string[]
  /** Of "lot 02", or "Couverture 35". */
  numbers: number[]
  /** "Garrec Frères" */
  isFamily: boolean
  /** All that isn't a legal form, as whoever writes in one word puts it. */
  letters: string
  /** Its own and its common words, with the "Le" of "Le Goff". */
  joined: string
}

/** Legal forms and little words. A name of nothing else is none: "Ent." */
const EMPTY = new Set(
  `sarl sas sasu sa eurl ei scop sci gie snc selarl ets etablissement etablissements ltd limited llp plc inc co cie
  ste societe company entreprise entreprises ent firm group groupe holding et and the of les le la l de du des en au aux
  lot lots mr mrs ms mme mlle monsieur madame`.split(/\s+/),
)

/** What any firm may call itself beside its name. */
const GENERAL = new Set(
  `travaux works construct general generale
  contractor contractors contracting renovation artisan artisans engineer engineers engineering ingenieur ingenierie eng
  atelier ateliers agence cabinet bureau office etudes genie revetement revetements associes associates`.split(/\s+/),
)

const FAMILY = /^(?:fils|freres?|sons?|brothers|bros)$/

/** What tells only few firms apart: fashionable words, large towns and regions. */
const COMMON = new Set(
  `service services solution solutions technique techniques systeme systemes systems conseil consulting consultants
  design concept pro plus habitat maison bois home nouvelle nouveau moderne modern new france francaise
  ouest est nord sud north south east west centre central atlantique armor bretagne breizh loire normandie alsace
  lorraine picardie provence aquitaine occitanie auvergne savoie alpes jura vendee anjou touraine midlands yorkshire
  cornwall devon kent essex paris lyon marseille toulouse nice nantes montpellier strasbourg bordeaux lille rennes reims
  toulon grenoble dijon angers nimes brest mans amiens tours limoges metz besancon perpignan orleans rouen caen nancy
  lorient vannes quimper london birmingham manchester leeds liverpool bristol sheffield newcastle nottingham leicester
  cardiff glasgow edinburgh belfast york oxford cambridge exeter plymouth norwich`.split(/\s+/),
)

const known = new Map<string, NameParts>()

/** The parts of a name. They are asked for again and again. */
export function partsOf(name: string): NameParts {
  const before = known.get(name)
  if (before) return before
  const words = nameWords(name)
  const parts: NameParts = {
    words,
    own: [],
    common: [],
    trades: [],
    initials: [],
    numbers: [],
    isFamily: false,
    letters: '',
    joined: '',
  }
  for (const word of words) {
    const plain = word.replace('.', '')
    if (plain === 'le') parts.joined += plain
    if (EMPTY.has(plain)) continue
    parts.letters += plain
    const isFamily = FAMILY.test(plain)
    parts.isFamily ||= isFamily
    if (isFamily || GENERAL.has(plain)) continue
    const trade = tradeOf(word)
    if (trade === undefined) parts.joined += plain
    if (trade !== undefined) parts.trades.push(trade)
    else if (/^\d+$/.test(plain)) parts.numbers.push(Number(plain))
    else if (plain.length === 1) parts.initials.push(plain)
    else (COMMON.has(plain) ? parts.common : parts.own).push(word)
  }
  if (known.size > 5000) known.clear()
  known.set(name, parts)
  return parts
}

/** "L’Aven’Bois S.A.R.L." as "aven", "bois" and "sarl". A word that is cut short keeps its point. */
function nameWords(name: string): string[] {
  const text = comparable(name)
    .replaceAll('œ', 'oe')
    .replace(/\b[dl]['’]/g, ' ')
    .replace(/(?:\b[a-z]\.){3,}/g, (letters) => letters.replaceAll('.', ''))
    .replace(/[^a-z0-9&.]+/g, ' ')
  return joinTrades(text).match(/[a-z]+\.?|\d+/g) ?? []
}

/**
 * Whether two names may be one firm's, as a list writes it from week to week. Trades, legal forms and towns make no
 * firm, but two trades make two: "Hamon Peinture", "Hamon Plomberie".
 */
export function isSameFirmName(one: string, other: string): boolean {
  if (one === other) return true
  const [a, b] = [partsOf(one), partsOf(other)]
  if (a.letters === b.letters) return a.letters !== '' || comparable(one) === comparable(other)
  if (areApart(a.trades, b.trades) || areApart(a.numbers, b.numbers) || isOtherFamily(a, b) || isOtherFamily(b, a))
    return false
  if (a.own.length > 0 || b.own.length > 0) return areAlike(a.own, b.own)
  // "Clim Services" and "Clim Services 29", but not "Brest Travaux" and "Brest Peinture".
  return a.trades.join() === b.trades.join() && areAlike(a.common, b.common)
}

/** The trades of a register's code, which has a label, or is a word of the trade or its beginning. */
export function tradesOfCode(code: string): number[] {
  const { trades } = partsOf(tradeLabel(code))
  return trades.length > 0 ? trades : partsOf(`${code}.`).trades
}

/** "Garrec Frères" isn't "Garrec Peinture", which has another word of its own. */
export function isOtherFamily(family: NameParts, { isFamily, trades }: NameParts): boolean {
  return family.isFamily && !isFamily && trades.length > 0
}

/** Whether both name trades, or numbers, and none in common. */
export function areApart(some: readonly number[], others: readonly number[]): boolean {
  return some.length > 0 && others.length > 0 && !some.some((one) => others.includes(one))
}

/** Whether one says all that the other does. */
function areAlike(some: readonly string[], others: readonly string[]): boolean {
  const [fewer, more] = some.length > others.length ? [others, some] : [some, others]
  return fewer.length > 0 && fewer.every((word) => more.some((full) => isShort(word, full) || isShort(full, word)))
}

/** "Cornou." stands for "Cornouaillaise". */
export function isShort(word: string, full: string): boolean {
  return word === full || (word.length > 3 && word.endsWith('.') && full.startsWith(word.slice(0, -1)))
}

/** Whether a long word lacks one letter of another, or has one more: "Gautier", "Gauthier". */
export function isMistyped(word: string, other: string): boolean {
  const [shorter, longer] = word.length > other.length ? [other, word] : [word, other]
  if (shorter.length < 6 || longer.length !== shorter.length + 1) return false
  let at = 0
  while (shorter[at] === longer[at]) at++
  return shorter.slice(at) === longer.slice(at + 1)
}
