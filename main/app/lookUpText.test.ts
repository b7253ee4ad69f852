import { afterEach, expect, test, vi } from 'vitest'
import { mainLanguage, onLanguageChange, setMainLanguage, tm } from './lookUpText.ts'

afterEach(() => setMainLanguage('fr'))

test('texts follow the main language, and those of a document its own', () => {
  expect(tm('main.menu.site')).toBe('Chantier')
  setMainLanguage('en')
  expect(tm('main.dialog.exportRegisterTitle')).toBe('Export the register')
  expect(tm('main.dialog.exportRegisterFile', { name: 'Les <Tilleuls> & Cie', lng: 'fr' })).toBe(
    'Registre Les <Tilleuls> & Cie.xlsx',
  )
})

test('listeners hear of a change once it is complete, and of nothing else', () => {
  const listener = vi.fn(() => expect(mainLanguage()).toBe('en'))
  onLanguageChange(listener)
  onLanguageChange(listener)
  setMainLanguage('fr')
  expect(listener).not.toHaveBeenCalled()
  setMainLanguage('en')
  expect(listener.mock.calls).toEqual([['en']])
  listener.mockImplementation(() => {})
})
