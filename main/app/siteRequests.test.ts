import { mkdirSync, mkdtempSync, readdirSync, readFileSync, realpathSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { largeSite } from '../../core/demo/largeSite.ts'
import type { Desk, Page, Shell } from '../../desktop/shell.ts'
import { tutorialRequests } from '../demo/tutorialRequests.ts'
import { Base, ENCRYPTION_REFUSED } from './database.ts'
import { base, setEngine, setWindow } from './engine.ts'
import { setShell } from './runningShell.ts'
import { siteRequests } from './siteRequests.ts'
import { Sites } from './sites.ts'
import { systemRequests } from './systemRequests.ts'

/** What the user does in the next dialogs. */
let user: { picks?: string; saves?: string; presses?: number }
let asked: string[]
let home: string

beforeEach(() => {
  home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-requests-')))
  for (const folder of ['Parc/Lot 2', 'Gare', 'data']) mkdirSync(join(home, folder), { recursive: true })
  user = {}
  asked = []
  const desk: Partial<Desk> = {
    pick: async () => user.picks ?? null,
    save: async ({ path }) => (asked.push(path!), user.saves ?? null),
    openPath: async () => 'no program on this machine opens it',
    ask: async ({ message }) => (asked.push(message), user.presses ?? 0),
  }
  const folders: Record<string, string> = {
    userData: join(home, 'data'),
    resources: join(import.meta.dirname, '../../resources'),
  }
  setShell({ desk, folder: (which) => folders[which] ?? join(home, which) } as Shell)
  const opened = Base.open(':memory:', ENCRYPTION_REFUSED)
  setEngine({ base: opened, sites: new Sites(opened, () => {}) })
  setWindow(() => ({ id: 1 }) as Page)
})
afterEach(() => {
  base().close()
  setEngine(null)
  setWindow(() => null)
  rmSync(home, { recursive: true })
})

async function openParc(): Promise<string> {
  user.picks = join(home, 'Parc')
  const result = await siteRequests.openSite()
  if (!result?.ok) throw new Error('not opened')
  return result.site.id
}

test('opening answers with the site or with the reason why not', async () => {
  expect(await siteRequests.openSite()).toBeNull()
  const id = await openParc()
  expect(await siteRequests.openSite()).toMatchObject({ ok: true, site: { id } })
  user.picks = join(home, 'Parc/Lot 2')
  expect(await siteRequests.openSite()).toEqual({ ok: false, reason: 'conflict' })
  user.picks = join(home, 'gone')
  expect(await siteRequests.openSite()).toEqual({ ok: false, reason: 'unavailable' })
  expect(siteRequests.renameSite(id, { code: 'PF', name: 'Parc Fleuri' })).toBe(true)
  expect(() => siteRequests.renameSite(id, { code: 'PF', name: 7 } as never)).toThrow('requete_invalide')
  expect(siteRequests.renameSite('kpr', { code: 'PF', name: 'Parc Fleuri' })).toBe(false)
  expect(siteRequests.listSites()).toMatchObject([{ id, code: 'PF', name: 'Parc Fleuri' }])
  expect(() => siteRequests.archiveSite(id, 'true' as unknown as boolean)).toThrow('site_unknown')
  setWindow(() => null)
  expect(await siteRequests.openSite()).toBeNull()
})

test('a site is reconnected once the user has seen both folders and agreed', async () => {
  const id = await openParc()
  user = {}
  expect(await siteRequests.reconnectSite(id)).toEqual({ ok: false, reason: 'cancelled' })
  user = { picks: join(home, 'Gare'), presses: 0 }
  expect(await siteRequests.reconnectSite(id)).toEqual({ ok: false, reason: 'cancelled' })
  expect(asked).toEqual([expect.stringContaining(`Ancien : ${home}/Parc\nNouveau : ${home}/Gare\n`)])
  user.presses = 1
  expect(await siteRequests.reconnectSite(id)).toMatchObject({ ok: true, site: { dir: join(home, 'Gare') } })
  await expect(siteRequests.reconnectSite('absent')).rejects.toThrow('site_unknown')

  const tutorial = tutorialRequests.createTutorial()
  expect(tutorialRequests.createTutorial().id).not.toBe(tutorial.id)
  expect(await siteRequests.archiveSite(tutorial.id, true)).toEqual({ ok: false, reason: 'unavailable' })
  user.picks = join(home, 'Parc')
  expect(await siteRequests.reconnectSite(tutorial.id)).toEqual({ ok: false, reason: 'unsupported' })
})

test('an export holds the site and its document, and stays out of every site folder', async () => {
  const id = await openParc()
  const site = base().getDoc('site', id)
  const target = join(home, 'Parc.json')
  writeFileSync(target, 'an older export')
  user.saves = join(home, 'Gare/Parc.json')
  expect(await siteRequests.exportSite(id)).toBe(user.saves)
  expect(readFileSync(user.saves, 'utf8')).toBe(
    JSON.stringify({ format: 'quillbeam-archive-v1', site, state: null }, null, 2),
  )

  const state = { ...largeSite({ pieces: 12, length: 300, actions: 8, journal: 2 }, id), unknown: { kept: [1, []] } }
  siteRequests.saveState(id, state)
  user.saves = target
  expect(await siteRequests.exportSite(id)).toBe(target)
  expect(readFileSync(target, 'utf8')).toBe(JSON.stringify({ format: 'quillbeam-archive-v1', site, state }, null, 2))
  expect(readdirSync(home).filter((name) => name.includes('.tmp'))).toEqual([])
  expect(asked).toEqual(['Parc.json', 'Parc.json'])

  for (const closed of ['Parc/Parc.json', 'data/Parc.json']) {
    user.saves = join(home, closed)
    await expect(siteRequests.exportSite(id)).rejects.toThrow('archive_export_outside_dossier')
  }
  user = {}
  expect(await siteRequests.exportSite(id)).toBeNull()
})

test('a site’s folder that the system fails to open is told in the user’s language', async () => {
  await openParc()
  expect(await systemRequests.openFile(join(home, 'Parc'))).toBe('Aucun programme de cet ordinateur n’a pu l’ouvrir.')
})
