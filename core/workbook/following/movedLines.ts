// A line that has left one sheet of a workbook and stands on another has moved there, if the second sheet is new or the first
// one gone, or if one of them is called after states: "Liste" has become "Bât A" and "Bât B"; what is done goes from "En cours"
// to "Soldées".

import type { KnownList, ListLine } from '../../siteState.ts'
import { linesOf, mergeInto, pairsOf } from './copies.ts'
import { compareSheets } from './comparedNames.ts'
import { continuedLine, hasLeft, sheetsOf } from './listStates.ts'
import { isSheetOfStates } from './momentsInNames.ts'

/** The lists of a workbook, each line with the action that it had on another sheet. `before` are the lists as they were. */
export function withMovedLines(
  lists: readonly KnownList[],
  before: readonly KnownList[],
  { path, sheets }: { path: string; sheets: ReadonlySet<string> },
): KnownList[] {
  const now = new Map(lists.map((list) => [list.id, list]))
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
      const isOpen = !last.has(id) || hasLeft(former, sheets) || [from, sheet].some(isSheetOfStates)
      return isOpen && compareSheets(from, sheet) !== 'apart'
    }
    const givers = came.length > 0 ? own.flatMap((list) => (mayGive(list) ? (now.get(list.id) ?? []) : [])) : []
    const left = linesOf(givers).filter(({ list, line }) => line.isGone || line.isOver || hasLeft(list, sheets))
    const moved = new Map(pairsOf(came, left).flatMap((pair, at) => (pair ? [[came[at]!, pair.line] as const] : [])))
    if (moved.size === 0) continue
    const arrived = (line: ListLine): ListLine => {
      const { isGone: _, ...former } = moved.get(line) ?? line
      return moved.has(line) ? continuedLine(wereGone.has(moved.get(line)!) ? moved.get(line)! : former, line) : line
    }
    now.set(id, { ...now.get(id)!, lines: now.get(id)!.lines.map(arrived) })
    const taken = new Set(moved.values())
    for (const list of givers) {
      const rest = list.lines.filter((line) => !taken.has(line))
      if (rest.length > 0 || !hasLeft(list, sheets)) now.set(list.id, { ...list, lines: rest })
      else mergeInto(now, list.id, id)
    }
  }
  return [...now.values()]
}
