import type { RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import type { IsoDay, Language } from '../../siteRecords.ts'
import { wordingFor } from '../../wording/wording.ts'
import { type Columns, isFirm } from './chooseColumns.ts'
import { isAboutActions, isAboutDefects, isOfAnotherList, isPaper, saysOpen } from './columnHeadings.ts'
import { isTrade } from './partTitles.ts'
import type { Table } from './workbookTables.ts'

/** Whether a list is one of actions, by the rules at the top of readLists.ts. */
export function kindOf(
  { names, titles, headings, columns }: NamedTable,
  rows: RegisterRow[],
  { language }: WorkbookToRead,
): WorkbookList['kind'] {
  const { who, deadline, state, end, planning, isGrid } = columns
  const about = columns.what[0]!
  if (about.field === 'defect') return 'actions'
  const called = [...names, ...titles.flatMap(({ cells }) => cells)]
  const isOpen = [...called, ...headings].some(saysOpen)
  const isWords = ['task', 'subject', 'remark', 'note', undefined].includes(about.field)
  if (!isWords) return isOpen ? 'perhaps' : 'other'
  if (planning === 'of works' || isGrid || about.cells.every((cell) => cell.includes('@'))) return 'other'

  const nobody = wordingFor(language).register.unassignedOwner
  const isWho = who.length > 0 || rows.some(({ owner }) => owner !== nobody && !isTrade(owner))
  const isDue = !planning && deadline.length > 0
  const isState = !planning && state.length + end.length > 0
  const isNamed = !planning && called.some(isAboutActions)
  const isTask = about.field === 'task'
  const isKnown = about.field && about.field !== 'note'
  if (!isTask && headings.some(isOfAnotherList)) return isKnown && isWho && isDue && isState ? 'perhaps' : 'other'

  const answers = [isWho, isDue, isState, isNamed].filter(Boolean).length
  const isFollowed = isDue || isState || called.some(isAboutDefects)
  // Who, until when and how far: under whatever heading stands what they have to do.
  const isSure = isKnown ? answers > 1 && isFollowed : isWho && isState && isDue && deadline[0]!.field
  if (isSure && (isTask || !isPaper(about.heading))) return 'actions'
  // "Qui" has to do something, an "Entreprise" may have got a key.
  const isToDo = isWho && isKnown && (isTask || about.field === 'remark' || (who[0] && !isFirm(who[0])))
  // Whoever fills one column of a workbook notes what is to be done, or what a letter says.
  const isNotes = headings.length === 1 && names.length > 1
  return isNamed || isOpen || isDue || isState || isToDo || isNotes ? 'perhaps' : 'other'
}

export interface NamedTable extends Table {
  sheet: string
  names: string[]
  columns: Columns
}

export interface WorkbookToRead {
  language: Language
  /** The day on which it is read: work that ends later isn't done. */
  today: IsoDay
  /** The day on which it was last saved, if that is known. A day without a year is near it. */
  savedOn?: IsoDay
  /** What the file is called. */
  name: string
}
