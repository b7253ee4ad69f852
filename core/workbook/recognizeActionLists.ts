import type { RegisterRow, WorkbookList } from '../intakeRecords.ts'
import type { IsoDay, Language } from '../siteRecords.ts'
import { wordingFor } from '../wording/wording.ts'
import type { Columns } from './chooseColumns.ts'
import { isAboutActions, isOfAnotherList, mayStandBesideActions } from './columnHeadings.ts'
import { isTrade } from './partTitles.ts'
import type { Table } from './workbookTables.ts'

/** Whether a list is one of actions, by the rules at the top of readLists.ts. */
export function kindOf(
  { names, titles, headings, firm, columns }: NamedTable,
  rows: RegisterRow[],
  { language, byMail }: WorkbookToRead,
): WorkbookList['kind'] {
  const { what, who, trade, deadline, state, end, isSchedule } = columns
  const field = what[0]?.field
  if (byMail) return 'other'
  if (field === 'defect') return 'actions'
  const isSubject = field === 'task' || field === 'subject' || field === 'remark'
  if (!isSubject && field !== undefined && field !== 'note') return 'other'

  const nobody = wordingFor(language).register.unassignedOwner
  // A trade or a firm may stand above prices and hours, too.
  const isNamedThere = ({ owner }: RegisterRow) => ![nobody, firm].includes(owner) && !isTrade(owner)
  const isWho = who.length + trade.length > 0 || rows.some(isNamedThere)
  const isDue = !isSchedule && deadline.length > 0
  const isState = !isSchedule && state.length + end.length > 0
  const answers = Math.min(2, Number(isWho) + Number(isDue) + Number(isState))
  const isNamed = !isSchedule && [...names, ...titles.flatMap(({ cells }) => cells)].some(isAboutActions)
  // What somebody has to do until a day may have a contact beside it. If it also says whether it is done, it may be a paper.
  const isSet = isWho && deadline[0]?.field === 'deadline'
  const isOfOthers = (heading: string, at: number) =>
    mayStandBesideActions(heading)
      ? !(isSet && isSubject)
      : isOfAnotherList(heading) && !(isSet && isState && at === what[0]?.at)
  const isOther = field !== 'task' && headings.some(isOfOthers)
  const weight = answers + Number(isNamed) - 2 * Number(isOther) - Number(!isSubject)
  // Without headings, the name alone may say what is listed.
  const isAsked = weight === 1 || (isNamed && !headings.some(Boolean))
  return weight > 1 ? 'actions' : isAsked ? 'perhaps' : 'other'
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
