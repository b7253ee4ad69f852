/*
 * Works the register with mouse and keyboard and checks the rows, the notices and the focus that
 * follow. The tests that go through openRegister load the built window as a web page, each in a
 * page of its own from one shared browser and server; the workbook test starts the application
 * itself, twice on one home. As the tests run concurrently, the browser and server are started
 * once before them and closed after the last.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, test } from 'vitest'
import { writeWorkbook } from '../indexer/writeWorkbook.ts'
import { endApplications, newHome, openView, startApplication } from './scenarioApplication.ts'
import { type PlainPage, startPlainPage } from './plainPage.ts'

// The register by hand, and the journal that leads back to it.

let plain: PlainPage
beforeAll(async () => {
  plain = await startPlainPage()
})
afterAll(async () => {
  await Promise.all([plain.close(), endApplications()])
})

/**
 * browser.newPage gives each page its own context, so nothing one test stores shows in another.
 * The row is awaited before returning, so callers may act on it at once.
 */
async function openRegister() {
  const page = await plain.browser.newPage({
    locale: 'fr-FR',
    reducedMotion: 'reduce',
    viewport: { width: 1280, height: 720 },
  })
  page.setDefaultTimeout(60_000)
  await page.goto(plain.address)
  await openView(page, 'Registre')
  const row = page.locator('#action-A-098')
  await row.waitFor()
  return { page, row, notice: (text: string) => page.getByRole('status').getByText(text).last().waitFor() }
}

const focused = (page: Page) => page.evaluate(() => document.activeElement?.getAttribute('aria-label'))

test.concurrent('an action is postponed and closed by hand, and the journal leads back to it', async ({ expect }) => {
  const { page, row, notice } = await openRegister()
  await row.getByRole('button', { name: 'Modifier' }).click()
  const deadline = row.getByLabel('Échéance')
  // The year 26 is well-formed but refused: the field carries a message and stays open for the
  // same day in 2026, which passes.
  await deadline.fill('21/07/0026')
  await deadline.press('Enter')
  expect(await deadline.evaluate((field: HTMLInputElement) => field.validationMessage)).toContain('un jour qui existe')
  await deadline.fill('21/07/2026')
  await deadline.press('Enter')
  await notice('A-098 reportée au 21/07/2026 — reportée ×4')
  await row.getByText('reportée ×4').waitFor()
  // The Enter that follows reopens the form only because the focus is back on this button.
  expect(await focused(page)).toBe('Modifier A-098')

  await page.keyboard.press('Enter')
  await row.getByLabel('Responsable').fill('Quelqu’un d’autre')
  await page.keyboard.press('Escape')
  expect([await focused(page), await row.locator('form').count()]).toEqual(['Modifier A-098', 0])
  await row.getByText('Gaël Salaün').waitFor()
  await page.keyboard.press('Enter')
  await row.getByRole('button', { name: 'Solder' }).click()
  await notice('A-098 soldée')
  await row.waitFor({ state: 'detached' })
  // The row that had the focus is gone, so the focus must land on another row's button rather than
  // be lost.
  expect(await focused(page)).toBe('Modifier A-125')

  await openView(page, 'Journal')
  await page.getByRole('button', { name: 'A-098 soldée' }).click()
  // Closing had taken the row out of the list, so it can show again only with the filter on all
  // actions, which the next line checks.
  await row.getByText('soldée après KPR-018').waitFor()
  expect(await page.getByRole('button', { name: 'Toutes' }).getAttribute('aria-pressed')).toBe('true')
  // The row itself counts as well as anything inside it.
  await expect.poll(() => row.evaluate((line) => line.contains(document.activeElement))).toBe(true)
  await page.close()
})

test.concurrent('a double click presses one button, and not what then stands under the pointer', async ({ expect }) => {
  const { page, row } = await openRegister()
  const firms = page.getByRole('button', { name: 'Retirer' })
  const before = await firms.count()
  // Removing a firm can bring the next button to the same place. The second click must not remove
  // that one too: the count falls by one, not two.
  await firms.first().dblclick()
  expect(await firms.count()).toBe(before - 1)
  await row.getByRole('button', { name: 'Modifier' }).dblclick()
  expect(await row.locator('form').count()).toBe(1)
  await row.getByRole('button', { name: 'Choisir un jour' }).dblclick()
  // A second click that counted could shut the day picker again; :open matches while it is
  // showing.
  expect(await row.locator('input[type=date]').evaluate((day) => day.matches(':open'))).toBe(true)
  await page.getByRole('button', { name: 'Rechercher' }).first().dblclick()
  expect(await page.getByRole('dialog').count()).toBe(1)
  await page.close()
})

test.concurrent('a double click leaves the keyboard where its first half has led', async ({ expect }) => {
  const { page, row } = await openRegister()
  const selected = () => page.evaluate(() => String(getSelection()))
  await row.getByRole('button', { name: 'Modifier' }).dblclick()
  // There is no click into the field: End and the letters reach the text only if the double click
  // left the focus there.
  await page.keyboard.press('End')
  await page.keyboard.type(' urgent')
  const text = row.getByRole('textbox', { name: 'Action' })
  expect(await text.inputValue()).toMatch(/ urgent$/)
  // On text itself a double click keeps its usual work, which is to select one word, with the
  // space after it on some systems.
  await text.dblclick({ position: { x: 20, y: 8 } })
  expect(await selected()).toMatch(/^\S+ ?$/)
  await page.getByRole('heading', { name: 'Intervenants' }).dblclick()
  expect(await selected()).toBe('Intervenants')

  await openView(page, 'Réglages')
  const section = () => page.evaluate(() => document.activeElement!.id)
  for (const [link, id] of [
    ['Cabinet', 'settings-firm'],
    ['Retour', 'settings-feedback'],
  ] as const) {
    await page.getByRole('button', { name: link, exact: true }).dblclick()
    expect(await section()).toBe(id)
  }
  // Toggled twice, the switch would be back where it began.
  await page.getByText('Modèles sur ce poste uniquement').last().dblclick()
  const localOnly = page.getByRole('switch', { name: 'Modèles sur ce poste uniquement' }).last()
  expect(await localOnly.getAttribute('aria-checked')).toBe('true')
  await page.getByRole('button', { name: 'Rechercher' }).first().dblclick()
  await page.keyboard.type('cage')
  expect(await page.getByRole('combobox', { name: 'Rechercher' }).inputValue()).toBe('cage')
  await page.close()
})

test.concurrent('the register is found again as it was left', async ({ expect }) => {
  const { page, row } = await openRegister()
  await row.getByRole('button', { name: 'Modifier' }).click()
  const text = row.getByRole('textbox', { name: 'Action' })
  await text.fill('À moitié')
  const address = page.getByLabel('Adresse email').last()
  await address.scrollIntoViewIfNeeded()
  // The box is measured from the viewport, so finding it equal later shows that the scroll
  // position came back too.
  const place = await address.boundingBox()
  await openView(page, 'Journal')
  // Makes sure the register has left the screen before it is opened again.
  await address.waitFor({ state: 'hidden' })
  await openView(page, 'Registre')
  await address.waitFor()
  expect([await text.inputValue(), await address.boundingBox()]).toEqual(['À moitié', place])
  await page.close()
})

test.concurrent('an action and its company are entered by keyboard', async ({ expect }) => {
  const { page, notice } = await openRegister()
  await page.getByLabel('Nouvelle action').last().fill('Trier la benne')
  // One Tab goes before each text, so the fields have to follow in this order. The short year of
  // 30/07/26 is shown as 2026.
  for (const text of ['Vert Chantier', 'V', '30/07/26']) {
    await page.keyboard.press('Tab')
    await page.keyboard.type(text)
  }
  await page.keyboard.press('Enter')
  await notice('A-128 ouverte')
  await page.locator('#action-A-128').getByText('30/07/2026').waitFor()

  const address = page.getByLabel('Adresse email — Vert Chantier')
  const missing = page.locator('.missing').filter({ has: address })
  expect(await missing.count()).toBe(1)
  await address.fill('  contact@vert.example ')
  // The shortcut leaves the field with neither Enter nor Tab, and the address must be kept all the
  // same.
  await address.press('Control+,')
  await openView(page, 'Registre')
  await address.waitFor()
  expect(await missing.count()).toBe(0)
  await page.getByRole('button', { name: 'Retirer Vert Chantier' }).click()
  await address.waitFor({ state: 'detached' })
  // The action keeps the company's name after the company itself has been removed.
  await page.locator('#action-A-128').getByText('Vert Chantier').waitFor()
  await page.close()
})

test.concurrent('a workbook whose dates read two ways waits for an answer, over a restart too, and comes in once', async ({
  expect,
}) => {
  const home = newHome()
  const folder = join(home, 'Parc')
  mkdirSync(folder)
  const columns = ['N°', 'Action', 'Entreprise', 'Échéance'].map((header) => ({ header }))
  // Read day first this is 3 April 2026, month first 4 March; no other row settles which.
  const rows = [['A-007', 'Poser les garde-corps', 'Rozec', '03/04/2026']]
  writeFileSync(join(folder, 'registre.xlsx'), writeWorkbook({ sheet: 'Suivi', columns, rows }))

  const first = await startApplication({ home })
  first.desk.answer('zenity', folder)
  await first.page.getByRole('button', { name: 'Ouvrir un dossier de chantier' }).click()
  await first.page.getByText('1 pièce au dossier').waitFor()
  await openView(first.page, 'Registre')
  await first.page.getByText("une échéance s'écrit « 03/04/2026 »").waitFor()
  await first.quit()

  const second = await startApplication({ home })
  const { page } = second
  await openView(page, 'Registre')
  await page.getByRole('button', { name: "Mois d'abord — 4 mars 2026" }).waitFor()
  await page.getByRole('button', { name: "Jour d'abord — 3 avril 2026" }).click()
  await page.locator('#action-A-007').getByText('03/04/2026').waitFor()

  const copy = join(home, 'copie.xlsx')
  // The first place lies in the application's own data folder and is refused with no file written;
  // the second is accepted.
  for (const [place, notice] of [
    [join(second.data, 'copie.xlsx'), 'Choisissez un endroit en dehors'],
    [copy, 'copie.xlsx'],
  ] as const) {
    second.desk.answer('zenity', place)
    await page.getByRole('button', { name: 'Exporter (.xlsx)' }).click()
    await page.getByRole('status').getByText(notice).waitFor()
    expect(existsSync(place)).toBe(place === copy)
  }

  // Read again, the folder neither asks nor brings anything twice.
  const id = (await second.ask('listSites'))[0]!.id
  const lastRead = async () => (await second.ask('loadState', id))?.lastIndexing
  // Noted before another reading is asked for. Once lastIndexing differs, the counts below speak
  // of the new reading and not of the old one.
  const before = await lastRead()
  await second.ask('indexSite', id)
  await expect.poll(lastRead).not.toBe(before)
  expect(await page.locator('.action').count()).toBe(1)
  expect(await page.getByText('Des actions attendent').count()).toBe(0)
})
