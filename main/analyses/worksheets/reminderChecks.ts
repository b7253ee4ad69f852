import { formatDate, isoDay } from '../../../core/dates.ts'
import type { ActionView, Stakeholder } from '../../../core/siteRecords.ts'
import { partiesOf } from '../../../core/register/clientAndDesigner.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import { isTakenOverLate, theirDelaysOf } from '../../../core/register/postponedActions.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import { statementOf } from '../../../core/search/dropQuotesAndSignatures.ts'
import { passages } from '../../../core/search/sentences.ts'
import type { WorksheetContext } from '../../../core/worksheetRecords.ts'
import { mayBeQuoted } from '../../../core/worksheets/confidentialPassages.ts'
import { saysSomething } from './verbatimExcerpts.ts'

// Whether a letter that a model wrote may stand. It leaves under the user's name, and the model has read what strangers wrote.

const PUT_OFF = /\b(?:report(?:ee?|ees)|repouss\w+|decale\w*|differee?s?|postponed|put off|pushed back|delayed)\b/g

const DAYS_LATE = /\b\d+ (?:jours?|days?)\b/g

/** The day on which something is or was due, as `daysIn` folds it. */
const DUE_DAY = /\b(?:since|due on|depuis|attendue?s? pour|echeance) (?:\d{4} )?(\d\d?) (\d\d?)\b/g

const CONTRACT = /\b(?:contractuel|contractual|penalit|penalt)/

/**
 * It calls nothing postponed or late that was not in its reader's hands, names no other day for it than those that the model
 * was given, and passes on no sentence that is between others and the user. Of a contract's days and penalties it says what the
 * clause says: they seldom count from the register's day.
 */
export function isTrueTo(ctx: WorksheetContext, body: string, given: string, actions: readonly ActionView[]): boolean {
  const ownWords = (text: string) =>
    actions.reduce((rest, { description }) => rest.replaceAll(normalize(description), ''), normalize(text))
  const letter = ownWords(body)
  const putOff = actions.filter((action) => theirDelaysOf(action).length > 0)
  if ((letter.match(PUT_OFF) ?? []).length > putOff.length) return false
  const known = normalize(given)
  const [counted, late] = [letter, known].map((text) => (text.match(DAYS_LATE) ?? []).length)
  if (actions.some(isTakenOverLate) && counted! > late!) return false
  const days = daysIn([given, ...actions.map(({ deadline }) => deadline)].join('\n'))
  if (daysIn(body, DUE_DAY).some((day) => !days.includes(day))) return false
  const parts = passages(body).flatMap((passage) => passage.split(/[«»“”"]/))
  if (parts.some((part) => CONTRACT.test(ownWords(part)) && !known.includes(normalize(part)))) return false
  return !ctx.pieces.some(
    (piece) =>
      !mayBeQuoted(piece) &&
      passages(statementOf(piece))
        .map(normalize)
        .some((sentence) => saysSomething(sentence) && letter.includes(sentence) && !known.includes(sentence)),
  )
}

/** The names of each month in both languages, folded. */
const MONTHS = Array.from({ length: 12 }, (_, month) =>
  (['fr', 'en'] as const).map((language) => normalize(formatDate(isoDay(2000, month + 1, 1), language)).split(' ')[1]!),
)

/** Day and month of each day, the smaller first: "26 January", "Tuesday, January 26th" and "26/01" are the same. */
function daysIn(text: string, pattern = /\b(\d\d?) (?=(\d\d?)\b)/g): string[] {
  const inNumbers = normalize(text)
    .replaceAll('-', ' ')
    .replace(/(?<=\d)(?:er|st|nd|rd|th)\b|\b(?:le|the|of|[a-z]+day|[a-z]+di|dimanche) /g, '')
    .replace(/[a-z]{3,}/g, (word) => {
      const month = MONTHS.findIndex((names) => names.some((name) => name.startsWith(word)))
      return month < 0 ? word : String(month + 1)
    })
  return Array.from(inNumbers.matchAll(pattern), ([, ...numbers]) =>
    numbers
      .map(Number)
      .toSorted((a, b) => a - b)
      .join(),
  )
}

const DAY = /\b\d{1,2}[/.-]\d{1,2}[/.-]\d{2,4}\b|\b\d{4}-\d\d-\d\d\b/g
/** Mail addresses, links, and names of hosts. */
const ADDRESSES =
  /[^\s<>()«»",;:]+@[^\s<>()«»",;:]+|\b(?:https?:|www\.)[^\s<>«»"]+|(?<![\w.@-])(?:[a-z\d-]+\.)+[a-z]{2,}(?:\/[^\s<>«»"]*)?/g
/** Accounts and telephones, then sums and shares. */
const NUMBERS =
  /\b[a-z]{2}\d\d(?: ?[a-z\d]{4}){3,}|\+?\(?\d(?:[ .()/-]{0,2}\d){7,}|[€£$] ?\d[\d ,.]*|\d[\d ,.]*(?:[km]?[€£$%]|(?:k?euros?|eur|ht|ttc|pounds?|dollars?|pour ?cent|per ?cent)\b)|\b\d{1,3}(?:[ ,.]\d{3})+\b|\b\d{5,}\b/g

/**
 * Whether it names no account, sum, share, telephone, link, address or firm beside those that it was given. Days, hours and
 * counts are none of these.
 */
export function addsNothing(
  { site, stakeholders }: WorksheetContext,
  letter: string,
  given: string,
  { company }: Stakeholder,
): boolean {
  const known = new Set(particularsOf(given))
  if (particularsOf(letter).some((one) => !known.has(one))) return false
  const [text, before] = [letter, given].map((words) => ` ${normalize(words)} `)
  const firms = [...stakeholders, ...partiesOf(site)].filter((one) => nameKey(one.company) !== nameKey(company))
  return !firms.some((firm) => {
    const name = ` ${normalize(firm.company)} `
    return name.length > 5 && text!.includes(name) && !before!.includes(name)
  })
}

/** "Vos paiements iront au nouveau compte" names no number, and asks for the same. */
const PAYMENT =
  /\b(?:iban|rib|virements?|paiements?|paye[rz]|comptes? bancaires?|nouveaux? comptes?|bank(?:ing)?|payments?|invoices?|new account)\b/g

function particularsOf(text: string): string[] {
  const plain = text.normalize('NFKC').toLowerCase().replace(/\s/g, ' ').replace(DAY, ' ')
  const addresses = (plain.match(ADDRESSES) ?? []).map((found) => found.replace(/[.,]+$/, ''))
  const numbers = (plain.match(NUMBERS) ?? []).map((found) => found.replace(/\D/g, ''))
  return [...addresses, ...numbers, ...(normalize(text).match(PAYMENT) ?? [])]
}
