import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { endApplications, newHome, startApplication, type Application } from './scenarioApplication.ts'

afterAll(endApplications)

const ENGLISH = { LANG: 'en_GB.UTF-8' }
const dialogs = (app: Application) => app.page.getByRole('dialog').count()

test('on an English system: the terms alone, two settings, then the tutorial, and none of it a second time', async () => {
  const home = newHome({ newcomer: true })
  const first = await startApplication({ home, env: ENGLISH })
  const { page } = first
  const terms = page.getByRole('dialog', { name: 'The beta’s terms' })
  await terms.waitFor()
  expect(await dialogs(first)).toBe(1)
  await page.keyboard.press('Escape')
  await terms.getByText('I accept these terms').click()
  const consent = page.getByRole('dialog', { name: 'Two settings, and they are yours to make' })
  await consent.waitFor()
  expect(await page.locator('body').innerText()).not.toMatch(/\b(?:le|les|des|une|pour|vous|est)\b/i)
  await consent.getByRole('switch', { name: 'Error reports' }).click()
  await consent.getByText('Continue with these choices').click()
  await page.getByRole('heading', { name: 'Your first report with Quillbeam' }).waitFor()
  expect(await dialogs(first)).toBe(0)
  await first.close()
  expect(await first.ended).toBe(0)

  const next = await startApplication({ home, env: ENGLISH })
  await next.page.getByRole('heading', { name: 'Your first report with Quillbeam' }).waitFor()
  expect(await dialogs(next)).toBe(0)
  expect(await next.ask('loadSettings')).toMatchObject({
    termsAccepted: { language: 'en', appVersion: '0.6.0' },
    telemetryConsent: { usageAnalytics: false, errorReports: true, source: 'first_launch' },
    notesSeenVersion: '0.6.0',
  })
  await next.kill()
})

test('whoever declines the terms quits, and is asked again', async () => {
  const home = newHome({ newcomer: true })
  const first = await startApplication({ home })
  await first.page.getByText('Refuser et quitter').click()
  expect(await first.ended).toBe(0)
  const next = await startApplication({ home })
  await next.page.getByRole('dialog', { name: 'Les conditions de la bêta' }).waitFor()
  await next.kill()
})

test('a folder becomes a site that the window opens on the next day', async () => {
  const home = newHome({ newcomer: true })
  const folder = join(home, 'Résidence du Parc')
  mkdirSync(folder)
  const first = await startApplication({ home })
  await first.page.getByText('J’accepte ces conditions').click()
  await first.page.getByText('Continuer sans partager').click()
  first.desk.answer('zenity', folder)
  await first.page.getByText('Ouvrir mon chantier').click()
  await first.page.getByRole('banner').getByText('Résidence du Parc').waitFor()
  await first.kill()

  const next = await startApplication({ home })
  await next.page.getByRole('banner').getByText('Résidence du Parc').waitFor()
  await next.page.getByRole('navigation').getByText('Registre').waitFor()
  await next.kill()
})
