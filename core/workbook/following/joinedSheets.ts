// Earlier versions read the sheets of a year in another order, and made several lists of their states. These are joined once
// their workbook is saved with a change: what its newest sheet lacks has gone.

import type { KnownList } from '../../siteState.ts'
import { mergedInto, pathOf } from './copies.ts'
import { fileOn, hasSaid } from './savedTables.ts'
import { listBefore, mayBeOne, type Workbook } from './whichList.ts'

/** The folder's lists, those of the workbook joined where they are one. */
export function withJoinedSheets(known: readonly KnownList[], { path, tables }: Workbook): readonly KnownList[] {
  const ownOf = (lists: readonly KnownList[]) => lists.filter((list) => pathOf(list) === path)
  const before = ownOf(known)
  if (before.length < 2 || tables.every((table) => before.some((list) => hasSaid(list, table)))) return known
  return tables.reduce((lists, table) => {
    const own = ownOf(lists)
    const [older, list] = [listBefore(own, table, tables), own.find((one) => fileOn(one, table))]
    if (!older || !list || !mayBeOne(older, list)) return lists
    // The name of a meeting told them apart, and is no place.
    const { place: _, ...joined } = list
    const files = [...older.files, ...list.files]
    return mergedInto(lists, older, { ...joined, files, lines: [...list.lines, ...older.lines] })
  }, known)
}
