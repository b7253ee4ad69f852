// What a cell says of its line under the heading that it stands under: whether it is done.

import type { DateConvention } from '../../intakeRecords.ts'
import type { IsoDay } from '../../siteRecords.ts'
import { daysFromToday } from '../../dates.ts'
import { comparable } from '../../search/withoutAccents.ts'
import type { Column } from './chooseColumns.ts'
import { saysDone, saysFinished, saysNotDone } from './doneWords.ts'
import { besideDay, workbookDate } from './workbookDates.ts'

/** When a cell was read, and how its days are written. */
export interface DayReading {
  today: IsoDay
  savedOn: IsoDay
  convention?: DateConvention
}

/** Whether a cell closes its line, under the heading that it stands under. */
export function isDoneUnder(
  { heading, field }: Pick<Column, 'heading' | 'field'>,
  cell: string,
  { today, savedOn, convention = 'day-first' }: DayReading,
): boolean {
  const words = besideDay(cell) ?? comparable(cell)
  if (saysNotDone(cell) || saysNotDone(words) || isPlanned(cell, { today, savedOn, convention })) return false
  // A remark says many things: "Validé", "Reçu le 10/12".
  if (field === 'remark' || field === 'note') return words === 'ok' || saysFinished(cell)
  if (saysDone(cell) || /^[clst]$/.test(words)) return true
  // "O" under "Open/Closed" is open.
  const isEnd = (field === 'end' || field === 'completion') && !/\b(?:open|ouvert|o ?\/ ?[cf]\b)/.test(heading)
  const isSigned = /\b(?:visa|sign)/.test(heading) && INITIALS.test(words)
  const isSeen = saysDone(words.replace(TICK, 'ok')) || MEETING.test(words) || beginsWithDay(cell) || isSigned
  // "F" is "fait" or "fermé", but a test has failed.
  return isEnd ? isSeen : words === 'f' && /\bo ?\/ ?f\b|ferme|etat|statut/.test(heading)
}

/** "18/12 vu sur place", "(JM) 18/12" */
function beginsWithDay(cell: string): boolean {
  return cell.split(' ').some((_, at, words) => INITIALS.test(besideDay(words.slice(0, at + 1).join(' ')) ?? '?'))
}

/** "Fait le 12/01" is a plan until that day has come. In January "Levée 09/07" was last July. */
function isPlanned(cell: string, { today, savedOn, convention }: DayReading): boolean {
  const text = cell.replace(/^\D+(?=\d)/, '')
  const day = workbookDate(text, convention, savedOn)
  return day > today && (workbookDate(text, convention) !== '' || daysFromToday(day, savedOn) < 90)
}

const TICK = /^(?:x|v|o|oui|y|yes|vrai|true|[✓✔☑✅]\ufe0f?)(?![a-z\d/])/
/** "Soldé le: CR 21" */
const MEETING = /^(?:cr|rc|pv|reunion|mtg|meeting) ?(?:n[°o]? ?)?\d+$/
const INITIALS = /^(?:(?:le|on)\b ?)?(?:[a-z]{2})?$/
