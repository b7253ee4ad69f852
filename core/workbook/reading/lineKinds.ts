// What each line of a list is, before anything is read from it. A text alone in its line is a title, or an action that nobody
// has filled in yet. An action too many is seen, and closed with a click; one too few is lost, and nobody is told. So few
// things make it a title:
//
// | line                                                     | is              | since
// |----------------------------------------------------------|-----------------|--------------------------------------------
// | "Terminé (12)", "Appartement 12", "Entreprise Roy"       | a title         | its words can mean nothing else
// | "Accès au parking" above "12 | Déplacer la clôture"      | a title         | it has no number, as the lines have
// | "4 | Accès" above "4.1 | Déplacer la clôture"            | a title         | its number says so
// | "Lot 03 – Charpente bois – Roy"                          | a title         | its list names each firm beside its trade
// | "Hamel Peinture", "SARL Gallo", if no column names firms | a title         | whoever does it is called so, and no work
// | "Mabat", "Administratif", "SUITE NORD"                   | a title         | the list begins with one in the same column
// | "Réunion n° 14", "Bloqué"; "Prise HS" below "Séjour"     | perhaps a title | nobody can tell, so it comes in
// | "RDC - porte qui frotte", "Logement 8 - inoccupé"        | perhaps a title | it says more than where that is
// | "Lot 3 - Fissure", where most lines begin with a lot     | an action       | it is written as they are
// | "Nettoyer la façade", and all that says more than a text | an action       |
//
// What may be a title closes nothing: below "Soldé", then "Réunion n° 14", the lines are open. If it is a name, the part of
// the firm above may end there, too: the lines below are nobody's rather than another firm's.

import { type Columns, nameFirms } from './chooseColumns.ts'
import { isName, isOrder, isTrade, partsOfTitle } from './namesInTitles.ts'
import { isTitleOrNote } from './partTitles.ts'
import { firmsBesideTrades, isFirmsName, isNumbered, isOfLot } from './titlesOfFirms.ts'
import { isPlace, isRoom, saysMore } from './titlesOfPlaces.ts'
import { isWide, type SheetLine, textOf, textUnder, widthOf } from './workbookTables.ts'

export type LineKind = 'title' | 'perhaps a title' | 'action'

export function kindsOf(lines: SheetLine[], numbers: string[], columns: Columns, isAboutDefects: boolean): LineKind[] {
  const texts = lines.map((line, at) => textAlone(line, numbers[at]!, columns))
  const columnOf = (at: number) => lines[at]!.cells.findIndex((cell) => cell && cell.trim() !== numbers[at])
  const numberBelow = (at: number) => numbers.slice(at + 1).find(Boolean) ?? ''
  const isAboveFullerLine = (at: number) => at + 1 < lines.length && isWide(lines[at + 1]!)

  const isLikeMost = likeMostOf(lines.map((line, at) => texts[at] ?? textOfAction(line, columns)))
  const isAction = (text: string) => isOrder(text) || isLikeMost(text)

  // Titles are written alike: the first one tells whether they are firms. Below "Entreprise Roy" "DOE" is none.
  const [first = ''] = texts
  const firms = firmsBesideTrades(texts.flatMap((text) => (text && !isAction(text) ? text : [])))
  const areLots = [...firms.keys()].some(isNumbered)
  const areAboveLines = texts.filter((text, at) => firms.has(text!) && isAboveFullerLine(at)).length > 1
  // General lines may stand above the first lot.
  const areBesideTrades = firms.has(first) ? areLots || areAboveLines : areLots && firms.size > 1 && !nameFirms(columns)
  const areNamed = isOfLot(first) && (!saysMore(first) || texts.some((text, at) => at > 0 && text && isOfLot(text)))
  const areFirms = areBesideTrades || areNamed

  /** Says what only titles say. On a first visit "Entreprise Mabat : vitre fêlée" and "RDC - Fissure" are defects. */
  function isKnownTitle(text: string, at: number): boolean {
    if (areBesideTrades && firms.has(text)) return true
    if (!isTitleOrNote(text)) return false
    if (isOfLot(text)) return !saysMore(text) || (areNamed && isAboveFullerLine(at))
    return !isRoom(text) || [text, first].some(isMerePlace) || isAboveFullerLine(at)
  }

  /** By its words, its number, or since it stands under no heading of actions. */
  function isSurelyTitle(at: number): boolean {
    const [text = '', number] = [texts[at], numbers[at]!]
    if (!text || isAction(text)) return false
    if (!number) return isKnownTitle(text, at) || !columns.what.some((column) => textUnder(lines[at]!, column))
    return (
      numberBelow(at).startsWith(`${number.replace(/\.0$/, '')}.`) ||
      (isTrade(text) && !isAboutDefects && !areBesideTrades)
    )
  }

  /** "SUITE NORD", but not "DICT" */
  function isLoud(at: number): boolean {
    const [text = '', next = lines[at]!] = [texts[at], lines[at + 1]]
    return !numbers[at] && text.length > 5 && isInCapitals(text) && !isInCapitals(textOf(next))
  }

  /** "Mabat" above a fuller line. Where that says no more than "Nacelle" itself, nobody can tell. */
  function isNameOfPart(at: number): boolean {
    const [text = '', next] = [texts[at], lines[at + 1]]
    if (numbers[at] || !isAboveFullerLine(at)) return false
    return isTrade(text) || (isName(text) && !isName(textOf(next!)))
  }

  const hasMore = () => texts.some((_, at) => at > 0 && (isSurelyTitle(at) || isNameOfPart(at)))
  const isInParts = isSurelyTitle(0) || isLoud(0) || (isNameOfPart(0) && hasMore())
  const mayBeOthers = isInParts && !areFirms
  // Among rooms "Peinture" is a defect.
  const mayBeNames = !(isAboutDefects && texts.some((text) => text && isPlace(text)))
  // Where a column names the firms, "Devis Peinture" is an action.
  const mayBeFirms = mayBeNames && !nameFirms(columns) && (!areBesideTrades || isFirmsName(first))

  return lines.map((line, at) => {
    const text = texts[at]
    if (line.isTitle || isSurelyTitle(at)) return 'title'
    if (text === undefined || isAction(text)) return 'action'
    if (numbers[at] || columnOf(at) !== columnOf(0)) return 'perhaps a title'
    const isWithoutNumber = numberBelow(at) !== ''
    const isFirm = mayBeFirms && isFirmsName(text)
    const isLikeOthers = mayBeOthers && (isLoud(at) || (mayBeNames && isNameOfPart(at)))
    return isWithoutNumber || isFirm || isLikeOthers ? 'title' : 'perhaps a title'
  })
}

/** The only text of a line, but for its number, unless it stands for a day or a state. */
function textAlone(line: SheetLine, number: string, { deadline, state, end }: Columns): string | undefined {
  const isAnswer = [...deadline, ...state, ...end].some((column) => textUnder(line, column))
  if (isAnswer || widthOf(line) !== (number ? 2 : 1)) return undefined
  return line.cells.find((cell) => cell && cell.trim() !== number)
}

/** What a line that says more has to say, beside who does it and until when. */
function textOfAction(line: SheetLine, { what }: Columns): string {
  return what.map((column) => textUnder(line, column)).find(Boolean) ?? ''
}

/**
 * Which texts begin as most lines do, and so are no titles: with a lot, a room, a trade or another name, of which one comes
 * again. Among "Lot 3 - Porte voilée" and "Lot 3 - Seuil fendu" stands "Lot 5 - Fissure".
 */
function likeMostOf(texts: string[]): (text: string) => boolean {
  const ways = [...Map.groupBy(texts, wayToBegin)]
  const [way = '', alike = []] = ways.find(([, some]) => some.length * 2 > texts.length) ?? []
  const comesAgain = ways.length === 1 || new Set(alike.map(beginningOf)).size < alike.length
  return (text) => way !== '' && comesAgain && wayToBegin(text) === way
}

function wayToBegin(text: string): string {
  const beginning = beginningOf(text)
  if (!beginning) return ''
  if (isNumbered(beginning)) return 'lot'
  return isRoom(beginning) ? 'room' : isTrade(beginning) ? 'trade' : isName(beginning) ? 'name' : ''
}

/** "Lot 3" of "Lot 3 - Porte voilée", if more stands behind it. */
function beginningOf(text: string): string {
  const [beginning = '', ...others] = partsOfTitle(text)
  return others.length > 0 ? beginning : ''
}

/** "R+1", "RDC – Hall", but not "R+1 – Fissure" */
function isMerePlace(text: string): boolean {
  return partsOfTitle(text).every(isPlace)
}

function isInCapitals(text: string): boolean {
  return /\p{Lu}{2}/u.test(text) && text === text.toUpperCase()
}
