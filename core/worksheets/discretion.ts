// What of the dossier a letter may show to a firm. Leaving a passage out costs a line; another firm's money in it cannot
// be called back.

import { normalize } from '../search/foldedLetters.ts'
import type { Piece, Stakeholder } from '../records.ts'
import { isOneOfThem, nameKey } from '../register/people.ts'
import { voicesOf } from '../search/ownWords.ts'
import { refsIn } from '../search/search.ts'
import { CELL_GAP } from '../search/sentences.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'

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

type People = Pick<WorksheetContext, 'stakeholders' | 'register' | 'site' | 'firm'>

/**
 * A firm's own mail is no finding that it could be told of, whoever of its people wrote it. Many a firm stands in the
 * register by its name alone, so a mail is another's only if its author is known, and nobody of the firm speaks in it.
 */
export function mayBeTheirWords(reader: Stakeholder, ctx: People, piece: Piece): boolean {
  if (piece.kind !== 'email') return false
  const { stakeholders, site, firm } = ctx
  const isTheirs = ({ company }: Stakeholder) => nameKey(company) === nameKey(reader.company)
  const { theirs = [], others = [] } = Object.groupBy(stakeholders, (one) => (isTheirs(one) ? 'theirs' : 'others'))
  const names = [reader, ...theirs].flatMap(({ company, contact }) => [company, contact])
  const hosts = [reader, ...theirs].flatMap(({ email }) => hostOf(email) ?? [])
  if (voicesOf(piece).some((voice) => holds(voice, names) || hosts.includes(hostOf(voice) ?? ''))) return true

  // Whoever is known by a mail alone may be of any firm.
  const known = others.filter(isOneOfThem(ctx)).flatMap(({ contact, email }) => [contact, email])
  const ours = [site.clientEmail, site.designerEmail, ...firm.members.map(({ name }) => name)]
  return !holds(piece.author ?? '', [...known, ...ours])
}

function holds(text: string, names: readonly (string | undefined)[]): boolean {
  const folded = ` ${normalize(text)} `
  return names.some((name) => name?.trim() && folded.includes(` ${normalize(name)} `))
}

function hostOf(text: string): string | undefined {
  return /@([\w.-]+\w)/.exec(text)?.[1]?.toLowerCase()
}

/** The sender "Petit" is no other firm than "Métal Petit". */
function isPartOf(other: Stakeholder, recipient: Stakeholder): boolean {
  return normalize(recipient.company).includes(normalize(other.company))
}
