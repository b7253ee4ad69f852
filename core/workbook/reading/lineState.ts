// Whether a line is done, by what its cells say under their headings.

import type { DateConvention } from '../../intakeRecords.ts'
import type { IsoDay } from '../../siteRecords.ts'
import { daysFromToday } from '../../dates.ts'
import { comparable } from '../../search/withoutAccents.ts'
import { type Column, type Columns, isCalledState } from './chooseColumns.ts'
import { saysDone, saysFinished, saysNotDone, saysRefused } from './doneWords.ts'
import { besideDay, workbookDate } from './workbookDates.ts'
import { type SheetLine, textUnder } from './workbookTables.ts'

/** When a cell was read, and how its days are written. */
export interface DayReading {
  today: IsoDay
  savedOn: IsoDay
  convention?: DateConvention
}

interface LineState {
  isDone: boolean
  /** The cell that says so, or that says how far it is. */
  statusCell: string
}

/**
 * The checker's word comes first, then the state that somebody wrote, then a day or a tick under its end, then a remark
 * that says nothing else. Whoever refuses it behind that has the last word.
 */
export function stateOfLine(
  line: SheetLine,
  { deadline, state, end, beside }: Columns,
  reading: DayReading,
): LineState {
  const statesUnder = (columns: Column[]) =>
    columns.flatMap((column) => {
      const statusCell = textUnder(line, column)
      return statusCell ? { at: column.at, statusCell, isDone: isDoneUnder(column, statusCell, reading) } : []
    })
  // "Levée entreprise | Levée client", but "Levée le | Vérifiée le" are one and the same.
  const isFirms = ({ heading }: Column) => FIRM.test(heading)
  const checker = end.some(isFirms) ? CHECKER : DESIGNER
  const ofChecker = end.filter((column) => checker.test(column.heading) && !isFirms(column))
  const [verdict] = statesUnder(ofChecker)
  if (verdict) return verdict

  // "Bât A | Bât B": it is done once it is done in both.
  const parts = state.filter((column) => column.heading && !isCalledState(column))
  const open = parts.length > 1 && parts.find((column) => !isDoneUnder(column, textUnder(line, column), reading))
  if (open) return { isDone: false, statusCell: textUnder(line, open) }

  const [written] = statesUnder(state)
  const ends = statesUnder(end)
  // "Fait" in place of a deadline, or under no heading, says as much as in a remark.
  const remarks = beside.filter(
    ({ field, heading }) => field === 'remark' || field === 'note' || /^(?:suivi)?$/.test(heading),
  )
  const notes = [...remarks, ...deadline].map((column) => ({ ...column, field: 'note' as const }))
  const said =
    written ?? ends.find(({ isDone }) => isDone) ?? ends[0] ?? statesUnder(notes).find(({ isDone }) => isDone)
  if (!said) return { isDone: false, statusCell: '' }
  // What the firm calls done is done once the checker says so.
  const isOnlyFirms = ofChecker.length > 0 && !written
  const isDenied =
    ends.some(({ statusCell }) => saysNotDone(statusCell)) ||
    beside.some((column) => column.at > said.at && saysRefused(textUnder(line, column)))
  return { isDone: said.isDone && !isOnlyFirms && !isDenied, statusCell: said.statusCell }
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
  if (saysDone(cell) || /^(?:[clst]|[✓✔☑✅]\ufe0f?)$/.test(words)) return true
  // "O" under "Open/Closed" is open.
  const isEnd = (field === 'end' || field === 'completion') && !/\b(?:open|ouvert|o ?\/ ?[cf]\b)/.test(heading)
  const isSigned = /\b(?:visa|sign)/.test(heading) && INITIALS.test(words)
  const isSeen = saysDone(words.replace(TICK, 'ok')) || MEETING.test(words) || beginsWithDay(cell) || isSigned
  // "F" is "fait" or "fermé", but a test has failed.
  return isEnd ? isSeen : words === 'f' && /\bo ?\/ ?f\b|ferme|etat|statut|avancement/.test(heading)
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

const FIRM = /\b(?:entreprises?|ent|titulaire|(?:sub)?contractors?|firm)\b/
const DESIGNER = /\b(?:moe|archi(?:tecte?)?|maitre d.oeuvre)\b/
const CHECKER = new RegExp(
  `${DESIGNER.source}|\\b(?:opc|moa|client|acquereur|constat|verifi|controle|checked|verified)`,
)

/** "ü" is one in the font of symbols. */
const TICK = /^(?:x|v|u|o|oui|y|yes|vrai|true|[✓✔☑✅]\ufe0f?)(?![a-z\d/])/
/** "Soldé le: CR 21" */
const MEETING = /^(?:cr|rc|pv|reunion|mtg|meeting) ?(?:n[°o]? ?)?\d+$/
const INITIALS = /^(?:(?:le|on)\b ?)?(?:[a-z]{2})?$/
