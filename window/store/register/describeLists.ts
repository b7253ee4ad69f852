import type { KnownList, ListLine } from '../../../core/siteState.ts'
import { askedCopies, type CopiesAsked } from '../../../core/workbook/following/copies.ts'
import { heldWorkbooks, isAsked, standingLines } from '../../../core/workbook/following/listStates.ts'
import type { DeskState } from '../state.ts'
import { takenFrom, isUntouched } from './actionsFromLists.ts'
import { furtherLists } from './furtherLists.ts'
import { fileOf } from './tellLeftOut.ts'

// What the register's page shows of the folder's lists.

interface ShownLists {
  /** Those that wait until the user has said how they write their dates, by workbook. */
  held: KnownList[][]
  /** What is new in the copies of each list. */
  copies: CopiesAsked[]
  /** Those that may hold actions, and exports of the register with lines that it doesn't hold. */
  doubtful: KnownList[]
  answered: KnownList[]
  /** Those that may tell what is done, by workbook. */
  telling: KnownList[][]
}

export function shownLists(all: readonly KnownList[]): ShownLists {
  const lists = all.filter((list) => list.files.length > 0 && !(list.isExport && linesToShow(list).length === 0))
  const held = heldWorkbooks(lists)
  const copies = askedCopies(lists)
  const doubtful = lists.filter((list) => isAsked(list) || (list.isExport && linesToShow(list).length > 0))
  const asked = new Set([...held.flat(), ...copies.flatMap((some) => some.copies), ...doubtful])
  const telling = lists.filter(({ isIn, copyOf }) => isIn || copyOf)
  return {
    ...{ held, copies, doubtful },
    answered: lists.filter((list) => !asked.has(list)),
    telling: [...Map.groupBy(telling, ({ files }) => files.at(-1)!.path).values()],
  }
}

const known = new WeakMap<readonly KnownList[], boolean>()

/** Whether the register's page asks anything about the folder's lists. */
export function isListQuestionOpen(state: Pick<DeskState, 'folderLists' | 'actions'>): boolean {
  const { folderLists } = state
  if (!known.has(folderLists)) {
    const { held, copies, doubtful } = shownLists(folderLists)
    known.set(folderLists, held.length + copies.length + doubtful.length > 0)
  }
  return known.get(folderLists)! || furtherLists(state).length > 0
}

/** The lines that a list shows: of a copy or an export only what is new. */
export function linesToShow(list: KnownList): ListLine[] {
  return list.isExport || list.copyOf
    ? list.lines.filter(({ action, isOver }) => !action && !isOver)
    : standingLines(list)
}

/** The actions that the register has otherwise than their list. */
export function changedRefs({ actions }: Pick<DeskState, 'actions'>, list: KnownList): string[] {
  const byRef = new Map(actions.map((action) => [action.ref, action]))
  return standingLines(list).flatMap((line) => {
    const action = line.taken && byRef.get(line.action!)
    return action && !isUntouched({ ...action, postponements: [] }, takenFrom(list, line)) ? action.ref : []
  })
}

/** By its newest file, and its sheet where a file holds several lists. */
export function titleOf({ files, id }: KnownList, all: readonly KnownList[]): string {
  const { path, sheet } = files.at(-1)!
  const isAlone = all.every((list) => list.id === id || list.files.at(-1)?.path !== path)
  return isAlone ? fileOf({ files }) : `${fileOf({ files })} · ${sheet}`
}
