/*
 * Starts the application on databases that are old, damaged, no database at all or from a later
 * version, and checks what the user is told and what becomes of the file. Each test prepares the
 * file and queues the answers to the dialogs before the launch, because the dialog can come before
 * any window. `startApplication` serves where the window is expected to open, `launch` where a
 * dialog comes first or the application ends by itself. Both `expectRecovered` and `filesOf` then
 * compare what lies on disk.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterAll, expect, test } from 'vitest'
import { Base, ENCRYPTION_REFUSED } from '../main/app/database.ts'
import { damagePageOf, LATER_RECORDS, writeFrenchFile } from '../main/app/testing/olderDatabases.ts'
import {
  type Application,
  attach,
  endApplications,
  launch,
  newHome,
  openView,
  startApplication,
} from './scenarioApplication.ts'
import { Desk } from './answerDialogs.ts'

afterAll(endApplications)

/**
 * Both the label of the extra button and what zenity prints when it is pressed; it then ends with
 * status 1, which is why the answers below carry that status.
 */
const FRESH = 'Réparer la base'

test('a file of the first versions opens with everything in its place; damage within a site is told', async () => {
  const { home, path } = emptyHome()
  for (const folder of ['Parc', 'Gymnase']) mkdirSync(join(home, folder))
  writeFrenchFile(path, home)
  const app = await startApplication({ home })
  const { page } = app
  // Views that are not showing may hold the same text, so the search is narrowed to what is
  // visible.
  const sees = (text: string) => page.getByText(text).filter({ visible: true }).first().waitFor()
  await page.getByText('J’accepte ces conditions').click()
  await page.getByText('Continuer sans partager').click()
  await page.getByText('En souffrance en toiture').first().click()
  for (const text of ['Planning des toitures', 'La livraison était promise', 'douze jours', 'Rien d’autre.'])
    await sees(text)
  await openView(page, 'Registre')
  for (const text of ['Reprendre les acrotères de la cage C', 'Étanche Ouest']) await sees(text)
  await openView(page, 'CR')
  await sees('Réunion de lancement des toitures')
  await openView(page, 'Journal')
  await sees('Feuille F-001 rédigée')
  await openView(page, 'Réglages')
  await sees('Gymnase')
  expect(await page.getByLabel('Nom du cabinet').inputValue()).toBe('Cabinet Roche')
  expect(await app.quit()).toBe(0)
  expect(app.journal()).not.toContain('error')
  // The list is exact: the empty string is the database itself, and a leftover such as a
  // write-ahead log would fail the test.
  expect(filesOf(app)).toEqual(['', '.before-english', '.before-schema-4', '.before-site-column'])

  // By now the site's records have rows of their own, and the file knows pages that are no longer in use.
  const base = Base.open(path, ENCRYPTION_REFUSED)
  base.putDoc('state', 'gym', 'gym', { version: 3, pieces: LATER_RECORDS })
  base.close()
  const db = new DatabaseSync(path)
  // VACUUM rebuilds the file without its unused pages. Otherwise the text sought next might be
  // found in a stale copy, and the damage would hit nothing that is read.
  db.exec('VACUUM')
  db.close()
  damagePageOf(path, '"summary":"Les toitures commencent')
  const next = await startApplication({ home })
  await next.page.getByText('Résidence du Parc n’a pas pu être lu').waitFor()
  await next.desk.asked('La base de Quillbeam est endommagée')
  expect(await next.quit()).toBe(0)
  expect(next.journal()).toContain('malformed')
})

test('rubbish is shown and left alone; a recovery that fails says so, and the next one opens the window', async () => {
  const { home, path, desk } = emptyHome()
  const rubbish = 'This is no database. '.repeat(100)
  writeFileSync(path, rubbish)
  desk.answer('zenity', '')
  const first = await launch({ home })
  expect(await first.ended).toBe(1)
  // The one queued answer accepts the first dialog, which shows the file through `dbus-send`. The
  // dialog then returns, finds no answer, counts as dismissed, and the application ends with
  // status 1.
  expect(desk.calls().map(({ program }) => program)).toEqual(['zenity', 'dbus-send', 'zenity'])
  expect((await desk.asked('n’a pas pu ouvrir sa base')).args).toEqual(
    expect.arrayContaining(['--cancel-label=Quitter', '--ok-label=Afficher le fichier', `--extra-button=${FRESH}`]),
  )
  expect([filesOf(first), readFileSync(path, 'utf8')]).toEqual([[''], rubbish])
  const check = await launch({ home, env: { QUILLBEAM_SMOKE: '1' } })
  expect([await check.ended, check.output]).toEqual([1, expect.stringContaining('smoke: FAIL — ')])

  // A folder in the place of the temporary file makes writing it fail with EISDIR, so the first
  // recovery breaks off. The script for the second dialog removes the folder before it presses the
  // same button, and that recovery succeeds.
  mkdirSync(`${path}.recovery.json.tmp`)
  desk.answer('zenity', FRESH, 1)
  desk.run('zenity', `rmdir '${path}.recovery.json.tmp'; echo '${FRESH}'; exit 1`)
  await expectRecovered(home, Buffer.from(rubbish))
  await desk.asked('La base n’a pas pu être relue')
  await desk.asked('database_recovery_failed: EISDIR')
})

test('damaged settings lead to an archive, a database without them, and the window', async () => {
  const home = newHome()
  const path = join(home, 'data', 'quillbeam.db')
  damagePageOf(path, 'notesSeenVersion')
  new Desk(home).answer('zenity', FRESH, 1)
  // The file is read after the damage and before the launch, so the archive is compared with the
  // bytes that the application met.
  await expectRecovered(home, readFileSync(path))
})

test('the file of a later version is offered no fresh start', async () => {
  const { home, path, desk } = emptyHome()
  const db = new DatabaseSync(path)
  db.exec(`CREATE TABLE meta (key TEXT PRIMARY KEY, value TEXT); INSERT INTO meta VALUES ('schema', '5')`)
  db.close()
  const before = readFileSync(path)
  const app = await launch({ home, env: { LANG: 'en_GB.UTF-8' } })
  await app.ended
  const { args } = await desk.asked('Quillbeam could not start\n\nNo database has been cleared.')
  // The filter would also let an `--extra-button=` through, so this exact list proves that no
  // repair is offered.
  expect(args.filter((arg) => /-(label|button)=/.test(arg))).toEqual([
    '--ok-label=Reveal the file',
    '--cancel-label=Quit',
  ])
  expect([filesOf(app), readFileSync(path).equals(before)]).toEqual([[''], true])
})

/**
 * Expects a queued answer that asks for the recovery. The archive's path is taken from the
 * journal; it must hold the damaged file byte for byte, while the new database lists no sites and
 * asks for the terms again.
 */
async function expectRecovered(home: string, damaged: Buffer): Promise<void> {
  const app = await launch({ home })
  // The window that showed at the start has made way for the dialog.
  await expect.poll(() => app.journal()).toContain('base préservée')
  await attach(app)
  await app.page.getByText('J’accepte ces conditions').click()
  expect(await app.ask('listSites')).toEqual([])
  const archive = /base préservée \((.+)\), nouvelle base/.exec(app.journal())![1]!
  expect(readdirSync(archive)).toEqual(['quillbeam.db'])
  expect(readFileSync(join(archive, 'quillbeam.db')).equals(damaged)).toBe(true)
  await app.desk.asked(archive)
  expect(await app.quit()).toBe(0)
  // The recovery's own record must be gone once it is complete.
  expect(existsSync(join(app.data, 'quillbeam.db.recovery.json'))).toBe(false)
}

/**
 * The desk is made before the application starts, so that answers can wait there. `mkdirSync`
 * without `recursive` throws if the folder exists, so the new home must come without one.
 */
function emptyHome(): { home: string; path: string; desk: Desk } {
  const home = newHome({ newcomer: true })
  mkdirSync(join(home, 'data'))
  return { home, path: join(home, 'data', 'quillbeam.db'), desk: new Desk(home) }
}

/** What follows the database's name in each file that begins with it. */
function filesOf(app: Application): string[] {
  const names = readdirSync(app.data).toSorted()
  return names.filter((name) => name.startsWith('quillbeam.db')).map((name) => name.slice('quillbeam.db'.length))
}
