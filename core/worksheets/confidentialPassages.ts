// What of the dossier a letter may show to a firm. Leaving a passage out costs a line; another firm's money in it cannot
// be called back.

import { EXT_TEXT } from '../acceptedFiles.ts'
import type { PieceKind } from '../pieceKinds.ts'
import { liesWithMail } from '../siteFolderNames.ts'
import { partsOf } from '../register/firmNames.ts'
import { normalize } from '../search/withoutAccents.ts'
import type { Piece, Stakeholder } from '../siteRecords.ts'
import { refsIn } from '../search/findReferences.ts'
import { CELL_GAP } from '../search/sentences.ts'

const DAYS_AND_REFS = /\b\d{1,4}[/.-]\d{1,2}[/.-]\d{1,4}\b|\b[a-z]{1,3}-\d{1,4}\b/gi
/** "12 000,50 €", "€300", "45 k€" and, out of a workbook, "812450". A year is none. */
const AMOUNT =
  /[€£$] ?\d[\d ,.]*|\d[\d ,.]*(?:[km]?[€£$]|(?:euros?|eur|ht|ttc)\b)|\b\d{1,3}(?:[ ,.]\d{3})+\b|\b(?!20\d\d\b)\d{4,}\b/i
const UNITS = /\b(?:ht|ttc|euros?|eur)\b/gi

/**
 * A table's row must be that of the action, and amounts must plainly be the recipient's own. What names another firm may hold
 * that one's fault against the recipient.
 */
export function isFitFor(
  recipient: Stakeholder,
  others: readonly Stakeholder[],
  ref: string,
  passage: string,
): boolean {
  if (passage.split(CELL_GAP).length > 2 && refsIn(passage, [ref]).length === 0) return false
  const [own, said] = [nameOf(recipient), normalize(passage).split(' ')]
  // The sender "Petit" is no other firm than "Métal Petit".
  const isNamed = (other: Stakeholder) =>
    nameOf(other).some((word) => !own.includes(word)) && nameOf(other).every((word) => said.includes(word))
  if (others.some(isNamed)) return false
  const [, ...afterAmounts] = passage.replace(DAYS_AND_REFS, '').replace(/\s/g, ' ').split(AMOUNT)
  if (afterAmounts.length === 0) return true
  // A word between two amounts may be another firm's name.
  if (afterAmounts.slice(0, -1).some((words) => /\p{L}/u.test(words.replace(UNITS, '')))) return false
  return ` ${normalize(passage)} `.includes(` ${normalize(recipient.company)} `)
}

/** The words by which people call a firm. */
function nameOf({ company }: Stakeholder): string[] {
  const { words } = partsOf(company)
  return words.length > 0 ? words : normalize(company).split(' ')
}

/** What is called a visit or an inspection. */
const VISIT = /\b(?:visites?|visits?|inspections?)\b/
/** "Plan d’action après visite" is what the user means to do. */
const PLAN_OF_ACTION = /\bplans? d actions?\b|\baction plans?\b/
/** What minutes are called. For the dossier "Préparer la réception" may pass for some, not for a letter. */
const MINUTES = /\b(?:pv|proces(?: |-)verb(?:al|aux)|essais?|tests?|doe|recolements?)\b/
/** What was said among others, or against somebody: "PV réunion MOA". */
const AMONG_OTHERS = /\b(?:reunions?|meetings?|constats?|avocats?|lawyers?|solicitors?)\b/
/** A PDF may be called so without being minutes: "Procès", "Contrôle fiscal". */
const LIKE_MINUTES = /\b(?:pv|proces|receptions?|controles?)\b/
const SEEN_ON_SITE: readonly PieceKind[] = ['note', 'photos', 'plan', 'pv', 'doe']

/**
 * Whether a letter may hold up a piece to its reader. Only what was written for other eyes: the minutes of tests and
 * acceptances, as-built documents, and what is called a visit. All else is between its writer and the user.
 */
export function mayBeQuoted({ kind, title, file = '', href = '' }: Piece): boolean {
  const name = normalize(`${title} ${file}`)
  if (liesWithMail(href) || PLAN_OF_ACTION.test(name) || AMONG_OTHERS.test(name)) return false
  const isVisit = SEEN_ON_SITE.includes(kind) && VISIT.test(name)
  const isForOthers = kind === 'pv' || kind === 'doe'
  const extension = /\.\w+$/.exec(file)?.[0].toLowerCase()
  const isNamed = LIKE_MINUTES.test(name) || VISIT.test(name)
  if (!extension || (extension === '.pdf' && !isNamed)) return isVisit || isForOthers
  if (extension === '.pdf' || extension === '.docx') return isVisit || (isForOthers && MINUTES.test(name))
  return isVisit && EXT_TEXT.has(extension)
}
