// Which of the two languages the interface, the documents and the reading of scans are in.

import type { Language } from './siteRecords.ts'

export const LANGUAGES: readonly Language[] = ['fr', 'en']

function isLanguage(value: unknown): value is Language {
  return value === 'fr' || value === 'en'
}

/** The interface language: the user's choice, else the one of the system. */
export function resolveLanguage(setting: unknown, device: string): Language {
  if (isLanguage(setting)) return setting
  return device.toLowerCase().startsWith('en') ? 'en' : 'fr'
}

/** The language of generated documents: it follows the interface unless it is set on its own. */
export function resolveDocumentLanguage(
  settings: { documentLanguage?: unknown; language?: unknown },
  device: string,
): Language {
  return isLanguage(settings.documentLanguage) ? settings.documentLanguage : resolveLanguage(settings.language, device)
}

/** The name of the text-recognition data of a language. */
export function ocrLanguage(language: Language): 'eng' | 'fra' {
  return language === 'en' ? 'eng' : 'fra'
}
