import { existsSync, mkdirSync, readdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { chromium, type Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { findBrowser } from '../desktop/startBrowser.ts'
import { endApplications, launch, newHome, startApplication } from './scenarioApplication.ts'
import { Desk } from './answerDialogs.ts'

// Not every desktop brings a program that shows dialogs.

afterAll(endApplications)

test('a database that cannot be opened is told in a window, with its choices', async () => {
  const home = newHome()
  const db = new DatabaseSync(join(home, 'data', 'quillbeam.db'))
  db.exec(`UPDATE meta SET value = '5' WHERE key = 'schema'`)
  db.close()
  const app = await launch({ home, env: withoutDialogs(home) })
  const page = await questionOf(home)
  await page.getByText('Quillbeam n’a pas pu démarrer').waitFor()
  expect(await page.getByRole('button').allTextContents()).toEqual(['Quitter', 'Afficher le fichier'])
  await answer(page, 'Afficher')
  await app.desk.asked('quillbeam.db')
  await answer(await questionOf(home), 'Quitter')
  expect(await app.ended).toBe(1)
})

test('a window that is open says itself what is missing', async () => {
  const home = newHome()
  const app = await startApplication({ home, env: withoutDialogs(home) })
  const picked = app.ask('openSite')
  const dialog = app.page.getByRole('alertdialog')
  await dialog.getByText('installez « zenity »').waitFor()
  await dialog.getByRole('button', { name: 'OK' }).click()
  expect(await picked).toBe(null)
  expect(await dialog.count()).toBe(0)
  expect(await app.quit()).toBe(0)
})

/** All programs but the one that shows dialogs. A browser that asks something apart can be reached. */
function withoutDialogs(home: string): Record<string, string> {
  const bin = join(home, 'programs')
  mkdirSync(bin)
  const put = (name: string, command: string) =>
    writeFileSync(join(bin, name), `#!/bin/sh\nexec ${command} "$@"\n`, { mode: 0o755 })
  put('chromium', `'${findBrowser()}' --remote-debugging-port=0`)
  for (const name of ['xdg-open', 'dbus-send']) put(name, `'${join(new Desk(home).folder, 'bin', name)}'`)
  for (const folder of (process.env.PATH ?? '').split(delimiter).filter((path) => existsSync(path))) {
    const ours = new Set(readdirSync(bin)).add('zenity')
    for (const name of readdirSync(folder)) if (!ours.has(name)) symlinkSync(join(folder, name), join(bin, name))
  }
  return { PATH: bin }
}

/** The window that asks, once it is there. */
async function questionOf(home: string): Promise<Page> {
  const address = (): string => {
    const folder = readdirSync(home).find((name) => name.startsWith('quillbeam-question-'))
    const port = join(home, folder ?? '', 'question', 'DevToolsActivePort')
    return existsSync(port) ? readFileSync(port, 'utf8').replace('\n', '') : ''
  }
  await expect.poll(() => ['', asked].includes(address()), { timeout: 60_000 }).toBe(false)
  asked = address()
  const browser = await chromium.connectOverCDP(`ws://127.0.0.1:${asked}`)
  return browser.contexts()[0]!.pages()[0]!
}
let asked = ''

/** The answer closes the window, perhaps before the click has ended. */
function answer(page: Page, button: string): Promise<void> {
  return page
    .getByRole('button', { name: button })
    .click()
    .catch(() => {})
}
