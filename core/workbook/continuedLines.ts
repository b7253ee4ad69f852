// Which lines of a list's newer state continue which lines of its older one: between the sheets of a workbook as between
// a workbook and the register. Lines are moved, numbered, reworded and struck out in between.

import { normalize } from '../search/foldedLetters.ts'
import { differ } from './listStates.ts'

/** What a line of a list says, as far as it can be known again by it. */
export interface ListLine {
  ref: string
  description: string
  owner: string
  /** The places that it is about. */
  places?: string[]
}

export interface OlderList<Entry> {
  entries: readonly Entry[]
  /** Whether the lines are a newer state of it, so that one of them may be worded anew. */
  isSameList: boolean
}

/**
 * For each line the entry that it continues, if any; no entry answers for two lines. An entry's first form is what the
 * older list said, the others are what became of it since.
 */
export function continuedLines<Entry>(
  lines: readonly ListLine[],
  older: readonly OlderList<Entry>[],
  formsOf: (entry: Entry) => readonly ListLine[],
): (Entry | undefined)[] {
  const found: (Entry | undefined)[] = lines.map(() => undefined)
  const taken = new Set<Entry>()
  const refs = new Set(lines.map(({ ref }) => ref))
  // Each meeting may count its lines from A-01 again.
  const lists = older.map((list) => ({
    ...list,
    keepsNumbers: list.isSameList && isCopy(lines, list.entries, formsOf),
  }))

  /** Pairs what is left of both and has a key in common. `written` tells that a form is what the same list said. */
  function pair(
    keyOf: (line: ListLine) => string,
    agree: (line: ListLine, form: ListLine, written: boolean, keepsNumbers: boolean) => boolean,
  ): void {
    for (const { entries, isSameList, keepsNumbers } of lists) {
      const waiting = new Map<string, [Entry, ListLine, boolean][]>()
      for (const [at, line] of lines.entries()) if (!found[at]) waiting.set(keyOf(line), [])
      waiting.delete('')
      if (waiting.size === 0) return
      for (const entry of entries) {
        if (taken.has(entry)) continue
        for (const [at, form] of formsOf(entry).entries()) {
          waiting.get(keyOf(form))?.push([entry, form, isSameList && at === 0])
        }
      }
      for (const [at, line] of lines.entries()) {
        if (found[at]) continue
        const match = waiting.get(keyOf(line))?.find(([entry, form, written]) => {
          return !taken.has(entry) && !isElsewhere(line, form) && agree(line, form, written, written && keepsNumbers)
        })
        if (match) taken.add((found[at] = match[0]))
      }
    }
  }

  pair(
    (line) => line.ref && `${line.ref}\n${wordingOf(line)}`,
    () => true,
  )
  // A line may have got a number since, or another one when a line was put in above it.
  pair(taskOf, (line, form, written) => !line.ref || (written && (!form.ref || refs.has(form.ref))))
  pair(
    ({ ref }) => ref,
    (line, form, _, keepsNumbers) => keepsNumbers || isReworded(line, form),
  )
  pair(wordingOf, (line, _, written) => written && !line.ref)
  pair(
    ({ owner }) => owner,
    (line, form, written) => written && !line.ref && isReworded(line, form),
  )
  return found
}

/** Whether most of the shorter list stands in the other one as well. */
export function isCopy<Entry>(
  lines: readonly ListLine[],
  older: readonly Entry[],
  formsOf: (entry: Entry) => readonly ListLine[],
): boolean {
  const waiting = Map.groupBy(lines, wordingOf)
  const common = older.filter((entry) =>
    formsOf(entry).some((form) => {
      const alike = waiting.get(wordingOf(form)) ?? []
      const at = alike.findIndex((line) => !isElsewhere(line, form))
      if (at >= 0) alike.splice(at, 1)
      return at >= 0
    }),
  )
  return common.length > 0 && common.length * 2 >= Math.min(lines.length, older.length)
}

function isElsewhere(one: ListLine, other: ListLine): boolean {
  return differ(one.places ?? [], other.places ?? [])
}

/** Each action is compared with the rows of every workbook. */
const wordings = new WeakMap<ListLine, string>()

/** What is to be done, however it is spaced and capitalised. */
function wordingOf(line: ListLine): string {
  let wording = wordings.get(line)
  if (wording === undefined) wordings.set(line, (wording = line.description.trim().replace(/\s+/g, ' ').toLowerCase()))
  return wording
}

function taskOf(line: ListLine): string {
  return `${line.owner}\n${wordingOf(line)}`
}

/** Words were added or a slip was mended. "Cage B" for "cage A" is another action. */
function isReworded(line: ListLine, before: ListLine): boolean {
  const [fewer, more] = [line, before]
    .map(({ description }) => normalize(description).split(' '))
    .sort((a, b) => a.length - b.length) as [string[], string[]]
  const beginning = (word: string) => (/^[a-z-]{5,}$/.test(word) ? word.slice(0, 4) : word)
  const there = new Set(more.map(beginning))
  return fewer.length > 1 && fewer.every((word) => there.has(beginning(word)))
}
