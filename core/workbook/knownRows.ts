// Which rows of a workbook the register holds already. People go on writing in their workbook, in the register and in
// copies of both: a row must neither come a second time nor be taken for another one that happens to bear its number.

import type { RegisterRow } from '../intakeRecords.ts'
import { normalize } from '../search/foldedLetters.ts'
import type { ActionEntry } from '../records.ts'

type Line = Pick<RegisterRow, 'ref' | 'description' | 'owner'>

/** For each row the action that it already is, if any. No action answers for two rows. */
export function actionsOfRows(
  actions: readonly ActionEntry[],
  rows: readonly RegisterRow[],
  path: string,
): (ActionEntry | undefined)[] {
  const found: (ActionEntry | undefined)[] = rows.map(() => undefined)
  const taken = new Set<ActionEntry>()

  /** Pairs the rows and actions that are left and have a key in common. */
  function pair(
    keyOf: (line: Line) => string,
    linesOf: (action: ActionEntry) => (Line | undefined)[],
    agree: (row: RegisterRow, action: ActionEntry) => boolean = () => true,
  ): void {
    const wanted = rows.map((row, at) => (found[at] ? '' : keyOf(row)))
    const waiting = new Map(wanted.filter(Boolean).map((key) => [key, [] as ActionEntry[]]))
    if (waiting.size === 0) return
    for (const action of actions) {
      if (!taken.has(action)) for (const line of linesOf(action)) if (line) waiting.get(keyOf(line))?.push(action)
    }
    for (const [at, key] of wanted.entries()) {
      const action = waiting.get(key)?.find((entry) => !taken.has(entry) && agree(rows[at]!, entry))
      if (action) taken.add((found[at] = action))
    }
  }

  const thenAndNow = (action: ActionEntry) => [action.fromRow, action]
  pair((line) => line.ref && `${line.ref}\n${wordingOf(line)}`, thenAndNow)
  pair(taskOf, thenAndNow, (row) => !row.ref)

  // What is left was changed since. Only the same list, under whatever name it was saved, can have been changed.
  const lists = sameLists(actions, taken, rows.length).add(path)
  const inList = (action: ActionEntry) => (lists.has(action.fromRow?.path ?? '') ? [action.fromRow ?? action] : [])
  const refs = new Set(rows.map(({ ref }) => ref))
  // The row has got a number, or another one when a line was put in above it.
  pair(taskOf, inList, (_, { fromRow }) => !!fromRow && (!fromRow.ref || refs.has(fromRow.ref)))
  pair(({ ref }) => ref, inList)
  pair(({ ref }) => ref, thenAndNow, isReworded)
  pair(wordingOf, inList, (row, { fromRow }) => !row.ref && fromRow?.path === path)
  pair(
    ({ owner }) => owner,
    inList,
    (row, action) => !row.ref && action.fromRow?.path === path && isReworded(row, action),
  )
  return found
}

/** The workbooks that share at least half of their lines with this one; '' for the actions that came from none. */
function sameLists(actions: readonly ActionEntry[], shared: ReadonlySet<ActionEntry>, rows: number): Set<string> {
  const counts = new Map<string, { all: number; shared: number }>()
  for (const action of actions) {
    const path = action.fromRow?.path ?? ''
    const count = counts.get(path) ?? { all: 0, shared: 0 }
    counts.set(path, { all: count.all + 1, shared: count.shared + Number(shared.has(action)) })
  }
  return new Set([...counts].flatMap(([path, count]) => (count.shared * 2 >= Math.min(count.all, rows) ? path : [])))
}

/** Each action is compared with the rows of every workbook. */
const wordings = new WeakMap<Line, string>()

/** What is to be done, however it is spaced and capitalised. */
function wordingOf(line: Line): string {
  let wording = wordings.get(line)
  if (wording === undefined) wordings.set(line, (wording = line.description.trim().replace(/\s+/g, ' ').toLowerCase()))
  return wording
}

function taskOf(line: Line): string {
  return `${line.owner}\n${wordingOf(line)}`
}

/** Words were added or a slip was mended. "Cage B" for "cage A" is another action. */
function isReworded(row: Line, action: ActionEntry): boolean {
  const [fewer, more] = [row, action.fromRow ?? action]
    .map(({ description }) => normalize(description).split(' '))
    .sort((a, b) => a.length - b.length) as [string[], string[]]
  const beginning = (word: string) => (/^[a-z-]{5,}$/.test(word) ? word.slice(0, 4) : word)
  const there = new Set(more.map(beginning))
  return fewer.length > 1 && fewer.every((word) => there.has(beginning(word)))
}
