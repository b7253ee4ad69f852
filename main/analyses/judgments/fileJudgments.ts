/*
 * Holds three independent pairs of a builder, which makes the state and questions for a judge, and
 * a reader, which interprets the verdicts. Kind and mail relevance each ask a single question
 * under a fixed key; status cells are asked about in a batch, numbered by their place. The readers
 * share one way of handling doubt: a missing or unsure verdict becomes null or an open status,
 * without an error.
 */
import type { PieceKind } from '../../../core/siteRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import { aboutEach, choice, chosen, confidenceOf, noul, probabilityOf } from './judgmentQuestions.ts'

// What the rules cannot tell about a file: its kind, what a register's status cells mean, whose site a mail is about.

export const KIND_DESCRIPTIONS: Record<Exclude<PieceKind, 'reminder' | 'worksheet'>, string> = {
  report: 'A meeting report (compte-rendu de réunion de chantier, CR, point SPS, PV de réunion): minutes of a meeting.',
  email: 'An email message.',
  note: 'A site note, a dictated note, a memo, or anything the other kinds do not cover.',
  photos: 'Site photos (an image file, a photo report).',
  plan: 'A drawing: plan, EXE drawing, section, façade, detail, calepinage.',
  schedule: 'A planning / schedule: Gantt, phasage, calendrier.',
  contract: 'A contract document: CCTP, CCAP, marché, DPGF, devis, avenant.',
  pv: 'A procès-verbal of tests, controls or reception (PV d’essais, PV de réception), not a meeting.',
  doe: 'DOE / as-built or delivery paperwork: dossier des ouvrages exécutés, récolement, bordereau de livraison.',
  teams: 'A calendar / Teams meeting invitation or entry.',
}

export const STATUS_CRITERIA = {
  done: 'The cell states that the action or réserve is fully done, cleared, closed, delivered and accepted — with nothing left to do. A completion date or the report it was closed in may accompany it.',
  not_done:
    'The cell states that the work is not done, only partly done, in progress, waiting on something, postponed, blocked, done but with something still owed (a PV, tests, a check) — anything still open.',
  cancelled: 'The cell states that the action no longer applies: cancelled, dropped, without object, superseded.',
  unclear:
    'The cell does not say whether the action is done: a bare mark, a date without a verb, a code, a word that carries no completion meaning.',
}

/** How much of a file's text is shown for its kind, and of a mail's for its site. */
export const FIRST_LINES = 400
/**
 * Counted in characters from the start of the text; what follows is not shown to the judge.
 */
export const MAIL_LENGTH = 1500

export function kindJudgment(fileName: string, text: string): Judgment {
  const kind = choice(
    'A file from a French construction site folder (dossier de chantier): its name is `file_name`, the beginning of its text is `first_lines`. What kind of piece is it?',
    KIND_DESCRIPTIONS,
  )
  // An empty text still makes a valid question, which then rests on the file name alone.
  return { state: { file_name: fileName, first_lines: text.slice(0, FIRST_LINES) }, questions: { kind } }
}

export function readKind(verdicts: Verdicts, gate = 0.6): PieceKind | null {
  const kind = chosen(verdicts.kind, gate)
  // The options offered are the keys of the descriptions, so another answer, "reminder" for
  // instance, becomes null. `Object.hasOwn` also keeps inherited names such as "toString" from
  // passing for a kind, which makes the cast sound.
  return kind !== null && Object.hasOwn(KIND_DESCRIPTIONS, kind) ? (kind as PieceKind) : null
}

export function statusCellsJudgment(cells: string[]): Judgment {
  // The third cell is asked about as `s2`, and the reader rebuilds that key from the cell's place.
  // The cells must not be filtered or sorted in between.
  const questions = aboutEach(cells, () => ({
    's{i}': choice(
      '`cells[{i}]` is one cell from the status column of a construction site action register (registre d’actions / réserves), in French or English. What does the cell say about the action?',
      STATUS_CRITERIA,
    ),
  }))
  return { state: { cells }, questions }
}

export function readStatusCells(verdicts: Verdicts, cells: readonly string[], calibrated: boolean) {
  // Chat models are sure of themselves more often than they are right.
  const gate = calibrated ? 0.8 : 0.95
  return cells.map((_, i) => {
    // Below the gate the choice becomes null, and null reads as open and not cancelled.
    // "cancelled" at 0.85 therefore counts when `calibrated` is true, and is ignored when it is
    // false.
    const said = chosen(verdicts[`s${i}`], gate)
    return {
      status: said === 'done' ? ('closed' as const) : ('open' as const),
      cancelled: said === 'cancelled',
      confidence: confidenceOf(verdicts[`s${i}`]),
    }
  })
}

export interface JudgedSite {
  code: string
  name: string
}

export function mailRelevanceJudgment(
  site: JudgedSite,
  { from, subject, text }: { from?: string; subject?: string; text: string },
): Judgment {
  const about = noul(
    'Is `message` about the construction site `site` — its works, its planning, its meetings, its documents, its stakeholders acting on it?',
    {
      true: 'The message concerns this site, by name, by code, by its works or its meetings',
      false: 'The message concerns another site, a different matter, or nothing site-related',
    },
  )
  // A missing or empty sender or subject is left out of the message altogether, so that the judge
  // sees no blank field.
  const message = { ...(from && { from }), ...(subject && { subject }), text: text.slice(0, MAIL_LENGTH) }
  return { state: { site, message }, questions: { about } }
}

export function readMailRelevance(verdicts: Verdicts): number | null {
  // `??` replaces only a missing verdict: a probability of 0 stays 0, a firm no, while null means
  // that there was no answer.
  return probabilityOf(verdicts.about) ?? null
}
