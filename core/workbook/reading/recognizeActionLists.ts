import type { WorkbookList } from '../../intakeRecords.ts'
import type { IsoDay, Language } from '../../siteRecords.ts'
import { type Columns, isFirm } from './chooseColumns.ts'
import { areDefects, isAboutActions, isOfAnotherList, isPaper } from './columnHeadings.ts'
import type { Table } from './workbookTables.ts'

/** Whether a list is one of actions, by the rules at the top of readLists.ts. */
export function kindOf(table: NamedTable): WorkbookList['kind'] {
  const { names, headings, columns } = table
  const { what, who, deadline, state, end, planning, isGrid } = columns
  const { field, heading, cells } = what[0]!
  if (field === 'defect') return 'actions'
  const isNamed = [...namesOf(table), heading].some(isAboutActions)
  const isText = ['task', 'subject', 'remark', 'note', undefined].includes(field)
  if (!isText) return isNamed ? 'perhaps' : 'other'
  if (planning === 'of works' || isGrid || cells.every((cell) => cell.includes('@'))) return 'other'

  const isWho = who.length > 0
  const isDue = deadline.length > 0
  const isState = state.length + end.length > 0
  const answers = [isWho, isDue, isState, isNamed].filter(Boolean).length
  const isKnown = field !== undefined && field !== 'note'
  if (field !== 'task' && headings.some(isOfAnotherList)) return isKnown && answers > 2 ? 'perhaps' : 'other'
  const isFollowed = isDue || isState || isOfDefects(table)
  const mayBePaper = field !== 'task' && isPaper(heading)
  if (answers > (isKnown ? 1 : 2) && isFollowed && !planning && !mayBePaper) return 'actions'
  // "Qui" has to do something, an "Entreprise" may have got a key.
  const isInCharge = isKnown && isWho && !isFirm(who[0]!)
  // Whoever fills one column of a workbook notes what is to be done, or what a letter says.
  const isNotes = headings.length === 1 && names.length > 1
  return isNamed || isDue || isState || isInCharge || isNotes ? 'perhaps' : 'other'
}

export function isOfDefects({ names, titles, headings }: NamedTable): boolean {
  return areDefects(names, [...titles.flatMap(({ cells }) => cells), ...headings])
}

/** What a list is called by its file, its sheet and what stands above its headings. */
function namesOf({ names, titles }: NamedTable): string[] {
  return [...names, ...titles.flatMap(({ cells }) => cells)]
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
