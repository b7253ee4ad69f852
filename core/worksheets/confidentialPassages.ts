// What of the dossier a letter may show to a firm. Leaving a passage out costs a line; another firm's money in it cannot
// be called back.

import { EXT_TEXT } from '../acceptedFiles.ts'
import { cameByMail } from '../siteFolderNames.ts'
import { normalize } from '../search/withoutAccents.ts'
import type { Piece, Stakeholder } from '../siteRecords.ts'
import { refsIn } from '../search/findReferences.ts'
import { CELL_GAP } from '../search/sentences.ts'

const DAYS_AND_REFS = /\b\d{1,4}[/.-]\d{1,2}[/.-]\d{1,4}\b|\b[a-z]{1,3}-\d{1,4}\b/gi
/** "12 000,50 €", "€300", "45 k€" and, out of a workbook, "812450". A year is none. */
const AMOUNT =
  /[€£$] ?\d[\d ,.]*|\d[\d ,.]*(?:[km]?[€£$]|(?:euros?|eur|ht|ttc)\b)|\b\d{1,3}(?:[ ,.]\d{3})+\b|\b(?!20\d\d\b)\d{4,}\b/i
const UNITS = /\b(?:ht|ttc|euros?|eur)\b/gi

/** A table's row must be that of the action, and amounts must plainly be the recipient's own. */
export function isFitFor(
  recipient: Stakeholder,
  others: readonly Stakeholder[],
  ref: string,
  passage: string,
): boolean {
  if (passage.split(CELL_GAP).length > 2 && refsIn(passage, [ref]).length === 0) return false
  const [, ...afterAmounts] = passage.replace(DAYS_AND_REFS, '').replace(/\s/g, ' ').split(AMOUNT)
  if (afterAmounts.length === 0) return true
  // A word between two amounts may be another firm's name.
  if (afterAmounts.slice(0, -1).some((words) => /\p{L}/u.test(words.replace(UNITS, '')))) return false
  const names = ({ company }: Stakeholder) => ` ${normalize(passage)} `.includes(` ${normalize(company)} `)
  return names(recipient) && !others.some((other) => names(other) && !isPartOf(other, recipient))
}

/** Whether a letter may hold up a piece to its reader. What others wrote, or sent along, is between them and the user. */
export function mayBeQuoted({ kind, file = '', href = '' }: Piece): boolean {
  if (kind === 'email' || kind === 'teams' || cameByMail(href)) return false
  const isText = EXT_TEXT.has(/\.\w+$/.exec(file)?.[0].toLowerCase() ?? '')
  return !(isText || (kind === 'note' && file)) || /\b(?:visites?|visits?|inspections?|snag\w*)\b/.test(normalize(file))
}

/** The sender "Petit" is no other firm than "Métal Petit". */
function isPartOf(other: Stakeholder, recipient: Stakeholder): boolean {
  return normalize(recipient.company).includes(normalize(other.company))
}
