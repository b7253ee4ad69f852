// Which lines are one action: of two states of a list, or of a list and the register. Lines are numbered anew, reworded and
// struck out in between. What isn't surely another line's is a line of its own: a doubled one is seen, a swallowed one is lost.

import type { RegisterRow } from '../intakeRecords.ts'
import { isUnassignedOwner } from './firmInCharge.ts'
import { isSameFirmName } from './firmNames.ts'
import { contentOf, sayTheSame } from './sayTheSame.ts'
import { comparable } from '../search/withoutAccents.ts'

/** What of a line tells which one it is. */
export type Line = Pick<RegisterRow, 'ref' | 'description' | 'owner' | 'place'> &
  Partial<Pick<RegisterRow, 'refCell' | 'deadline' | 'status'>>

/** "42.3" is the third point of the 42nd meeting as long as it lasts. "4.2" may be another one next week. */
const POINT = /^(?:\d\d+\.\d+|\d+\.\d\d+)$/

/**
 * For each line the position of the older one that it is, if any; no line answers for two. It is the same by the very same
 * words, by a reference of the list's own, or in other words that say all of it; and always for the same firm, and in no
 * other place.
 */
export function continuedLines(
  lines: readonly Line[],
  older: readonly Line[],
  { reworded = true, anyFirm = false } = {},
): (number | undefined)[] {
  const found: (number | undefined)[] = lines.map(() => undefined)
  const taken = new Set<number>()
  const [refs, olderRefs] = [lines, older].map((some) => new Map(some.map((line) => [line.ref, textOf(line)])))
  /** Its reference stands at other words on the other side: somebody has numbered the list anew. */
  const isRenumbered = (line: Line, others = new Map<string, string>()) =>
    others.has(line.ref) && others.get(line.ref) !== textOf(line)
  const isNumberedApart = (line: Line, before: Line) =>
    line.ref !== '' &&
    before.ref !== '' &&
    line.ref !== before.ref &&
    !isRenumbered(before, refs) &&
    !isRenumbered(line, olderRefs)
  const isOther = (line: Line, before: Line) =>
    !(anyFirm || isSameFirm(line.owner, before.owner)) || isNumberedApart(line, before) || isElsewhere(line, before)

  /** Pairs the lines that share a key, the first with the first. */
  function pair(
    keysOf: (line: Line) => string | readonly string[],
    isOne = (_line: Line, _before: Line) => true,
  ): void {
    const waiting = new Map<string, number[]>()
    for (const [at, line] of older.entries()) {
      if (taken.has(at)) continue
      for (const key of [keysOf(line)].flat()) {
        const others = waiting.get(key)
        if (others) others.push(at)
        else waiting.set(key, [at])
      }
    }
    for (const [at, line] of lines.entries()) {
      if (found[at] !== undefined) continue
      const shared = new Map<number, number>()
      for (const other of [keysOf(line)].flat().flatMap((key) => waiting.get(key) ?? [])) {
        if (!taken.has(other)) shared.set(other, (shared.get(other) ?? 0) + 1)
      }
      const best = [...shared].toSorted(([one, most], [another, more]) => more - most || one - another)
      const match = best.find(([other]) => !isOther(line, older[other]!) && isOne(line, older[other]!))
      if (match) taken.add((found[at] = match[0]))
    }
  }

  // Of equal lines those with the same day go first, or sorting a sheet would swap their days.
  const exact = (...fields: ('ref' | 'place' | 'deadline')[]) => {
    pair((line) => [[textOf(line), comparable(line.owner), ...fields.map((field) => line[field] ?? '')].join('\n')])
  }
  exact('ref', 'place', 'deadline')
  exact('place', 'deadline')
  exact('ref')
  exact('place')
  pair((line) => textOf(line))
  if (reworded) {
    pair(
      (line) => line.ref || POINT.exec(line.refCell ?? '')?.[0] || [],
      (line, before) => shareHalfTheirWords(line, before),
    )
    pair(
      (line) => signsOf(line).beginnings,
      (line, before) => (before.status !== 'closed' || line.status === 'closed') && isReworded(line, before),
    )
  }
  return found
}

type Said = Pick<Line, 'description' | 'owner'> & { ref?: string }

/**
 * The line that somebody speaks of in its very words, for its firm. Of several, in two rooms, only the reference tells that
 * they give for it; else it is none.
 */
export function lineSaidAgain<Words extends Said, Known extends Line>(
  said: Words,
  known: readonly Known[],
  firmOf: (line: Words | Known) => string = ({ owner }) => owner,
): Known | undefined {
  const alike = inWords(known, textOf(said))
  if (alike.length === 0) return undefined
  const plain = { ref: '', description: said.description, owner: firmOf(said) }
  function onlyOne(lines: readonly Known[]): Known | undefined {
    if (lines.length === 0) return undefined
    const theirs = lines.map((line) => ({ ...line, ref: '', owner: firmOf(line) }))
    const [one, another] = continuedLines([plain, plain], theirs, { reworded: false })
    return another === undefined ? lines[one ?? -1] : undefined
  }
  return onlyOne(alike.filter(({ ref }) => ref === said.ref)) ?? onlyOne(alike)
}

/** A register is asked about each of many promises. */
const worded = new WeakMap<readonly Line[], Map<string, Line[]>>()

function inWords<Known extends Line>(lines: readonly Known[], text: string): readonly Known[] {
  const byWords = worded.get(lines) ?? Map.groupBy(lines, (line) => textOf(line))
  worded.set(lines, byWords)
  return (byWords.get(text) ?? []) as Known[]
}

/** Whether most of the shorter list stands in the other one. */
export function isCopy(lines: readonly Line[], older: readonly Line[]): boolean {
  const common = continuedLines(lines, older).filter((at) => at !== undefined).length
  return common * 2 > Math.min(lines.length, older.length)
}

/** Whether one of two lines says all that the other says. Two days are a reason to look twice. */
function isReworded(line: Line, before: Line): boolean {
  const atLeast = line.deadline && before.deadline && line.deadline !== before.deadline ? 3 : 2
  // What stands in a column here may stand in the words there.
  const texts = ({ description, place }: Line) => (place ? [description, `${place} ${description}`] : [description])
  const isPlaced = Boolean(line.place) !== Boolean(before.place)
  return isPlaced
    ? texts(line).some((one) => texts(before).some((other) => sayTheSame(one, other, atLeast)))
    : sayTheSame(line.description, before.description, atLeast)
}

function shareHalfTheirWords(line: Line, before: Line): boolean {
  const [one, other] = [signsOf(line).beginnings, signsOf(before).beginnings]
  return one.filter((word) => other.includes(word)).length * 2 >= Math.min(one.length, other.length)
}

/** Whether two names are of one firm. What names nobody contradicts nothing. */
function isSameFirm(one: string, other: string): boolean {
  return isUnassignedOwner(one) || isUnassignedOwner(other) || isSameFirmName(one, other)
}

interface Signs {
  beginnings: string[]
  places: string[]
}

/** Each line is compared with many. */
const known = new WeakMap<Line, Signs>()

function signsOf(line: Line): Signs {
  const before = known.get(line)
  if (before) return before
  const { description, place = '' } = line
  const signs = {
    beginnings: [...new Set(contentOf(description).words.map((word) => word.slice(0, 3)))],
    places: place.split(',').flatMap(placeKey),
  }
  known.set(line, signs)
  return signs
}

const texts = new WeakMap<object, string>()

/** The very same words, whichever apostrophe or last point stands there. */
function textOf(line: Pick<Line, 'description'>): string {
  const before = texts.get(line)
  if (before !== undefined) return before
  const text = comparable(line.description).replaceAll('’', "'").replace(/\s+/g, ' ').replace(/\.$/, '')
  texts.set(line, text)
  return text
}

/** "Logement 12" and "Logt 12" are one. */
function placeKey(place: string): string[] {
  const plain = comparable(place)
  return plain ? [/(?<=^| )(?:\d+|[a-z])$/.exec(plain)?.[0] ?? plain] : []
}

/** Whether two lines have columns that name different places. "A01" and "A, A01" are one. */
function isElsewhere(line: Line, other: Line): boolean {
  const [one, another] = [signsOf(line).places, signsOf(other).places]
  const isAmong = (some: string[], others: string[]) => some.every((part) => others.includes(part))
  return !isAmong(one, another) && !isAmong(another, one)
}
