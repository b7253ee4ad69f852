// Which rows of a workbook the register holds already. People go on writing in their workbook, in the register and in
// copies of both: a row must neither come a second time nor be taken for another one that happens to read the same.

import type { RegisterRow } from '../intakeRecords.ts'
import type { ActionEntry } from '../records.ts'
import { continuedLines, isCopy, type ListLine } from './continuedLines.ts'
import { subjectsOfFiles } from './listStates.ts'

/** For each row the action that it already is, if any. No action answers for two rows. */
export function actionsOfRows(
  actions: readonly ActionEntry[],
  rows: readonly RegisterRow[],
  path: string,
): (ActionEntry | undefined)[] {
  const lists = Map.groupBy(actions, ({ fromRow }) => fromRow?.path ?? '')
  const subjects = subjectsOfFiles([path, ...lists.keys()].filter(Boolean))
  const placesOf = (file: string, places: string[] = []) => [...(subjects.get(file) ?? []), ...places]

  const lines = rows.map((row): ListLine => ({ ...row, places: placesOf(path, row.places) }))
  /** Its line in the workbook, and what the register makes of it. */
  const forms = new Map(
    actions.map((action): [ActionEntry, ListLine[]] => {
      const { ref, description, owner, fromRow } = action
      if (!fromRow) return [action, [action]]
      const places = placesOf(fromRow.path, fromRow.places)
      return [
        action,
        [
          { ...fromRow, places },
          { ref, description, owner, places },
        ],
      ]
    }),
  )
  const formsOf = (action: ActionEntry) => forms.get(action)!

  const older = [...lists].flatMap(([file, entries]) => {
    const isSameList = file === path || isCopy(lines, entries, formsOf)
    // What was opened by hand or at a meeting may be a row of any list.
    return isSameList || file === '' ? { file, entries, isSameList } : []
  })
  const nearestFirst = older.toSorted((a, b) => Number(b.file === path) - Number(a.file === path))
  return continuedLines(lines, nearestFirst, formsOf)
}
