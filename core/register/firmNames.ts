// What a firm's name is made of, and which names are one firm's: "ROZEC SAS", "Rozec menuiserie", "Rozec".

import { comparable } from '../search/withoutAccents.ts'
import { splitTrades } from './tradeWords.ts'

export interface NameParts {
  trades: number[]
  /** What sets the firm apart: its people's names, or one that was made up. */
  own: string[]
  /** What many firms are called: towns, regions, "Concept", "Services". */
  common: string[]
  /** All its letters, as whoever writes in one word puts them. */
  letters: string
}

/** Legal forms and little words. They say nothing. */
const EMPTY = new Set(
  `sarl sas sasu sa eurl ei scop sci gie snc selarl ets etablissements ltd limited llp plc inc co cie company
  ste societe entreprise entreprises ent group groupe holding association and et the of les le la de du des en au aux
  lot fils sons son freres frere brothers bros mr mrs mme monsieur madame`.split(/\s+/),
)

/** What many firms of the trade are called besides, and where. */
const COMMON = new Set(
  `france francaise ouest est nord sud north south east west centre central atlantique armor bretagne breizh loire
  normandie alsace lorraine picardie provence aquitaine occitanie auvergne savoie alpes jura vendee anjou touraine
  paris lyon marseille toulouse nice nantes montpellier strasbourg bordeaux lille rennes reims toulon grenoble dijon
  angers nimes brest mans amiens tours limoges metz besancon perpignan orleans rouen caen nancy lorient vannes quimper
  london birmingham manchester leeds liverpool bristol sheffield newcastle nottingham leicester cardiff glasgow
  edinburgh belfast york oxford cambridge exeter plymouth norwich midlands yorkshire cornwall devon kent essex
  batiment batiments construction constructions btp travaux works building buildings builder builders
  contractor contractors contracting renovation habitat maison bois general generale nouvelle nouveau moderne new
  service services solution solutions engineering engineer ingenierie ingenieur technique techniques systemes systems
  conseil consulting consultants design concept pro plus artisan artisans atelier ateliers agence cabinet bureau office
  etudes genie associes associates compagnons`.split(/\s+/),
)

const known = new Map<string, NameParts>()

/** The parts of a name. They are asked for again and again. */
export function partsOf(name: string): NameParts {
  const before = known.get(name)
  if (before) return before
  const text = foldedName(name)
  const { trades, rest } = splitTrades(text)
  // An initial tells who of a firm, not which firm.
  const words = rest.split(/[ &.]+/).filter((word) => word.length > 1 && !EMPTY.has(word) && !/^\d+$/.test(word))
  const { own = [], common = [] } = Object.groupBy(words, (word) => (COMMON.has(word) ? 'common' : 'own'))
  const letters = text
    .split(/[ &.]+/)
    .filter((word) => !EMPTY.has(word))
    .join('')
  const parts = { trades, own, common, letters }
  if (known.size > 5000) known.clear()
  known.set(name, parts)
  return parts
}

/** "Étanch’Pro" as "etanch pro": letters, digits and what shortens or joins. */
function foldedName(name: string): string {
  return comparable(name)
    .replaceAll('œ', 'oe')
    .replace(/[^a-z0-9&.]+/g, ' ')
    .trim()
}

/**
 * Whether two names may be one firm's, as a list writes it from week to week. Trades, legal forms and towns don't make a
 * firm, but two trades make two: "Riou Peinture", "Riou Plomberie".
 */
export function isSameFirmName(one: string, other: string): boolean {
  if (one === other) return true
  const [a, b] = [partsOf(one), partsOf(other)]
  if (a.letters === b.letters) return a.letters !== '' || comparable(one) === comparable(other)
  if (a.trades.length > 0 && b.trades.length > 0 && !a.trades.some((trade) => b.trades.includes(trade))) return false
  if (a.own.length > 0 || b.own.length > 0) return areAlike(a.own, b.own)
  // "Froid Service" and "Froid Service 44", but not "Brest Bâtiment" and "Brest Peinture".
  return a.trades.join() === b.trades.join() && areAlike(a.common, b.common)
}

/** Whether one says all that the other does. */
function areAlike(some: readonly string[], others: readonly string[]): boolean {
  const [fewer, more] = some.length > others.length ? [others, some] : [some, others]
  return fewer.length > 0 && fewer.every((word) => more.includes(word))
}
