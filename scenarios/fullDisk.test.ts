import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterAll, expect, test } from 'vitest'
import { endApplications, startApplication } from './scenarioApplication.ts'

afterAll(endApplications)

test('work that cannot be stored keeps the window open, and is stored as soon as it can be', async () => {
  const app = await startApplication()
  const { page } = app
  const folder = join(app.home, 'Parc')
  mkdirSync(folder)
  app.desk.answer('zenity', folder)
  await page.getByLabel('Ouvrir un dossier de chantier').click()
  await page.getByRole('banner').getByText('Parc').waitFor()

  // Somebody holds the database: as with a full disk, nothing can be written.
  const database = new DatabaseSync(join(app.data, 'quillbeam.db'), { timeout: 5000 })
  database.exec('BEGIN IMMEDIATE')
  await page.keyboard.press('Control+k')
  await page.getByRole('combobox', { name: 'Rechercher' }).waitFor()
  await page.keyboard.type('Quels points traînent au registre ?')
  await page.keyboard.press('Enter')
  await page.getByText('Enregistrement impossible').waitFor()
  await app.close()
  const box = await app.desk.asked('Fermeture reportée')
  expect(box.args.join(' ')).toContain('enregistr')

  database.exec('ROLLBACK')
  database.close()
  const [site] = await app.ask('listSites')
  await expect
    .poll(async () => (await app.ask('loadState', site!.id))?.worksheets[0]?.question)
    .toBe('Quels points traînent au registre ?')
  await app.close()
  expect(await app.ended).toBe(0)
})
