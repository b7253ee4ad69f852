// Where an action is: a column, a title, or the name of a file or of a sheet says so.

import type { RegisterRow } from '../intakeRecords.ts'
import { normalize } from '../search/withoutAccents.ts'

/** The description as the register has it: behind so much of its place as it doesn't name itself. */
export function wordedWithPlace({ description, place = '' }: Pick<RegisterRow, 'description' | 'place'>): string {
  const text = ` ${normalize(description)} `
  // Building A isn't named by every "à".
  const isNamed = (part: string) => part.length > 1 && text.includes(` ${normalize(part)} `)
  const parts = place.split(/, | \/ /).filter((part) => part && !isNamed(part))
  return [...(parts.length > 0 ? [parts.join(', ')] : []), description].join(' — ')
}

/** What a number or a letter stands behind where it names a place. */
export const PLACE_NOUNS =
  'appart(?:ement)?|apartment|appt?|apt|logement|logt|lgt|villa|pav(?:illon)?|maison|house|flat|plot|unit' +
  '|b[âa]t(?:iment)?|building|bloc|block|escalier|esc|cage|stair|hall|zone|tranche|niveau|level|[ée]tage|floor|chambre|room|local|porte|classe' +
  '|class|classroom|salle|bureau|office|atelier|studio|boutique|shop|cellule|garage|cave|box|aile|wing|secteur|sector' +
  '|area|[iî]lot|tower|tour|pier|riser|gaine|bay'

const NUMBERED = new RegExp(
  String.raw`(?<!\p{L})(?:${PLACE_NOUNS})s?\.?[ -](?:n[°º]? ?)?(?:[a-z]?\d+(?:\.\d+)?[a-z]?|[a-z])(?![\p{L}\d'’]|\+\d)`,
  'giu',
)

/** The place that a title names, "Appartement 12". A meeting is about the whole site, wherever it went that day. */
export function placeIn(title: string): string {
  return /r[ée]union|meeting|visit/i.test(title) ? '' : (title.match(NUMBERED)?.[0] ?? '')
}
