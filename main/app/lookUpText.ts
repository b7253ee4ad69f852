import { codeIn } from '../../core/failureCodes.ts'
import type { Language } from '../../core/siteRecords.ts'
import { textOf, type TextKey, type TextValues } from '../../locales/text.ts'

// What the main part says to the user: dialogs, the menu, the pages after a sign-in. Its language follows the settings.

type Options<Key extends string> =
  TextValues<Key> extends [infer Values] ? [options: Values & { lng?: Language }] : [options?: { lng?: Language }]

/** A text in the main part's language; one that ends up in a document names that document's language as `lng`. */
export function tm<Key extends TextKey>(key: Key, ...[options]: Options<Key>): string {
  const { lng = language, ...values } = (options ?? {}) as { lng?: Language } & Record<string, string | number>
  return textOf(key, lng, values)
}

/** A failure in a dialog, with the code that whoever helps will ask for. */
export function reasonText(message: string): string {
  const code = codeIn(message)
  return code ? `${message} — ${tm(`failure.${code}`)}` : message
}

let language: Language = 'fr'
const listeners = new Set<(language: Language) => void>()

export function mainLanguage(): Language {
  return language
}

export function setMainLanguage(next: Language): void {
  if (next === language) return
  language = next
  for (const listener of listeners) listener(next)
}

export function onLanguageChange(listener: (language: Language) => void): void {
  listeners.add(listener)
}
