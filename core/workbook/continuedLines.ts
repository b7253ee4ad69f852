// Which lines of two states of a list are one. Lines are numbered anew, reworded and struck out in between.

import type { RegisterRow } from '../intakeRecords.ts'
import { comparable, normalize } from '../search/withoutAccents.ts'
import { differInPlace, type Places, placesIn } from './actionPlace.ts'

/** What of a line tells which one it is. */
export type Line = Pick<RegisterRow, 'ref' | 'description' | 'owner' | 'place'>

/**
 * For each line the position of the older one that it continues, if any: the same words, or the same firm and number with
 * half of the shorter one's words. Equal words go first, and no line answers for two.
 */
export function continuedLines(
  lines: readonly Line[],
  older: readonly Line[],
  { reworded = true } = {},
): (number | undefined)[] {
  const found: (number | undefined)[] = lines.map(() => undefined)
  const taken = new Set<number>()
  /** Lines that share a key are one; of several, those that share most. */
  function pair(
    keysOf: (line: Line) => string[],
    isEnough = (_common: number, _line: Line, _before: Line) => true,
  ): void {
    const waiting = new Map<string, number[]>()
    for (const [at, line] of older.entries()) {
      if (taken.has(at)) continue
      for (const key of keysOf(line)) {
        const others = waiting.get(key)
        if (others) others.push(at)
        else waiting.set(key, [at])
      }
    }
    for (const [at, line] of lines.entries()) {
      if (found[at] !== undefined) continue
      const shared = new Map<number, number>()
      for (const other of keysOf(line).flatMap((key) => waiting.get(key) ?? [])) {
        if (!taken.has(other)) shared.set(other, (shared.get(other) ?? 0) + 1)
      }
      const best = [...shared].toSorted(([one, most], [other, more]) => more - most || one - other)
      const match = best.find(([other, common]) => {
        return isEnough(common, line, older[other]!) && !namesAnotherPlace(line, older[other]!)
      })
      if (match) taken.add((found[at] = match[0]))
    }
  }
  pair((line) => [[line.ref, signsOf(line).firm, signsOf(line).text].join('\n')])
  pair((line) => [[signsOf(line).firm, signsOf(line).text].join('\n')])
  pair((line) => [signsOf(line).text])
  if (reworded) {
    pair(
      (line) => Array.from(signsOf(line).words, (word) => [line.ref, signsOf(line).firm, word].join('\n')),
      (common, line, before) => common * 2 >= Math.min(signsOf(line).words.size, signsOf(before).words.size),
    )
  }
  return found
}

/** Whether most of the shorter list stands in the other one. */
export function isCopy(lines: readonly Line[], older: readonly Line[]): boolean {
  const common = continuedLines(lines, older).filter((at) => at !== undefined).length
  return common * 2 > Math.min(lines.length, older.length)
}

interface Signs {
  text: string
  firm: string
  words: Set<string>
  /** The places of its columns, and those that its text names. */
  places: string[]
  named: Places
}

/** Each line is compared with many. */
const known = new WeakMap<Line, Signs>()

function signsOf(line: Line): Signs {
  const signs = known.get(line) ?? {
    text: comparable(line.description).replace(/\s+/g, ' '),
    firm: comparable(line.owner),
    words: tellingWords(line.description),
    places: (line.place ?? '').split(',').flatMap(placeKey),
    named: placesIn(line.description),
  }
  known.set(line, signs)
  return signs
}

const ARTICLES = new Set('les des une aux par sur pour dans the and for with'.split(' '))

/** The beginnings of its words, without articles, numbers and days: "relance 2" continues "relance 1". */
function tellingWords(text: string): Set<string> {
  const words = normalize(text).split(/[ -]/)
  return new Set(words.flatMap((word) => (/^[a-z]{3,}$/.test(word) && !ARTICLES.has(word) ? word.slice(0, 5) : [])))
}

/** "Logement 12" and "Logt 12" are one. */
function placeKey(place: string): string[] {
  const plain = normalize(place)
  return plain ? [/(?<=^| )(?:\d+|[a-z])$/.exec(plain)?.[0] ?? plain] : []
}

/** Whether two lines are about different places, in a column or in their words. "A01" and "A, A01" are one. */
function namesAnotherPlace(line: Line, other: Line): boolean {
  const [one, another] = [signsOf(line), signsOf(other)]
  const isAmong = (some: string[], others: string[]) => some.every((part) => others.includes(part))
  const isApart = !isAmong(one.places, another.places) && !isAmong(another.places, one.places)
  return isApart || differInPlace(one.named, another.named)
}
