// Everything that the system writes in the language of a document. The texts of the interface are in locales/.

import type { Language } from '../records.ts'
import { RECORDS_EN, RECORDS_FR } from './records.ts'
import { SHEET_EN, SHEET_FR, type SheetWording } from './sheet.ts'

export type Wording = typeof RECORDS_FR & SheetWording

export const FR: Wording = { ...RECORDS_FR, ...SHEET_FR }
export const EN: Wording = { ...RECORDS_EN, ...SHEET_EN }

export const WORDING: Record<Language, Wording> = { fr: FR, en: EN }

/** The wording of a document's language; French when it has none. */
export function wordingFor(language?: Language | ''): Wording {
  return WORDING[language || 'fr']
}
