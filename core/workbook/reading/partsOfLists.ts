// In which part of its list each line stands. A part begins with its title, which says whose its lines are, where, and whether
// they are done.

import type { LineKind } from './lineKinds.ts'
import { isName, partsOfTitle } from './namesInTitles.ts'
import { firmCalledIn, firmsBesideTrades, isNumbered } from './titlesOfFirms.ts'
import { firmsAmong, mayEndFirm, type Part, partUnder } from './partTitles.ts'
import { beginsLikeRoom, isFlat, mayNameRoom, nextFlat, withoutRoom } from './titlesOfPlaces.ts'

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
  const names = hasFirms || kinds[0] !== 'title' ? [] : firmsAmong(titles)
  const firms = new Map([
    ...names.map((name) => [name, firmCalledIn(name) || partsOfTitle(name)[0]!] as const),
    ...(hasFirms ? [] : firmsBesideTrades(texts.filter((_, at) => kinds[at] !== 'action'))),
  ])
  // "BÂTIMENT A" holds for the trades below it, and a flat for its rooms, but "EXTERNAL WORKS" not for "CLIENT".
  const areWithin = (kinds[0] === 'title' && kinds[1] === 'title') || new Set(titles).size < titles.length
  // Where titles name whom to call, "Roy - M. Petit", "Mabat - appeler Annie" is a firm, too.
  const nameContacts = titles.some((title) => isName(title) && partsOfTitle(title).length > 1)
  const mayEndPlace = placesAmong(kinds, texts, isAboutDefects)
  let part = whole
  // The part of the last title that stands once. Those that stand again belong to it: "Mabat" below "En cours" and "Terminé".
  let above = whole
  return texts.map((text, at) => {
    const here = part
    if (kinds[at] === 'title') {
      const standsAgain = titles.filter((title) => title === text).length > 1
      const outer = standsAgain ? { ...above, ...(mayEndFirm(text) && { owner: whole.owner }) } : whole
      const place = areWithin || (isAboutDefects && isFlat(part.place)) ? part.place : whole.place
      part = partUnder(text, { ...outer, place }, firms.get(text) ?? firmCalledIn(text))
      // Below lines of its own "Terminé" says nothing of the next title.
      if (!standsAgain) above = kinds[at + 1] === 'title' ? part : { ...part, isDone: whole.isDone }
    } else if (kinds[at] === 'perhaps a title') {
      const [name = ''] = nameContacts ? partsOfTitle(text) : [text]
      const ended = {
        isDone: whole.isDone,
        ...((isNumbered(text) || mayEndFirm(name)) && { owner: whole.owner }),
      }
      // A defect is still in its flat.
      const left = isAboutDefects ? withoutRoom(part.place) : whole.place
      const next = kinds[at - 1] === 'title' ? '' : nextFlat(text, part.place)
      part = { ...part, ...ended, place: next || (mayEndPlace(at) ? left : part.place) }
      above = { ...above, ...ended }
    }
    return here
  })
}

/**
 * Which of the texts that may be titles may be places that nobody knows, as "Dortoir" is: all, where most of them stand above a
 * fuller line, and not right below a title; among defects, if they are called like a room. Else those with a capital letter
 * among texts without.
 */
function placesAmong(kinds: LineKind[], texts: string[], isAboutDefects: boolean): (at: number) => boolean {
  const unknown = [...kinds.keys()].filter((at) => kinds[at] === 'perhaps a title')
  const below = unknown.filter((at) => kinds[at + 1] !== 'title')
  const between = below.filter((at) => kinds[at - 1] !== 'title' && kinds[at + 1] === 'action')
  if (between.length * 2 > below.length) return (at) => !isAboutDefects || mayNameRoom(texts[at]!)
  const isSmall = (at: number) => /^\p{Ll}/u.test(texts[at]!)
  const areSmall = unknown.filter(isSmall).length * 2 > unknown.length
  return (at) => (areSmall && !isSmall(at)) || (isAboutDefects && beginsLikeRoom(texts[at]!))
}
