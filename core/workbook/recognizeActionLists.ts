import type { RegisterRow, WorkbookList } from '../intakeRecords.ts'
import type { IsoDay, Language } from '../siteRecords.ts'
import { wordingFor } from '../wording/wording.ts'
import type { Columns } from './chooseColumns.ts'
import { type Field, isAboutActions, isAboutDefects, isOfAnotherList, mayStandBesideActions } from './columnHeadings.ts'
import { saysFinished } from './doneWords.ts'
import { isTrade } from './partTitles.ts'
import type { Table } from './workbookTables.ts'

/** Whether a list is one of actions, by the rules at the top of readLists.ts. */
export function kindOf(
  { names, titles, headings, firm, columns }: NamedTable,
  rows: RegisterRow[],
  { language, byMail }: WorkbookToRead,
): WorkbookList['kind'] {
  const { what, who, trade, deadline, state, end, isSchedule, isPlan } = columns
  const field = what[0]?.field
  if (byMail) return 'other'
  if (field === 'defect') return 'actions'
  if (!isWhat(field)) return headings.some(isAboutDefects) ? 'perhaps' : 'other'
  if (isPlan || (field !== 'task' && headings.some(isOfAnotherList))) return 'other'

  const nobody = wordingFor(language).register.unassignedOwner
  // A trade or a firm may stand above prices and hours, too.
  const isNamedThere = ({ owner }: RegisterRow) => ![nobody, firm].includes(owner) && !isTrade(owner)
  const isWho = who.length + trade.length > 0 || rows.some(isNamedThere)
  const isState = !isSchedule && state.length + end.length > 0
  const isDue = !isSchedule && deadline.length > 0
  const isNamed = !isSchedule && [...names, ...titles.flatMap(({ cells }) => cells)].some(isAboutActions)
  const isSubject = field !== undefined && field !== 'note'
  const answers = Math.min(2, Number(isWho) + Number(isDue) + Number(isState)) + Number(isNamed) - Number(!isSubject)

  // What somebody has to do until a day may have a contact or a decision beside it.
  const isSet = deadline[0]?.field === 'deadline'
  const isAlone = field === 'task' || !headings.some(mayStandBesideActions)
  if (answers > 1 && (isAlone || (isSubject && isWho && isSet))) return 'actions'
  const isToDo = isAlone && (field === 'task' || field === 'remark' || isState || isNamed)
  // Without headings, the name may say what is listed, or a line that is done.
  const isSaid = !headings.some(Boolean) && (isNamed || what.some(({ cells }) => cells.some(saysFinished)))
  return isSet || isSaid || (answers > 0 && isToDo) ? 'perhaps' : 'other'
}

/** Whether a column may say what is to be done. */
function isWhat(field: Field | undefined): boolean {
  return field === undefined || ['defect', 'task', 'subject', 'remark', 'note'].includes(field)
}

export interface NamedTable extends Table {
  sheet: string
  names: string[]
  columns: Columns
  /** Whose sheet it is, '' for nobody's. */
  firm: string
}

export interface WorkbookToRead {
  language: Language
  /** The day on which it is read: work that ends later isn't done. */
  today: IsoDay
  /** The day on which it was last saved, if that is known. A day without a year is near it. */
  savedOn?: IsoDay
  /** What the file is called. */
  name: string
  /** Somebody else's workbook: nothing of it is for the register. */
  byMail: boolean
}
