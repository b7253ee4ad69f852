import { useSyncExternalStore } from 'react'
import { resolveDocumentLanguage, resolveLanguage } from '../../core/chosenLanguage.ts'
import type { Language } from '../../core/siteRecords.ts'
import { type Translate, translator } from '../../locales/text.ts'

// The interface language: French until the settings are read, then the user's choice, else the system's.

let language: Language = 'fr'
let systemLocale = 'fr'
const redraws = new Set<() => void>()
const translators: Record<Language, Translate> = { fr: translator('fr'), en: translator('en') }

export function currentLanguage(): Language {
  return language
}

/** Words anything outside components. A component takes `useText`, which draws it again in another language. */
export const t: Translate = translator(currentLanguage)

export function useText(): Translate {
  return translators[useSyncExternalStore(subscribe, currentLanguage)]
}

export function setLanguage(next: Language): void {
  if (typeof document !== 'undefined') document.documentElement.lang = next
  if (next === language) return
  language = next
  for (const redraw of redraws) redraw()
}

/** Follows the setting, or the system where there is none. */
export function followLanguage(setting: Language | null): void {
  setLanguage(resolveLanguage(setting, systemLocale))
}

/** The operating system's locale, as the main part reports it. */
export function setSystemLocale(locale: string): void {
  systemLocale = locale
}

/** For amounts and hours that follow the system. The browser's own locale is often another one. */
export function currentSystemLocale(): string | undefined {
  try {
    return Intl.getCanonicalLocales(systemLocale)[0]
  } catch {
    return undefined
  }
}

/** The language in which worksheets, reports and mails are written. */
export function documentLanguage(settings: { documentLanguage: Language | null; language: Language | null }): Language {
  return resolveDocumentLanguage(settings, systemLocale)
}

function subscribe(redraw: () => void): () => void {
  redraws.add(redraw)
  return () => redraws.delete(redraw)
}
