// Where the lists of a sheet begin: under their headings, wherever these stand.

import { partsOf } from '../../register/firmNames.ts'
import { besideDay, workbookDate } from './workbookDates.ts'
import { saysNotDone } from './doneWords.ts'
import { beginsWithAnswer, fieldOf, isAnswer, isBare, plainHeading } from './columnHeadings.ts'

export interface SheetLine {
  cells: string[]
  /** The columns whose cells are struck through. */
  struck?: number[]
}

export interface Table {
  headings: string[]
  /** The headings as people write them. */
  written: string[]
  /** What stands right above the headings. */
  titles: SheetLine[]
  /** Titles of parts are among them. */
  lines: SheetLine[]
}

export function tablesOf(sheet: SheetLine[]): Table[] {
  const lines = oneBelowTheOther(sheet)
  const tables: Table[] = []
  let table: Table = { headings: [], written: [], titles: [], lines: [] }
  // "Résidence des Tilleuls | | Liste des réserves" is a title.
  const widest = Math.max(...lines.map(widthOf))
  const top = lines.findIndex((line) => standSideBySide(line) && widthOf(line) * 2 >= widest)
  const first = isTitleOf(lines[top + 1], lines[top]) ? lines[top + 1] : lines[top]
  const isData = first !== undefined && isLineIn(first, lines)
  for (const line of lines) {
    const headings = line.cells.map(plainHeading)
    const standAgain = tables.length > 0 && headings.join() === table.headings.join()
    // Cells that are merged downwards stand in both lines of the headings.
    const isMerged = headings.filter((heading, at) => heading && heading === table.headings[at]).length > 1
    const isSecond = tables.length > 0 && table.lines.length === 0 && (isMerged || standBelow(table.headings, headings))
    if (!standAgain && !isSecond && !areHeadings(headings) && (tables.length > 0 || isData || line !== first)) {
      table.lines.push(line)
    } else if (tables.length > 0 && table.lines.length === 0) {
      table.headings = areHeadings(table.headings) ? finerHeadings(table.headings, headings) : headings
      table.written = table.headings.map((_, at) => line.cells[at] || table.written[at] || '')
    } else {
      // Where the same headings stand again, their list goes on.
      const titles = endOf(table.lines)
      const same = tables.find((other) => other.headings.join() === headings.join())
      same?.lines.push(...titles)
      table = same ?? { headings, written: line.cells, titles, lines: [] }
      if (!same) tables.push(table)
    }
  }
  if (tables.length === 0 && lines.length > 0) {
    // Only the first line of all is surely a title: "À faire", "Résidence Ravel".
    const begin = Number(!isWide(lines[0]!) && (lines.some(isWide) || isBare(plainHeading(lines[0]!.cells.join(' ')))))
    // "Fait" may stand beside some lines alone.
    const headings = Array.from({ length: Math.max(...lines.map(({ cells }) => cells.length)) }, () => '')
    tables.push({ headings, written: [], titles: lines.slice(0, begin), lines: lines.slice(begin) })
  }
  return tables.map((found) => ({ ...found, lines: withoutCounts(spelledOut(found.lines)) }))
}

/** Where the same headings stand twice in a line, its halves are two parts of one list, side by side. */
function oneBelowTheOther(lines: SheetLine[]): SheetLine[] {
  const isEmpty = (at: number) => lines.every(({ cells }) => !cells[at])
  const middle = lines.map(({ cells }) => middleOf(cells.map(plainHeading), isEmpty)).find((at) => at > 0)
  if (middle === undefined) return lines
  const half = (from: number, to?: number) =>
    lines.flatMap(({ cells, struck = [] }) => {
      const own = cells.slice(from, to)
      const filled = own.slice(0, own.findLastIndex(Boolean) + 1)
      return filled.length > 0 ? { cells: filled, struck: struck.map((at) => at - from) } : []
    })
  return [...half(0, middle), ...half(middle)]
}

function middleOf(headings: string[], isEmpty: (at: number) => boolean): number {
  const halves = (middle: number) =>
    [headings.slice(0, middle), headings.slice(middle)].map((half) => half.filter(Boolean)) as [string[], string[]]
  const middle = headings.indexOf(headings[0]!, 1)
  const [left, right] = halves(middle)
  if (middle > 0 && areHeadings(left) && left.join() === right.join()) return middle
  // "Flat 1 | Done | | Flat 2 | Done"
  const gap = headings.findIndex((heading, at) => at > 1 && heading !== '' && isEmpty(at - 1))
  const [one, other] = halves(gap)
  return gap > 0 && one.length === other.length && one.at(-1) === other.at(-1) && isBare(one.at(-1)!) ? gap : 0
}

/** How people write again what stands above. */
const SAME =
  /^(?:(?:- ?)?["“”″〃«»](?: ?-)?|''|\/\/|(?:idem|id\.|ditto|dito|same)(?: as above| ci-dessus)?|ci-dessus)$/i

function spelledOut(lines: SheetLine[]): SheetLine[] {
  const above: string[] = []
  return lines.map((line) => {
    const cells = line.cells.map((cell, at) => (above[at] = SAME.test(cell.trim()) ? (above[at] ?? '') : cell))
    return { ...line, cells }
  })
}

/** Takes out "Total réserves | 14", and "Ouvertes | 12" below lines that have no such numbers. */
function withoutCounts(lines: SheetLine[]): SheetLine[] {
  const isCount = ({ cells }: SheetLine, words: RegExp) => {
    const filled = cells.filter(Boolean)
    return filled.length === 2 && words.test(filled[0]!) && /^[\d.,]+ ?%?$/.test(filled[1]!)
  }
  const others = lines.filter((line) => !isCount(line, /^total\b/i))
  const above = others.slice(0, others.findLastIndex((line) => !isCount(line, /^\p{L}+$/u)) + 1)
  const isNew = ({ cells }: SheetLine) =>
    !above.some((line) => /^\d+$/.test(line.cells[cells.findLastIndex(Boolean)] ?? ''))
  return others.slice(above.length).every(isNew) ? above : others
}

/** The first texts side by side are mostly the headings of a sheet. */
function standSideBySide({ cells }: SheetLine): boolean {
  const texts = cells.filter(Boolean)
  return texts.length > 1 && !texts.slice(0, 2).some(isValue) && !texts.some((text) => /[:=]|^[-–•*] /.test(text))
}

/** "Résidence des Tilleuls | | CR n° 9" above "Entreprise | Ce qui est demandé | Pour le" */
function isTitleOf(below: SheetLine | undefined, above: SheetLine | undefined): boolean {
  const known = ({ cells }: SheetLine) =>
    cells.map(plainHeading).filter((heading) => fieldOf(heading) && isBare(heading) && !isAnswer(heading)).length
  return !!above && !!below && widthOf(above) < widthOf(below) && known(above) === 0 && known(below) > 1
}

/**
 * Whether the first texts side by side are a line like the others: no word of headings is among them, or "Plombier" or
 * "OK" stands in several lines. "Local technique" may be a heading, beside others that are known.
 */
function isLineIn(first: SheetLine, lines: SheetLine[]): boolean {
  const known = first.cells.filter((cell) => !/[\d,!]/.test(cell) && fieldOf(plainHeading(cell))).length
  if (known !== 1) return known === 0
  const isTrade = (cell: string) => {
    const { words, trades } = partsOf(cell)
    return trades.length > 0 && words.length === 0
  }
  // Headings stand again as a whole, and above something.
  const others = lines.filter(({ cells }) => cells.join() !== first.cells.join())
  const isLike = (cell: string, heading = '') =>
    cell !== '' && (cell === heading || [cell, heading].every((text) => isAnswer(plainHeading(text))))
  const recurs = others.some(({ cells }) => cells.some((cell, at) => isLike(cell, first.cells[at])))
  // "4e droite | volet roulant bloqué en haut | fait"
  const isSentence =
    first.cells.some((cell) => beginsWithAnswer(plainHeading(cell))) &&
    first.cells.some((cell) => cell.split(' ').length > 3)
  // Trades below each other are who does it, "Réserve | Maçon | Peintre" are headings.
  const isWho = first.cells.some((cell, at) => isTrade(cell) && others.some(({ cells }) => isTrade(cells[at] ?? '')))
  return recurs || lines.at(-1) === first || isSentence || isWho || first.cells.some((cell) => UNTIL.test(cell))
}

const UNTIL = /^(?:pour|avant|by)\b.*\d/i

/**
 * Mostly made of the words of headings, each once, as no line of data is: dashes and "OK" end no list. The first headings of
 * a sheet may say anything.
 */
function areHeadings(headings: string[]): boolean {
  const filled = [...new Set(headings.filter(Boolean))]
  const bare = filled.filter(isBare)
  // "A-12 | Hall | Porte | Clos" begins with its number.
  return (
    bare.length > 2 &&
    bare.length * 2 > filled.length &&
    !bare.slice(1).every((heading) => isAnswer(heading) || saysNotDone(heading)) &&
    !isValue(filled[0]!)
  )
}

/** "Demandé" and "Pour le" stand below "Dates" and nothing else: not below what is to be done, as the words of a line do. */
function standBelow(above: string[], below: string[]): boolean {
  const filled = below.flatMap((heading, at) => (heading ? at : []))
  const isSplit = filled.length > 1 && filled.some((at) => !above[at]) && !below.some(isValue)
  const isAside = filled.every(
    (at) => !above[at] || ['deadline', 'state', 'place', undefined].includes(fieldOf(above[at])),
  )
  return isSplit && isAside && above.findIndex(Boolean) < filled[0]! && filled.some((at) => isBare(below[at]!))
}

/** "Initiale" under "Échéance" tells which it is; "Lot" under "Intervenant" is a heading by itself. */
function finerHeadings(above: string[], below: string[]): string[] {
  let group = ''
  return Array.from({ length: Math.max(above.length, below.length) }, (_, at) => {
    const lower = below[at] ?? ''
    // "Échéance" may stand above "Initiale" alone, and be meant for "Révisée" beside it, too.
    const upper = (above[at] ?? '') || (lower && group)
    group = fieldOf(lower) ? '' : lower && upper
    return fieldOf(lower) ? lower : `${upper} ${lower}`.trim()
  })
}

/** Takes off the lines of a single cell that a table ends with: they are titles of what follows. */
function endOf(lines: SheetLine[]): SheetLine[] {
  return lines.splice(lines.findLastIndex(isWide) + 1)
}

/** "À faire" and "Fait" above the lines of which they say it. */
export function isStateTitle(line: SheetLine): boolean {
  return !isWide(line) && line.cells.some((cell) => isAnswer(plainHeading(cell)))
}

/** More than a title or a note. */
export function isWide(line: SheetLine): boolean {
  return widthOf(line) > 1
}

/** What a line has in a column. A dash is nothing. */
export function textUnder({ cells }: SheetLine, { at }: { at: number }): string {
  const text = cells[at]?.trim() ?? ''
  return /[\p{L}\p{N}✓✔☑✅]/u.test(text) ? text : ''
}

export function widthOf({ cells }: SheetLine): number {
  return cells.filter(Boolean).length
}

export function isDate(cell: string): boolean {
  // "12.05" is as often a number.
  return (
    besideDay(cell) === '' && !/^\d\d?\.\d\d$/.test(cell.trim()) && workbookDate(cell, 'day-first', '2024-01-01') !== ''
  )
}

/** A day, a number or a reference: "12", "4.1", "A-07", "80 %". */
export function isValue(cell: string): boolean {
  // "Fait 12/01" is none.
  return isDate(cell) || /^(?:\p{L}{1,4}[\s.°-]*\d[\d\s.,%)-]*|[\s.°-]*\d[\d\s.,/%)-]*)$/u.test(cell.trim())
}
