/*
 * Asks a judge for the kind of one file from its name and the beginning of its text, and reads the
 * answer back. The keys of one table serve both as the options offered and as the check on what
 * returns, so the two cannot drift apart.
 */
import type { PieceKind } from '../../../core/pieceKinds.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import { choice, chosen } from './judgmentQuestions.ts'

/**
 * The type demands a description for each kind but the two excluded, so a kind added to
 * `PieceKind` fails the type check until it is described here.
 */
const KIND_DESCRIPTIONS: Record<Exclude<PieceKind, 'reminder' | 'worksheet'>, string> = {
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

/** How much of a file's text is shown for its kind. */
export const FIRST_LINES = 400

export function kindJudgment(fileName: string, text: string): Judgment {
  const kind = choice(
    'A file from a French construction site folder (dossier de chantier): its name is `file_name`, the beginning of its text is `first_lines`. What kind of piece is it?',
    KIND_DESCRIPTIONS,
  )
  return { state: { file_name: fileName, first_lines: text.slice(0, FIRST_LINES) }, questions: { kind } }
}

export function readKind(verdicts: Verdicts, gate = 0.6): PieceKind | null {
  const kind = chosen(verdicts.kind, gate)
  // Null covers a missing verdict, one below the gate, and an option outside the table.
  return kind !== null && Object.hasOwn(KIND_DESCRIPTIONS, kind) ? (kind as PieceKind) : null
}
