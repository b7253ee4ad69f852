import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { localDay } from '../core/dates.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import type { SiteState } from '../core/siteState.ts'
import { addSite, endApplications, newHome, openView, startApplication } from './scenarioApplication.ts'

// What a coordinator trusts the window with: every click is kept, in the site that it was meant for.

afterAll(endApplications)

test('quick changes are saved together, and a power cut costs steady work a quarter of a second', async () => {
  const home = newHome()
  // A morning round would save in between.
  addSite(home, { ...aSite('Parc'), lastRound: localDay(new Date()) })
  const first = await startApplication({ home })
  const { page } = first
  await openRegister(page)
  const stored = async () => open(await first.ask('loadState', 'parc'))
  await holdClock(page)
  const before = await stored()
  const saves = await watchSaves(page)
  for (let closed = 0; closed < 3; closed++) await closeAction(page)
  await page.clock.runFor(149)
  expect([await stored(), saves()]).toEqual([before, 0])
  await page.clock.runFor(1)
  await expect.poll(stored).toBe(before - 3)
  expect(saves()).toBe(1)

  // The user never rests.
  for (let closed = 0; closed < 20; closed++) {
    await closeAction(page)
    await page.clock.runFor(100)
  }
  await expect.poll(stored).toBeLessThanOrEqual(before - 21)
  await first.kill()
  const next = await startApplication({ home })
  expect(open(await next.ask('loadState', 'parc'))).toBeLessThanOrEqual(before - 21)
  await next.kill()
})

test('of two sites clicked one after the other only the second opens, and each keeps what is its own', async () => {
  const home = newHome()
  const [port, gare, parc] = [aSite('Port'), aSite('Gare', 400), aSite('Parc')]
  for (const site of [port, gare, parc]) addSite(home, site)
  const app = await startApplication({ home })
  const { page } = app
  await openRegister(page)
  await closeAction(page)
  await page.evaluate(() => {
    for (const site of document.querySelectorAll<HTMLElement>('.rail-site:not([aria-current])')) site.click()
  })
  const shown = page.getByRole('banner').getByText('Port', { exact: true })
  await shown.waitFor()

  expect(open(await app.ask('loadState', 'parc'))).toBe(open(parc) - 1)
  expect(await app.ask('loadState', 'gare')).toEqual({ ...gare, lastIndexing: expect.any(String) })
  const { pieces, actions } = port
  expect(await app.ask('loadState', 'port')).toMatchObject({ pieces, actions })
  // The site that was clicked first has been read once more since, and has not come late.
  expect(await shown.isVisible()).toBe(true)
  expect(await app.quit()).toBe(0)
})

test('a site of a newer version says so and stays as it is, whatever the user tries', async () => {
  const home = newHome()
  addSite(home, aSite('Parc'))
  const database = new DatabaseSync(join(home, 'data', 'quillbeam.db'))
  const foreign = '{ "version": 4, "site": {"name":"Parc"}, "actions": [[1], {"ref": "A-001"}] }'
  database.prepare("UPDATE documents SET json = ? WHERE kind = 'state'").run(foreign)
  const stored = () => [
    database.prepare("SELECT json, updated_at FROM documents WHERE kind = 'state'").get(),
    database.prepare('SELECT count(*), sum(number) FROM records').get(),
  ]
  const before = stored()

  const app = await startApplication({ home })
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  await page.getByRole('main').getByText('mettez Quillbeam à jour').waitFor()
  await page.getByPlaceholder('Demander au dossier').fill('Quels points traînent ?')
  await button('Demander').click()
  for (const [view, title] of [
    ['Registre', 'Registre'],
    ['CR', 'Comptes-rendus'],
    ['Boîte', 'Boîte du chantier'],
    ['Journal', 'Journal'],
  ]) {
    await openView(page, view!)
    await page.getByRole('heading', { name: title!, exact: true }).waitFor()
    await page.locator('.empty').getByText('mettez Quillbeam à jour').waitFor()
  }
  await expect(app.ask('saveState', 'parc', aSite('Parc'))).rejects.toThrow('state_version_unsupported')
  await openView(page, 'Réglages')
  for (const [move, sure] of [
    ['Archiver', 'Confirmer l’archivage'],
    ['Retirer', 'Confirmer le retrait'],
  ]) {
    await button(`${move} — Parc`).click()
    await button(`${sure} — Parc`).click()
  }
  await page.getByText('Droits ou données incompatibles').nth(1).waitFor()
  expect(await app.quit()).toBe(0)
  expect(stored()).toEqual(before)
  database.close()
})

function aSite(name: string, pieces = 40): SiteState {
  const document = largeSite({ pieces, length: 2000, actions: 400, journal: 10 }, name.toLowerCase())
  return { ...document, site: { ...document.site, name, code: name.toUpperCase() } }
}

function open(document: SiteState | null): number {
  return document!.actions.filter(({ status }) => status === 'open').length
}

async function openRegister(page: Page): Promise<void> {
  await openView(page, 'Registre')
  await page.getByRole('button', { name: 'Toutes' }).click()
}

/** Stops the page's clock, and lets a save pass that was due by the real one. */
async function holdClock(page: Page): Promise<void> {
  const realTimeout = await page.evaluateHandle(() => setTimeout.bind(globalThis))
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 3_600_000)
  await realTimeout.evaluate((after) => new Promise((resolve) => after(resolve, 400)))
}

/** Closes the first open action of the register. */
async function closeAction(page: Page): Promise<void> {
  for (const name of ['Modifier', 'Solder']) await page.getByText(name, { exact: true }).first().dispatchEvent('click')
}

/** Counts how often the page hands a site to the main part. */
async function watchSaves(page: Page): Promise<() => number> {
  let saves = 0
  const tools = await page.context().newCDPSession(page)
  await tools.send('Network.enable')
  tools.on('Network.webSocketFrameSent', ({ response }) => {
    if (Buffer.from(response.payloadData, 'base64').includes('saveDocument')) saves++
  })
  return () => saves
}
