/*
 * Exercises the browser's bridge in French: what its settings remember between calls, and whether
 * a refusal arrives as a rejection or as a result with ok false.
 */
import { expect, test } from 'vitest'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import { translator } from '../../locales/text.ts'
import { fallbackBridge } from './fallbackBridge.ts'

/**
 * Both tests share this bridge, and with it the settings it holds.
 */
const bridge = fallbackBridge(translator('fr'))

test('settings last as long as the page, and a consent changes none of them', async () => {
  expect(await bridge.saveSettings({ firmName: 'Cabinet Roche' }, 'sk-1')).toMatchObject({ keySet: true })
  // A save without a key leaves keySet as it was, whereas the empty key on the next line turns it
  // off.
  expect(await bridge.saveSettings({ localOnly: true })).toMatchObject({ keySet: true })
  expect(await bridge.saveSettings({}, '')).toMatchObject({ keySet: false })
  await bridge.acceptTerms('2026-01', 'fr')
  const choice = { usageAnalytics: true, errorReports: true, source: 'settings' } as const
  // The answer is the defaults, without the firm name saved above; loadSettings below shows that
  // the saved settings survived.
  expect(await bridge.telemetryConsent(choice)).toEqual(DEFAULT_SETTINGS)
  expect(await bridge.loadSettings()).toMatchObject({
    firmName: 'Cabinet Roche',
    localOnly: true,
    usageAnalytics: false,
    termsAccepted: { version: '2026-01', appVersion: '0.0.0' },
  })
})

test('what only the application can do is refused in a sentence', async () => {
  await expect(bridge.demoWithModel()).rejects.toThrow('Dans l’application seulement')
  expect(await bridge.testModel()).toMatchObject({ ok: false, error: 'Dans l’application seulement' })
  expect(await bridge.connectModel('sk-1')).toEqual({ ok: false, error: 'Dans l’application native.' })
})
