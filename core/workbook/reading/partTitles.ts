// The titles between the lines of a list, and what they say of the lines below them: how far these are (titlesOfStates.ts),
// who does them (titlesOfFirms.ts), and where (titlesOfPlaces.ts).

import { isNobody } from '../../register/firmNames.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { isAboutDefects } from './columnHeadings.ts'
import { saysNotDone } from './doneWords.ts'
import { isName, isTrade, partsOfTitle } from './namesInTitles.ts'
import { firmIn, isFirmsName, isOfLot, tradeIn } from './titlesOfFirms.ts'
import { isGeneral, isPlace, placeUnder } from './titlesOfPlaces.ts'
import { isState, isTitleOfDone } from './titlesOfStates.ts'

/** What the title of a part says of the lines below it. */
export interface Part {
  isDone: boolean
  /** Its firm, or else its trade. */
  owner: string
  place: string
}

export const NO_PART: Part = { isDone: false, owner: '', place: '' }

/** The part that begins with a title, below what goes on there: a building, a firm, what is done. */
export function partUnder(title: string, above: Part, firm = firmIn(title)): Part {
  return {
    isDone: isTitleOfDone(title) || (above.isDone && !saysNotDone(title)),
    owner: firm || tradeIn(title) || above.owner,
    place: placeUnder(title, above.place),
  }
}

/**
 * Of the titles of a list's parts those that are firms: where one surely is and none is a place, all names that say nothing
 * else. Beside "Entreprise Roy" only "SARL Gallo" is one, and not "Administratif".
 */
export function firmsAmong(titles: readonly string[]): string[] {
  if (titles.some((title) => isPlace(title) || placeIn(title))) return []
  if (isOfLot(titles[0]!)) return titles.filter(isFirmsName)
  if (!titles.some((title) => firmIn(title) !== '')) return []
  // "Phase 2" is none.
  const says = [isTitleOrNote, isTrade, isAboutDefects, saysNotDone, (title: string) => /\d$/.test(title)]
  return titles.filter((title) => isName(title) && !says.some((isOther) => isOther(partsOfTitle(title)[0]!)))
}

/**
 * Whether the part of the firm above may end at a text: at "Sécurité" or "Mabat : M. Petit", but not at "Planning à jour" or
 * "Terminé".
 */
export function mayEndFirm(text: string): boolean {
  return (isName(text) || isTrade(text) || isNobody(text)) && !isTitleOrNote(text)
}

/** What can be nothing else: "SÉJOUR", "Actions en cours", "Entreprise Roy", "Total", "Légende : rouge = retard" */
export function isTitleOrNote(text: string): boolean {
  return (
    /^total\b[\s:\d]*$|=|:$|^(?:prochaine r[ée]union|next meeting)\b.*\d/i.test(text) ||
    isState(text) ||
    isPlace(text) ||
    isOfLot(text) ||
    isForAll(text) ||
    isGeneral(text)
  )
}

/** "Tous corps d’état", "All trades" */
function isForAll(title: string): boolean {
  return /^(?:tou(?:te)?s|all)\b/i.test(title) && isNobody(title)
}
