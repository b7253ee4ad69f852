import { patternOf } from '../../core/wording/patternOfText.ts'
import { former } from '../../locales/former.ts'
import { textOf, type TextKey } from '../../locales/text.ts'

// What the store writes into a site's document is never translated again. Some of it is known later by its text.

/** A text that was written into the document, in whichever language the interface had then. */
export function inEitherLanguage(key: TextKey): string[] {
  return [textOf(key, 'fr'), textOf(key, 'en'), ...(former[key] ?? [])]
}

/** Finds any of these texts among a piece's particulars, with the dot before it. */
export function amongParticulars(...keys: TextKey[]): RegExp {
  const texts = keys.flatMap(inEitherLanguage).map((text) => patternOf(text))
  return new RegExp(` · (?:${texts.join('|')})(?= · |$)`)
}
