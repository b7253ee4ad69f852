// What a person has changed in a workbook since its list was last saved. An old file that is opened by mistake, or that
// another program has touched, and a copy that somebody returns after a week bear new dates. What they say isn't new for that.

import type { RegisterRow } from '../../intakeRecords.ts'
import type { KnownList } from '../../siteState.ts'
import type { FileRole } from './answeredCopies.ts'
import { signOf } from './lineSigns.ts'

/**
 * Of an answer, and of a file that has stayed behind its list, the lines that somebody has typed in it: that its last state
 * didn't have, or, of a copy, that the list never had. Undefined for one that goes on: its state is the newest one.
 */
export function typedBeside(
  list: KnownList,
  rows: readonly RegisterRow[],
  path: string,
  role: FileRole,
  isSurelyBehind = false,
): RegisterRow[] | undefined {
  const files = list.files.filter((file) => file.path === path && file.said)
  const own = files.flatMap((file) => file.said!.split(' '))
  const isNewest = list.files.at(-1)?.path === path || (own.length === 0 && role === 'own')
  if ((list.fresh && role !== 'answer') || !list.said || isNewest) return undefined
  const said = new Set(own.length > 0 && role === 'own' ? own : list.said.split(' '))
  if (role === 'answer' || isSurelyBehind) return rows.filter((row) => !said.has(signOf(row)))
  const now = new Set(rows.map(signOf))
  // A firm's answers in between hold a few lines only.
  const since = (files.length > 0 ? files : list.files).at(-1)!.savedAt
  const standing = new Set(list.lines.filter((line) => line.savedAt >= since && !line.isGone).map(signOf))
  // It has what has changed since, or lacks what has come. Who has one of the last changes, too, has set something back.
  const isBehind =
    !(list.news ?? '').split(' ').some((sign) => standing.has(sign) && now.has(sign)) &&
    ([...now].some((sign) => said.has(sign) && !standing.has(sign)) ||
      (own.length > 0 && [...standing].some((sign) => !said.has(sign) && !now.has(sign))))
  return isBehind ? rows.filter((row) => !said.has(signOf(row))) : undefined
}
