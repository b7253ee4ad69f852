/*
 * Checks the order in which both language choices fall back.
 */
import { expect, test } from 'vitest'
import { resolveDocumentLanguage, resolveLanguage } from './chosenLanguage.ts'

test('the interface follows the user, then the system; documents follow the interface', () => {
  expect(resolveLanguage(undefined, 'EN_GB')).toBe('en')
  expect(resolveLanguage('de', 'fr-CA')).toBe('fr')
  // A setting has to match exactly, so `EN` is passed over; the system's language is lower-cased
  // first.
  expect(resolveLanguage('EN', 'fr-FR')).toBe('fr')
  expect(resolveDocumentLanguage({ documentLanguage: 'en', language: 'fr' }, 'fr')).toBe('en')
  expect(resolveDocumentLanguage({ documentLanguage: null, language: null }, 'en-US')).toBe('en')
})
