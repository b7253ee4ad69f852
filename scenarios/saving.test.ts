import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { largeSite } from '../core/demo/large.ts'
import type { SiteState } from '../core/siteState.ts'
import { addSite, endApplications, newHome, openView, startApplication } from './application.ts'

// What a coordinator trusts the window with: every click is kept, in the site that it was meant for.

afterAll(endApplications)

test('quick changes are saved together, and a power cut costs steady work no more than 5 s', async () => {
  const home = newHome()
  addSite(home, aSite('Parc'))
  const first = await startApplication({ home })
  const { page } = first
  await openRegister(page)
  const saves = await watchSaves(page)
  // A busy machine may not click as quickly as this is about: then once more.
  let burst: Burst
  do {
    saves.length = 0
    burst = await closeActions(page, 3, 50)
    await expect.poll(() => saves.length, { timeout: 10_000 }).toBeGreaterThan(0)
    await pause(600)
  } while (burst.last - burst.first > 300)
  expect(saves).toHaveLength(1)
  expect(saves[0]! - burst.last).toBeGreaterThan(100)

  const before = open(await first.ask('loadState', 'parc'))
  closeActions(page, 100, 150).catch(() => {})
  await pause(6000)
  await first.kill()
  const next = await startApplication({ home })
  expect(open(await next.ask('loadState', 'parc'))).toBeLessThan(before - 5)
  await next.kill()
})

test('of two sites clicked one after the other only the second opens, and each keeps what is its own', async () => {
  const home = newHome()
  const [port, gare, parc] = [aSite('Port'), aSite('Gare', 400), aSite('Parc')]
  for (const site of [port, gare, parc]) addSite(home, site)
  const app = await startApplication({ home })
  const { page } = app
  await openRegister(page)
  await closeActions(page, 1)
  await page.evaluate(() => {
    for (const site of document.querySelectorAll<HTMLElement>('.rail-site:not([aria-current])')) site.click()
  })
  const shown = page.getByRole('banner').getByText('Port', { exact: true })
  await shown.waitFor()
  await pause(700)
  expect(await shown.isVisible()).toBe(true)

  expect(open(await app.ask('loadState', 'parc'))).toBe(open(parc) - 1)
  expect(await app.ask('loadState', 'gare')).toEqual({ ...gare, lastIndexing: expect.any(String) })
  const { pieces, actions } = port
  expect(await app.ask('loadState', 'port')).toMatchObject({ pieces, actions })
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
    await button(move!).click()
    await button(sure!).click()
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

interface Burst {
  first: number
  last: number
}

/** Closes the first open actions of the register, quicker than the test tool would, and tells when. */
function closeActions(page: Page, count: number, every = 0): Promise<Burst> {
  return page.evaluate(
    async ([count, every]) => {
      const click = async (name: string) => {
        const find = () => [...document.querySelectorAll('button')].find((button) => button.textContent === name)
        while (!find()) await new Promise((resolve) => setTimeout(resolve, 5))
        find()!.click()
      }
      let first = 0
      let last = 0
      for (let closed = 0; closed < count; closed++) {
        await click('Modifier')
        await click('Solder')
        last = Date.now()
        first ||= last
        await new Promise((resolve) => setTimeout(resolve, every))
      }
      return { first, last }
    },
    [count, every] as const,
  )
}

/** The times at which the page hands a site to the main part. */
async function watchSaves(page: Page): Promise<number[]> {
  const saves: number[] = []
  const tools = await page.context().newCDPSession(page)
  await tools.send('Network.enable')
  tools.on('Network.webSocketFrameSent', ({ response }) => {
    if (Buffer.from(response.payloadData, 'base64').includes('saveDocument')) saves.push(Date.now())
  })
  return saves
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
