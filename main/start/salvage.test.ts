import { copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterAll, expect, test } from 'vitest'
import type { SiteState } from '../../core/siteState.ts'
import { Base, ENCRYPTION_NONE } from '../app/database.ts'
import { writeFrenchFile } from '../app/testing/olderDatabases.ts'
import type { Losses } from './mendedSites.ts'
import { salvage } from './salvage.ts'

const PAGE = 4096
const SITES = ['parc', 'gym', 'quai']

const home = mkdtempSync(join(tmpdir(), 'quillbeam-salvage-'))
afterAll(() => rmSync(home, { recursive: true }))

/** Each action says its own name in a text long enough for a page to hold only some. */
const actionsOf = (site: string, length = 12) =>
  Array.from({ length }, (_, at) => ({
    id: `${site}-${at}`,
    postponements: [],
    description: `«${site}-${at}» `.repeat(60),
  }))

const sound = soundFile()

test('with any one page gone, only what stood on that page is missing, and all of that is told', () => {
  const once: string[] = []
  for (let page = 0; page < sound.length / PAGE; page++) {
    const lost = sound.subarray(page * PAGE, (page + 1) * PAGE)
    const damaged = Buffer.from(sound).fill('rubbish', page * PAGE, (page + 1) * PAGE)
    const base = salvaged(damaged)
    const losses = base.getDoc<Losses>('settings', 'losses')!
    for (const site of SITES) {
      const found = base.getDoc<SiteState>('state', site)!.actions.map(({ id }) => id)
      const missing = actionsOf(site).filter(({ id }) => !found.includes(id))
      for (const { id } of missing) expect(lost.includes(`«${id}»`)).toBe(true)
      once.push(...missing.map(({ id }) => id))
      const told = losses.sites.find(({ id }) => id === site)
      expect(told?.records.actions ?? 0).toBe(missing.length)
      // Its place in the catalogue can be made anew, but not the way to its folder.
      const { name, dir } = base.getDoc<{ name: string; dir: string | null }>('site', site)!
      expect([name, dir]).toEqual([`Chantier ${site}`, told?.entry ? null : `/${site}`])
      if (told?.entry) expect(lost.includes(`"dir":"/${site}"`)).toBe(true)
    }
    expect(losses.unnamed).toBeUndefined()
    expect(base.getSecret('key') === null).toBe(losses.secrets)
    expect(base.getDoc('settings', 'app') === null).toBe(losses.settings)
    expect([base.hasDoc('site', 'deleted'), base.hasDoc('state', 'deleted')]).toEqual([false, false])
    // What is new must never take the number of a lost record that a window may still know.
    expect(base.records.add('parc', '{}')).toBeGreaterThan(1_000_000)
    base.close()
  }
  expect(once.toSorted()).toEqual(
    SITES.flatMap((site) => actionsOf(site))
      .map(({ id }) => id)
      .toSorted(),
  )
})

test('where the names of the documents are gone as well, nobody says that nothing else is missing', () => {
  const db = new DatabaseSync(join(home, 'sound.db'))
  const roots = db.prepare(`SELECT rootpage FROM sqlite_schema WHERE tbl_name = 'documents'`).all()
  db.close()
  const damaged = Buffer.from(sound)
  for (const { rootpage } of roots) damaged.fill('rubbish', (Number(rootpage) - 1) * PAGE, Number(rootpage) * PAGE)
  const base = salvaged(damaged)
  expect(base.getDoc('settings', 'losses')).toMatchObject({ unnamed: 'some' })
  expect(sitesIn(base)).toHaveLength(SITES.length)
})

test('the log counts, also where little is left beside it; rubbish gives an empty database', () => {
  const path = join(home, 'live.db')
  const live = Base.open(path, ENCRYPTION_NONE)
  live.putDoc('site', 'parc', 'parc', { id: 'parc', name: 'Parc' })
  const [file, log] = [readFileSync(path), readFileSync(`${path}-wal`)]
  live.close()
  for (const left of [file, Buffer.from(file).fill('rubbish'), Buffer.alloc(0)]) {
    expect(sitesIn(salvaged(left, log))).toEqual(['Parc'])
  }
  for (const rubbish of ['', 'x', 'No database. '.repeat(5000)]) {
    const base = salvaged(Buffer.from(rubbish))
    expect(base.getDoc('settings', 'losses')).toMatchObject({ unnamed: 'all', sites: [] })
    expect(sitesIn(base)).toEqual([])
  }
})

test('a file of the first versions is carried forward, also without its version', () => {
  const path = join(home, 'french.db')
  writeFrenchFile(path, home)
  const french = readFileSync(path)
  // The page after the first holds nothing but the version.
  const base = salvaged(french.fill('rubbish', PAGE, 2 * PAGE))
  expect(base.getDoc<SiteState>('state', 'parc')?.actions.map(({ ref }) => ref)).toEqual(['A-001', 'A-002'])
  expect(sitesIn(base)).toEqual(['Résidence du Parc', 'Gymnase'])
})

function soundFile(): Buffer {
  const path = join(home, 'sound.db')
  const base = Base.open(path, ENCRYPTION_NONE)
  base.putDoc('settings', 'app', null, { firmName: 'Cabinet Roche' })
  base.putSecret('key', 'word')
  for (const id of ['deleted', ...SITES]) {
    const site = { id, name: `Chantier ${id}`, code: 'ABC', meetingCadence: '' }
    base.putDoc('site', id, id, { id, name: site.name, code: 'ABC', dir: `/${id}` })
    base.putDoc('state', id, id, {
      version: 3,
      site,
      sites: [site],
      actions: actionsOf(id, id === 'deleted' ? 60 : 12),
    })
  }
  // What it leaves behind on pages that are free now must not come back.
  base.delDoc('site', 'deleted')
  base.delDoc('state', 'deleted')
  base.close()
  return readFileSync(path)
}

function salvaged(file: Buffer, log?: Buffer): Base {
  const copy = join(home, 'copy.db')
  writeFileSync(copy, file)
  if (log) writeFileSync(`${copy}-wal`, log)
  const fresh = salvage(copy, log ? ['', '-wal'] : [''], join(home, 'workshop'))
  copyFileSync(fresh, join(home, 'fresh.db'))
  return Base.open(join(home, 'fresh.db'), ENCRYPTION_NONE)
}

function sitesIn(base: Base): string[] {
  const names = base.listDocs<{ name: string }>('site').map(({ value }) => value.name)
  base.close()
  return names
}
