// Whether a line is done: one table of words for the headings of the columns and for what stands under them.

import { workbookDate } from './workbookDates.ts'
import type { DateConvention } from '../intakeRecords.ts'
import type { IsoDay } from '../siteRecords.ts'
import { comparable } from '../search/withoutAccents.ts'

/** What was called off isn't to be done any more either. */
export const DONE = [
  '(?:sold|lev|clotur|trait|regl|termin|achev|realis|effectu|execut|valid|ferm|sign|annul|abandonn)ee?',
  'clot|clos|fait|faite|fini|finie|recu|recue|obtenu|obtenue|sans (?:objet|suite)|ok',
  'done|closed?|completed?|finished|fixed|resolved|rectified|cleared|settled|received|signed off|cancelled',
].join('|')

const BEGINS_DONE = new RegExp(String.raw`^[^a-z\d]*(?:(?:${DONE})(?:e?s)?(?![a-z\d])|l$|100 ?%?$|1$)`)
/** "Levée des réserves" is still to come, "Réserves levées" are done. */
const ENDS_DONE =
  /\b(?:(?:sold|lev|clotur|trait|regl|termin|achev|realis)ee?s|clos|closes|faits|archives?|done|closed|completed)[\s\d/.-]*$/
const NOT_DONE = new RegExp(
  String.raw`^(?:n|no|ko)$|\b\d\d? ?%|\?|\b(?:non|pas|not|never|refuse\w*|rejete\w*|rejected|reste|sauf|except|` +
    String.raw`(?:sous|avec) reserves?|parti\w+|partly|prevu\w*|en cours|ok pour|a \w+(?:er|ir|re))\b`,
)
const TICK = /^(?:x|v|o|oui|y|yes|vrai|true|[✓✔☑✅]\ufe0f?)$/i

/** "Soldé CR 17", "OK vu sur place", "100 %" */
export function saysDone(cell: string): boolean {
  return BEGINS_DONE.test(comparable(cell)) && !saysNotDone(cell)
}

export function saysNotDone(cell: string): boolean {
  return NOT_DONE.test(comparable(cell))
}

/** Whether a cell under a heading like "Levée le" closes its line: by a word, a tick, or a day once it has come. */
export function marksDone(cell: string, today: IsoDay, convention: DateConvention): boolean {
  const day = workbookDate(cell, convention)
  if (day) return day <= today
  // "JM 14/12" is how people sign.
  return saysDone(cell) || TICK.test(cell) || (/\b\d{1,2}[/.]\d{1,2}\b/.test(cell) && !saysNotDone(cell))
}

/** Whether a title, or the name of a sheet, says that the lines under it are done: "POINTS SOLDÉS", "Levées 2026". */
export function isOfDoneLines(title: string): boolean {
  return ENDS_DONE.test(comparable(title)) && !saysNotDone(title)
}
