import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { type Application, endApplications, startApplication } from './scenarioApplication.ts'

afterAll(endApplications)

test('an archived site is read, brought back, found again where its folder was moved to, and removed', async () => {
  const app = await startApplication()
  const { page, desk } = app
  const { button, rail, notice } = windowOf(app)
  const folder = join(app.home, 'Parc')
  mkdirSync(join(folder, 'Notes'), { recursive: true })
  writeFileSync(join(folder, 'Notes', 'visite.txt'), 'Visite du 14 juillet.\nLa cage C est prête.\n')
  writeFileSync(join(folder, 'livraison.eml'), MAIL)
  desk.answer('zenity', folder)
  await button('Ouvrir un dossier de chantier').click()
  await page.getByText('2 pièces au dossier').waitFor()
  const [site] = await app.ask('listSites')
  const id = site!.id

  await rail('Réglages')
  await button('Archiver').click()
  await button('Confirmer l’archivage').click()
  await button('Réactiver').waitFor()
  await rail('Dossier')
  const kept = await pieces(app, id)
  expect(kept.map(({ text }) => text)).toContain('Visite du 14 juillet.\nLa cage C est prête.')
  await page.getByText('La cage C est prête.').waitFor()
  const copy = join(app.home, 'parc.json')
  desk.answer('zenity', join(folder, 'parc.json'))
  await button('Exporter les données conservées (JSON)').click()
  await notice('Export impossible').waitFor()
  desk.answer('zenity', copy)
  await button('Exporter les données conservées (JSON)').click()
  await notice(copy).waitFor()
  expect(JSON.parse(readFileSync(copy, 'utf8'))).toMatchObject({
    format: 'quillbeam-archive-v1',
    state: { pieces: kept },
  })

  // The folder is elsewhere by the time the site is wanted again.
  const moved = join(app.home, 'Chantiers terminés', 'Parc')
  mkdirSync(join(app.home, 'Chantiers terminés'))
  renameSync(folder, moved)
  await button('Réactiver').click()
  await notice('Dossier du chantier illisible').waitFor()
  await rail('Réglages')
  desk.answer('zenity', moved)
  desk.answer('zenity', '', 1)
  await button('Reconnecter le dossier déplacé').click()
  await desk.asked('Relier le chantier à ce dossier ?')
  expect((await app.ask('listSites'))[0]).toMatchObject({ dir: folder })
  await expect.poll(() => button('Reconnecter le dossier déplacé').isEnabled()).toBe(true)
  desk.answer('zenity', moved)
  desk.answer('zenity', '')
  await button('Reconnecter le dossier déplacé').click()
  await page.getByText('Chantiers terminés / Parc').waitFor()

  // Read anew in its new place, the folder brings nothing twice.
  const lastIndexing = async () => (await app.ask('loadState', id))?.lastIndexing
  const before = await lastIndexing()
  await app.ask('indexSite', id)
  await expect.poll(lastIndexing).not.toBe(before)
  expect(await pieces(app, id)).toEqual(JSON.parse(JSON.stringify(kept).replaceAll(folder, moved)))

  await page.getByRole('radio', { name: 'English' }).first().click()
  await button('Remove').click()
  await button('Confirm removal').click()
  await notice('Site removed').waitFor()
  expect(await app.ask('listSites')).toEqual([])
  expect(readFileSync(join(moved, 'livraison.eml'), 'utf8')).toBe(MAIL)
})

const MAIL = `From: Léa Roux <lea.roux@etanche.example>
Subject: Livraison
Date: Tue, 14 Jul 2026 08:12:00 +0200
Content-Type: text/plain; charset=utf-8

Les acrotères arrivent le 24 juillet.
`

function windowOf({ page }: Application) {
  return {
    button: (name: string) => page.getByRole('button', { name }),
    notice: (text: string) => page.getByText(text).last(),
    rail: (text: string) => page.getByRole('navigation').getByText(text, { exact: true }).click(),
  }
}

async function pieces(app: Application, id: string) {
  return (await app.ask('loadState', id))?.pieces ?? []
}
