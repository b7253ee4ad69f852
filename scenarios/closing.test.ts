/*
 * Starts the application in homes of its own and checks how it ends: saved state is there again, a
 * running request is waited for up to a limit, a crashed page does not block quitting, and a
 * reload closes nothing. The tests send requests through `app.ask` and play the system's programs
 * through `app.desk`, whose answers are queued before the call that uses them. Closing is
 * asynchronous, so they wait for `app.ended` or poll until requests are refused.
 */
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { QuillbeamBridge } from '../bridge/operations.ts'
import { STATE_VERSION, type SiteState } from '../core/siteState.ts'
import { endApplications, newHome, startApplication, type Application } from './scenarioApplication.ts'

afterAll(endApplications)

declare const quillbeam: QuillbeamBridge

test('what was saved just before the window closes is there at the next start', async () => {
  const home = newHome()
  const first = await startApplication({ home })
  const id = await openSite(first)
  await first.ask('saveState', id, stateWith('Réserve levée'))
  await first.close()
  expect(await first.ended).toBe(0)

  const next = await startApplication({ home })
  expect(await next.ask('loadState', id)).toMatchObject({ reminded: ['Réserve levée'] })
  await next.kill()
})

test('closing waits for a running request, and for nothing that only waits for the user', async () => {
  const app = await startApplication()
  await openSite(app)
  app.desk.leaveOpen()
  // No answer ever comes for this dialog, so the request may be rejected when the application
  // ends; the empty catch keeps that from counting as an unhandled rejection.
  void app.ask('openSite').catch(() => {})
  const release = app.desk.hold('dbus-send')
  const shown = app.ask('reveal', join(app.home, 'Parc')).catch(String)
  // The request must have reached its program before the window closes, or the closing could begin
  // first and refuse it.
  await app.desk.asked(join(app.home, 'Parc'))
  await app.close()
  await closingBegun(app)
  release()
  expect([await shown, await app.ended]).toEqual([true, 0])
})

test('a request that does not end calls the closing off after 15 s, and the next one works', async () => {
  const app = await startApplication()
  await openSite(app)
  // Subscribed before the closing begins: a listener added after the event would miss it, and the
  // promise would stay pending.
  const cancelled = app.page.evaluate(() => new Promise<void>((resolve) => quillbeam.onShutdownCancelled(resolve)))
  const release = app.desk.hold('dbus-send')
  const shown = app.ask('reveal', join(app.home, 'Parc')).catch(String)
  await app.desk.asked(join(app.home, 'Parc'))
  await app.close()
  await closingBegun(app)

  await app.desk.asked('Fermeture reportée')
  await cancelled
  expect(await app.ask('listSites')).toHaveLength(1)
  release()
  expect(await shown).toBe(true)
  await app.close()
  expect(await app.ended).toBe(0)
})

test('a page that crashed is told and loaded again, and keeps nobody from quitting', async () => {
  const app = await startApplication()
  const tools = await app.browser.newBrowserCDPSession()
  const pages = async () =>
    (await tools.send('SystemInfo.getProcessInfo')).processInfo.filter(({ type }) => type === 'renderer')
  const crash = async () => {
    for (const { id } of await pages()) process.kill(id, 'SIGKILL')
  }
  const told = () => app.desk.calls().filter(({ args }) => args.join().includes('s’est arrêtée'))
  // Two crashes take two answers in this order: the first dialog ends at once with status 0, the
  // second stays open, so SIGTERM arrives while it still shows.
  app.desk.answer('zenity', '')
  app.desk.leaveOpen()
  await crash()
  await expect.poll(told).toHaveLength(1)
  expect(app.journal()).toContain('page arrêtée')
  // Only a page that was loaded again can die again.
  await expect.poll(() => crash().then(told), { interval: 500 }).toHaveLength(2)
  app.process.kill('SIGTERM')
  expect(await app.ended).toBe(0)
})

test.each([
  ['the menu', (app: Application) => app.page.keyboard.press('Control+r')],
  ['the page itself', (app: Application) => app.page.evaluate(() => location.reload())],
])('a reload from %s closes nothing', async (_from, reload) => {
  const app = await startApplication()
  await app.page.evaluate(() => document.documentElement.setAttribute('data-before', ''))
  // The reload can destroy the page's context before `evaluate` has its answer, so a rejection is
  // no failure here. The attribute set above is the real proof: the new document lacks it.
  await reload(app).catch(() => {})
  await app.page.waitForFunction(() => !document.documentElement.hasAttribute('data-before'))
  expect(await app.ask('listSites')).toEqual([])
  expect(app.desk.calls()).toEqual([])
  expect(await app.quit()).toBe(0)
})

/**
 * Before the closing begins, the answer is a list of sites without this text, and the poll goes
 * on. Once requests are refused, `String` turns the rejection into text that holds `app_closing`.
 */
async function closingBegun(app: Application): Promise<void> {
  await expect.poll(() => app.ask('listSites').catch(String)).toContain('app_closing')
}

/**
 * The folder is queued before the request, because a dialog without an answer counts as dismissed.
 */
async function openSite(app: Application): Promise<string> {
  const folder = join(app.home, 'Parc')
  mkdirSync(folder, { recursive: true })
  app.desk.answer('zenity', folder)
  const opened = await app.ask('openSite')
  if (!opened?.ok) throw new Error('The folder was not opened')
  return opened.site.id
}

function stateWith(reminder: string): SiteState {
  return { version: STATE_VERSION, reminded: [reminder], actions: [], pieces: [] } as Partial<SiteState> as SiteState
}
