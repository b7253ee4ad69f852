// A line that has left one sheet of a workbook and stands on another has moved there, if the second sheet is new or the first
// one gone, or if one of them is called after states: "Liste" has become "Bât A" and "Bât B"; what is done goes from "En cours"
// to "Soldées".

import type { KnownList, ListLine } from '../../siteState.ts'
import { linesOf, mergedInto, pairsOf } from './copies.ts'
import { compareSheets } from './comparedNames.ts'
import { hasLeft, sheetsOf } from './listStates.ts'
import { isSheetOfStates } from './momentsInNames.ts'
import { continuedLine } from './nextLines.ts'
import type { Workbook } from './whichList.ts'

/** The lists of a workbook, each line with the action that it had on another sheet. `before` are the lists as they were. */
export function withMovedLines(
  lists: readonly KnownList[],
  before: readonly KnownList[],
  { path, tables }: Pick<Workbook, 'path' | 'tables'>,
): KnownList[] {
  let now = [...lists]
  const last = new Map(before.map((list) => [list.id, list]))
  const wereGone = new Set(before.flatMap(({ lines }) => lines.filter(({ isGone }) => isGone)))
  const own = lists.filter(({ files, copyOf, isExport }) => !copyOf && !isExport && files.at(-1)?.path === path)
  for (const { id, lines, files } of own) {
    const came = lines.slice(last.get(id)?.lines.length ?? 0)
    const { sheet } = files.at(-1)!
    const mayGive = (list: KnownList) => {
      const former = last.get(list.id)
      if (!former || list.id === id) return false
      const from = sheetsOf(former).at(-1)!
      if (compareSheets(from, sheet) === 'apart') return false
      return !last.has(id) || [from, sheet].some(isSheetOfStates) || hasLeft(former, tables)
    }
    const giving = new Set(came.length > 0 ? own.filter(mayGive).map((list) => list.id) : [])
    const givers = now.filter((list) => giving.has(list.id))
    const wholly = new Set(givers.filter((list) => hasLeft(list, tables)))
    const left = linesOf(givers).filter(({ list, line }) => line.isGone || line.isOver || wholly.has(list))
    const moved = new Map(pairsOf(came, left).flatMap((pair, at) => (pair ? [[came[at]!, pair.line] as const] : [])))
    if (moved.size === 0) continue
    const arrived = (line: ListLine): ListLine => {
      const { isGone: _, ...former } = moved.get(line) ?? line
      return moved.has(line) ? continuedLine(wereGone.has(moved.get(line)!) ? moved.get(line)! : former, line) : line
    }
    const taken = new Set(moved.values())
    now = now.map((list) => {
      if (list.id === id) return { ...list, lines: list.lines.map(arrived) }
      return giving.has(list.id) ? { ...list, lines: list.lines.filter((line) => !taken.has(line)) } : list
    })
    // What has moved as a whole is one list with what stands there now.
    for (const list of now.filter((one) => giving.has(one.id) && one.lines.length === 0 && hasLeft(one, tables))) {
      now = mergedInto(
        now,
        list,
        now.find((one) => one.id === id)!,
      )
    }
  }
  return now
}
