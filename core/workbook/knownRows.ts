// Which rows of a workbook the register holds already. People go on writing in their workbook, in the register and in
// copies of both: a row must neither come a second time nor be taken for another one that happens to read the same.

import type { RegisterRow } from '../intakeRecords.ts'
import type { ActionEntry } from '../records.ts'
import { continuedLines, isCopy, type ListLine } from './continuedLines.ts'
import { subjectsOf } from './listStates.ts'

/** For each row the action that it already is, if any. No action answers for two rows. */
export function actionsOfRows(
  actions: readonly ActionEntry[],
  rows: readonly RegisterRow[],
  path: string,
): (ActionEntry | undefined)[] {
  const ofFile = subjectsOf(path)
  const lines = rows.map((row): ListLine => ({ ...row, places: [...ofFile, ...(row.places ?? [])] }))
  const lists = [...Map.groupBy(actions, ({ fromRow }) => fromRow?.path ?? '')].flatMap(([from, entries]) => {
    const isSameList = from === path || isCopy(lines, entries, formsOf)
    // What was opened by hand or at a meeting may be a row of any list.
    return isSameList || from === '' ? { from, entries, isSameList } : []
  })
  const nearest = lists.toSorted((a, b) => Number(b.from === path) - Number(a.from === path))
  return continuedLines(lines, nearest, formsOf)
}

/** Actions are compared with the rows of every workbook that arrives. */
const forms = new WeakMap<ActionEntry, ListLine[]>()

/** Its line in the workbook, and what the register makes of it. */
function formsOf(action: ActionEntry): ListLine[] {
  let known = forms.get(action)
  if (!known) {
    const { ref, description, owner, fromRow } = action
    const places = fromRow && [...subjectsOf(fromRow.path), ...(fromRow.places ?? [])]
    known =
      fromRow && places
        ? [
            { ...fromRow, places },
            { ref, description, owner, places },
          ]
        : [action]
    forms.set(action, known)
  }
  return known
}
