import { areOfSeveralFirms } from '../../../core/register/firmNames.ts'
import type { ActionEntry } from '../../../core/siteRecords.ts'
import type { KnownList, ListLine } from '../../../core/siteState.ts'
import { isNextFile, isOfAnotherPlace, isOfDefects } from '../../../core/workbook/following/comparedNames.ts'
import { pathOf } from '../../../core/workbook/following/copies.ts'
import { isForFirm } from '../../../core/workbook/following/copyNames.ts'
import { isTutorial } from '../site/catalogEntry.ts'
import { type DeskState, edit } from '../state.ts'
import { listWith, momentOf, put } from './actionsFromLists.ts'
import { hasOlderActions } from './findOlderActions.ts'
import { followLists, newsOf } from './followLists.ts'
import { fileOf } from './tellLeftOut.ts'

// Whose a list is, nobody can tell from a workbook. One that a register begins with alone is the user's own. Of every other
// list of actions that comes in by itself they say once whether it stays, and no letter and no report leaves with its lines
// before. What a list of defects asks is owed, whoever wrote it down.

type Register = Pick<DeskState, 'folderLists' | 'actions'>

/** Marks the lists that have come in beside something else, by what there was before. Part of a write. */
export function markFurther(state: DeskState, before: Register): void {
  // What is in the register of an earlier version has been seen.
  if (isTutorial(state) || hasOlderActions(before)) return
  const wereIn = new Set(before.folderLists.flatMap(({ id, isIn, fresh }) => (isIn && !fresh ? id : [])))
  const came = state.folderLists.filter((list) => !wereIn.has(list.id) && isOfActions(list))
  if (came.length === 0) return
  const others = state.folderLists.filter((list) => wereIn.has(list.id) && isOfActions(list))
  const isAlone = new Set(came.map(pathOf)).size === 1 && others.length === 0 && before.actions.length === 0
  for (const list of came) {
    const known =
      others.find((other) => pathOf(other) === pathOf(list)) ?? others.find((other) => areAlike(other, list))
    const isFurther = known ? known.isFurther : !isAlone
    if (isFurther && !list.answered) put(state, { ...list, isFurther })
  }
}

function isOfActions({ isIn, fresh, isExport, files, headings }: KnownList): boolean {
  return isIn && !fresh && !isExport && !isOfDefects(files.at(-1)!, headings)
}

/** Whether an answer for one holds for the other: that of the next meeting, of the next building, or of the same firm. */
function areAlike(one: KnownList, other: KnownList): boolean {
  const [path, another] = [one, other].map(pathOf) as [string, string]
  const isNext = isNextFile(path, [another]) ?? isNextFile(another, [path])
  return (
    one.headings === other.headings &&
    (isNext !== undefined ||
      isOfAnotherPlace(path, another) ||
      (isForFirm(path, other.lines) && isForFirm(another, one.lines)))
  )
}

/**
 * The user keeps the lists of a workbook, and with them those that are called alike. What they say of the actions that were
 * there before them holds from now on. Answers the actions that changed.
 */
export function keepFurther(id: string): string[] {
  const followed = edit((state) => {
    const kept = listWith(state, id)!
    const isKept = (list: KnownList) => list.isFurther && (pathOf(list) === pathOf(kept) || areAlike(list, kept))
    return state.folderLists.filter(isKept).flatMap(({ isFurther: _, ...list }) => {
      put(state, list)
      return followLists(state, [list.id], { name: fileOf(list), at: momentOf(state, list.files.at(-1)!.savedAt) })
    })
  })
  return followed ?? []
}

/** The lists of which the user has still to say whether they stay, those of one workbook together. */
export function furtherLists({ folderLists, actions }: Register): KnownList[][] {
  const asked = folderLists.filter((list) => list.isFurther && openLinesSaid(list, actions).length > 0)
  return [...Map.groupBy(asked, pathOf).values()]
}

/** The open lines of a list that it has brought, and those that have another day for an action of another origin. */
export function openLinesSaid(list: KnownList, actions: readonly ActionEntry[]): ListLine[] {
  const news = areOfSeveralFirms(list.lines) ? newsOf(list, actions) : []
  const dated = news.filter(({ line, action, said }) => {
    const isOtherDay = line.deadline !== '' && ![said.deadline, action.deadline].includes(line.deadline)
    return isOtherDay && !line.taken
  })
  return [...openLinesBrought(list, actions), ...dated.map(({ line }) => line)]
}

/** The lines of a list that it has brought into the register, and that are open there. */
function openLinesBrought({ lines }: KnownList, actions: readonly ActionEntry[]): ListLine[] {
  const open = new Set(actions.flatMap(({ ref, status }) => (status === 'open' ? ref : [])))
  return lines.filter(({ action = '', taken }) => taken && open.has(action))
}

/** The open actions with which nothing leaves before the user has said that their lists stay. */
export function refsHeldBack(state: Register): Set<string> {
  const lists = furtherLists(state).flat()
  return new Set(lists.flatMap((list) => openLinesBrought(list, state.actions).map(({ action }) => action!)))
}
