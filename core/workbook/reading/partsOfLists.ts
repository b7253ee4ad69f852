// In which part of its list each line stands. A part begins with its title, which says whose its lines are, where, and whether
// they are done.

import type { LineKind } from './lineKinds.ts'
import { partsOfTitle } from './namesInTitles.ts'
import { firmsAmong, mayEndFirm, type Part, partUnder } from './partTitles.ts'
import { isFlat, placeBelow } from './titlesOfPlaces.ts'

interface ListOfParts {
  /** Of each line its kind, and its text if it may be a title. */
  kinds: LineKind[]
  texts: string[]
  /** What holds for all lines. */
  whole: Part
  /** A column names the firms. */
  hasFirms: boolean
  isAboutDefects: boolean
}

/** For each line the part that it stands in. */
export function partsOfLines({ kinds, texts, whole, hasFirms, isAboutDefects }: ListOfParts): Part[] {
  const titles = texts.filter((_, at) => kinds[at] === 'title')
  const firms = hasFirms || kinds[0] !== 'title' ? [] : firmsAmong(titles)
  // "BÂTIMENT A" holds for the trades below it, and a flat for its rooms, but "EXTERNAL WORKS" not for "CLIENT".
  const areWithin = (kinds[0] === 'title' && kinds[1] === 'title') || new Set(titles).size < titles.length
  const mayBeRooms = areRooms(kinds)
  let part = whole
  // The part of the last title that stands once. Those that stand again belong to it: "Mabat" below "En cours" and "Terminé".
  let above = whole
  return texts.map((text, at) => {
    const here = part
    if (kinds[at] === 'title') {
      const standsAgain = titles.filter((title) => title === text).length > 1
      const outer = standsAgain ? { ...above, ...(mayEndFirm(text) && { owner: whole.owner }) } : whole
      const place = areWithin || (isAboutDefects && isFlat(part.place)) ? part.place : whole.place
      part = partUnder(text, { ...outer, place, ...(firms.includes(text) && { owner: partsOfTitle(text)[0]! }) })
      // Below lines of its own "Terminé" says nothing of the next title.
      if (!standsAgain) above = kinds[at + 1] === 'title' ? part : { ...part, isDone: whole.isDone }
    } else if (kinds[at] === 'perhaps a title') {
      const ended = { isDone: whole.isDone, ...(mayEndFirm(text) && { owner: whole.owner }) }
      part = { ...part, ...ended, place: placeBelow(text, part.place, mayBeRooms && kinds[at - 1] !== 'title') }
      above = { ...above, ...ended }
    }
    return here
  })
}

/** Whether the texts that nobody knows may be rooms, "Dortoir": most of them stand above a fuller line, and not first in a room. */
function areRooms(kinds: LineKind[]): boolean {
  const unknown = [...kinds.keys()].filter((at) => kinds[at] === 'perhaps a title' && kinds[at + 1] !== 'title')
  const between = unknown.filter((at) => kinds[at - 1] !== 'title' && kinds[at + 1] === 'action')
  return between.length * 2 > unknown.length
}
