import type { RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import type { IsoDay, Language } from '../../siteRecords.ts'
import { wordingFor } from '../../wording/wording.ts'
import { type Columns, isFirm } from './chooseColumns.ts'
import {
  isAboutActions,
  isAboutDefects,
  isOfAnotherList,
  isPaper,
  mayStandBesideActions,
  saysOpen,
} from './columnHeadings.ts'
import { isTrade } from './partTitles.ts'
import { isStateTitle, type Table } from './workbookTables.ts'

/** Whether a list is one of actions, by the rules at the top of readLists.ts. */
export function kindOf(
  { names, titles, headings, lines, columns }: NamedTable,
  rows: RegisterRow[],
  { language }: WorkbookToRead,
): WorkbookList['kind'] {
  const { what, who, trade, deadline, state, end, isSchedule, isPlan, isGrid, isTold } = columns
  const field = what[0]?.field
  const isDirectory = what[0]?.cells.every((cell) => cell.includes('@'))
  if (isDirectory) return 'other'
  if (field === 'defect') return 'actions'
  const called = [...names, ...titles.flatMap(({ cells }) => cells)]
  const isOpen = [...called, ...headings].some(saysOpen)
  const isSubject = field === 'task' || field === 'subject' || field === 'remark'
  const isWhat = isSubject || field === undefined || field === 'note'
  if (!isWhat) return isOpen || headings.some(isAboutDefects) ? 'perhaps' : 'other'
  // A planning has tasks.
  if ((isPlan && !/^actions?\b/.test(what[0]!.heading)) || isGrid) return 'other'

  const nobody = wordingFor(language).register.unassignedOwner
  // A trade or a firm may stand above prices and hours, too.
  const isNamedThere = ({ owner }: RegisterRow) => owner !== nobody && !isTrade(owner)
  const isWho = who.length + trade.length > 0 || rows.some(isNamedThere)
  const isState = !isSchedule && state.length + end.length > 0
  const isDue = !isSchedule && deadline.length > 0
  const isSet = deadline[0]?.field === 'deadline'
  if (field !== 'task' && headings.some(isOfAnotherList)) {
    // Prices may stand beside what somebody has to do until a day, but invoices and deliveries have such a day, too.
    const isBeside = isSubject && isWho && isSet && !isOfAnotherList(deadline[0]!.heading)
    return isBeside && (isState || isOpen) ? 'perhaps' : 'other'
  }

  const isNamed = !isSchedule && called.some(isAboutActions)
  // Who, until when and how far: under whatever heading stands what they have to do.
  const most = !isSubject && isSet ? 3 : 2
  const answers = Math.min(most, Number(isWho) + Number(isDue) + Number(isState)) + Number(isNamed) - Number(!isSubject)
  // What somebody has to do until a day may have a contact or a decision beside it.
  const isAlone =
    field === 'task' || field === 'remark' || !(headings.some(mayStandBesideActions) || isPaper(what[0]!.heading))
  // Notes about firms have neither a day nor a state, and are for nobody else's eyes.
  const isFollowed = isDue || isState || called.some(isAboutDefects)
  if (answers > 1 && isFollowed && (isAlone || (isSubject && isWho && isSet))) return 'actions'
  // "Qui" has to do something, an "Entreprise" may have got a key.
  const isInCharge = who.some((column) => column.field === 'who' && !isFirm(column))
  const isAsked = field === 'task' || field === 'remark' || isInCharge || (isSubject && isSchedule)
  const isToDo = answers > 0 && isAlone && isAsked
  // Whoever fills one column of a workbook notes what is to be done, or what a letter says.
  const isNotes = headings.length === 1 && names.length > 1
  const isDated = isDue && !headings.some(Boolean)
  // Lines are struck through, or stand below "À faire" and "Fait".
  const isDivided = lines.some((line) => line.struck || (headings.length > 1 && isStateTitle(line)))
  const isSaid = isNamed || isOpen || isSet || isState || isTold || isDivided
  return isSaid || isToDo || isNotes || isDated ? 'perhaps' : 'other'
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
