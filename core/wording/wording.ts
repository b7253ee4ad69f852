// Everything that the system writes in the language of a document: a file for each thing that it writes about. The texts of
// the interface are in locales/, as are those of a report's paper and its mail.

import type { Language } from '../siteRecords.ts'
import { INSTRUCTIONS_EN, INSTRUCTIONS_FR } from './modelInstructions.ts'
import { REMINDER_EN, REMINDER_FR } from './reminders.ts'
import { PIECES_EN, PIECES_FR, REPORT_EN, REPORT_FR } from './reportsInDossier.ts'
import { REGISTER_EN, REGISTER_FR } from './unassignedAndImportedActions.ts'
import { SHEET_EN, SHEET_FR } from './worksheets.ts'

export const FR = {
  ...INSTRUCTIONS_FR,
  ...SHEET_FR,
  commitments: { ...INSTRUCTIONS_FR.commitments, ...SHEET_FR.commitments },
  pieces: PIECES_FR,
  register: { ...REGISTER_FR, ...SHEET_FR.register },
  reminder: REMINDER_FR,
  report: REPORT_FR,
}

export type Wording = typeof FR

export const EN: Wording = {
  ...INSTRUCTIONS_EN,
  ...SHEET_EN,
  commitments: { ...INSTRUCTIONS_EN.commitments, ...SHEET_EN.commitments },
  pieces: PIECES_EN,
  register: { ...REGISTER_EN, ...SHEET_EN.register },
  reminder: REMINDER_EN,
  report: REPORT_EN,
}

export const WORDING: Record<Language, Wording> = { fr: FR, en: EN }

/** The wording of a document's language; French when it has none. */
export function wordingFor(language?: Language | ''): Wording {
  return WORDING[language || 'fr']
}
