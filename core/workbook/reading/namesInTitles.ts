// What is a name in the title of a part: "Mabat", "Mabat : M. Petit", "LOT 02 - GROS ŒUVRE". Orders are none.

import { partsOf } from '../../register/firmNames.ts'

/** "Mabat : M. Petit", "Mabat - 06 12 34 56 78" and "R+1 – Bureaux" say a name first, and something beside it. */
export function partsOfTitle(title: string): string[] {
  const written = title.replace(/\(.*?(?:\)|$)/g, ' ')
  return written.split(/ [-–—/] |[:,|]| (?=[+0][\d .]{9,})/).flatMap((part) => part.trim() || [])
}

export function isName(text: string): boolean {
  return NAME.test(partsOfTitle(text).join(' '))
}

/** "Roy", "Roy peinture", "gros œuvre" */
export function isNameOrTrade(text: string): boolean {
  return isTrade(text) || (text !== '' && text.split(' ').every((word) => isName(word) || isTrade(word)))
}

/** Its words begin with capitals, but for the little ones. */
const NAME =
  /^(?:(?:[dl]['’]|de|du|des|la|le|les|et|and|of|the|&|fils|frères|associés)(?:(?<=['’])| |$)|[\p{Lu}\d][^\s]*(?: |$))+$/u

/** "LOT 02 - GROS ŒUVRE" */
export function isTrade(text: string): boolean {
  const { words, trades } = partsOf(text)
  const isLot = /^lot\b/i.test(text)
  // "Charpente bois" behind its number, but not "Façade nord".
  const others = words.filter((word) => !/^\d+$/.test(word)).length
  return (isLot || trades.length > 0) && others <= (isLot && trades.length > 0 ? 1 : 0)
}

/** What the lines of a list are called in its titles. */
export const LINES = '(?:actions?|points?|reserves?|sujets?|taches?|travaux)'

/** "Nettoyer la façade", "Vérifier que les joints sont terminés", "Relancer l’entreprise Mabat" */
const ORDER =
  /^[\p{L}’']+(?:er|ir|re)(?: et)?(?: \p{L}+(?:er|ir|re))? (?:l[ea]s?|l['’].*|une?|que?|qu['’].*|avec|entreprise) /iu
/** "Ask the contractor for a price", "Make good the threshold", but not "Outside the hall" */
const ENGLISH_ORDER =
  /^(?!(?:for|with|by|from|to|in|on|at|of|off|under|over|above|below|behind|(?:out|in)side|around|near|about|before|after|during|until|since|all|both|not) )[a-z]+(?: (?:good|sure|up|out|off|in|back|down|and [a-z]+))* (?:the|an?) /i

export function isOrder(text: string): boolean {
  return ORDER.test(text) || ENGLISH_ORDER.test(text)
}
