/*
 * Walks through one sequence of settings, reading the language from the document's `lang`
 * attribute after each.
 */
import { expect, test } from 'vitest'
import { followLanguage, setSystemLocale } from './interfaceLanguage.ts'
import { setSettings } from './settings/saveSettings.ts'
import { getState } from './state.ts'

test('the language follows its setting, else the system', async () => {
  setSystemLocale('EN-gb')
  followLanguage(null)
  expect(document.documentElement.lang).toBe('en')
  await setSettings({ language: 'fr' })
  expect(document.documentElement.lang).toBe('fr')
  // Saving an unrelated setting must not disturb the chosen language.
  await setSettings({ firmName: 'Cabinet Morel' })
  expect(document.documentElement.lang).toBe('fr')
  expect(getState().firm.branding.name).not.toBe('Cabinet Morel')
  // Without a choice, the "EN-gb" locale from above decides again.
  await setSettings({ language: null })
  expect(document.documentElement.lang).toBe('en')
  followLanguage('fr')
})
