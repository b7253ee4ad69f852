import { mkdirSync, mkdtempSync, realpathSync, renameSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Base, ENCRYPTION_REFUSED } from './database.ts'
import { resolvedPath } from './realPaths.ts'
import { relocatePaths, Sites } from './sites.ts'

let home: string
let base: Base
let sites: Sites
let stopped: string[]

beforeEach(() => {
  home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-sites-')))
  for (const folder of ['Parc/Lot 2', 'Parc annexe', 'Gare']) mkdirSync(join(home, folder), { recursive: true })
  base = Base.open(':memory:', ENCRYPTION_REFUSED)
  stopped = []
  sites = new Sites(base, (id) => stopped.push(id))
})
afterEach(() => {
  base.close()
  rmSync(home, { recursive: true })
})

test('a folder is one site, whichever way leads to it, and none lies in another', () => {
  const parc = sites.open(join(home, 'Parc'))
  expect(parc).toMatchObject({ name: 'Parc', code: 'PAR', dir: join(home, 'Parc') })
  symlinkSync(join(home, 'Parc'), join(home, 'lien'))
  expect(sites.open(join(home, 'lien'))).toEqual(parc)
  expect(() => sites.open(join(home, 'Parc', 'Lot 2'))).toThrow('site_conflict')
  expect(() => sites.open(home)).toThrow('site_conflict')
  expect(sites.open(join(home, 'Parc annexe')).code).toBe('PAR2')
  writeFileSync(join(home, 'plan.pdf'), '')
  expect(() => sites.open(join(home, 'plan.pdf'))).toThrow('site_unknown')
  expect(() => sites.open(join(home, 'absent'))).toThrow('ENOENT')

  // The folder is gone, its place is still taken.
  rmSync(join(home, 'Parc'), { recursive: true })
  expect(resolvedPath(join(home, 'lien/../Parc/Lot 3'))).toBe(join(home, 'Parc', 'Lot 3'))
  expect(() => sites.open(home)).toThrow('site_conflict')
  expect(sites.list()).toHaveLength(2)
})

test('a folder whose site was forgotten goes on under the code of its reports', () => {
  mkdirSync(join(home, 'Parc annexe/Comptes-rendus'))
  writeFileSync(join(home, 'Parc annexe/Comptes-rendus/PAR2-001.pdf'), '')
  expect(['Parc annexe', 'Parc'].map((name) => sites.open(join(home, name)).code)).toEqual(['PAR2', 'PAR'])
})

test('a site keeps its place while work or a recording runs on it', async () => {
  const { id } = sites.open(join(home, 'Parc'))
  let finish = (): void => {}
  const work = sites.work(id, () => new Promise<void>((resolve) => (finish = resolve)))
  const failed = sites.work(id, () => {
    throw new Error('source_changed')
  })
  await expect(failed).rejects.toThrow('source_changed')
  for (const change of [
    () => sites.archive(id, true),
    () => sites.reconnect(id, join(home, 'Gare')),
    () => sites.delete(id),
  ]) {
    expect(change).toThrow('site_busy')
  }
  finish()
  await work
  sites.record(id, true)
  expect(() => sites.archive(id, true)).toThrow('site_busy')
  sites.clearRecordings()

  const archived = sites.archive(id, true)
  expect(archived.archivedAt).toBeDefined()
  expect(sites.archive(id, true)).toEqual(archived)
  expect(stopped).toEqual([id])
  for (const change of [
    () => sites.writable(id),
    () => sites.record(id, true),
    () => sites.reconnect(id, join(home, 'Gare')),
    () => sites.delete(id),
  ]) {
    expect(change).toThrow('site_archived')
  }
  await expect(sites.work(id, () => 'never')).rejects.toThrow('site_archived')
  sites.record(id, false)
  expect(sites.archive(id, false)).not.toHaveProperty('archivedAt')
})

test('a moved folder takes along every path that is kept about its site', () => {
  const { id } = sites.open(join(home, 'Parc'))
  const gare = sites.open(join(home, 'Gare'))
  const state = (dir: string): object => ({
    version: 3,
    pieces: [
      { href: join(home, dir, 'plan.pdf'), title: join(home, dir) },
      { href: join(home, 'Parc annexe/plan.pdf') },
      { href: 'https://example.fr/Parc' },
    ],
    reportDraft: { source: { paths: [join(home, dir), join(home, dir, 'a/b.mp3')] } },
    folderLists: [{ files: [{ path: join(home, dir, 'Suivi.xlsx') }], former: join(home, dir, 'Suivi v2.xlsx') }],
  })
  base.putDoc('state', id, id, state('Parc'))
  base.putDoc('cr_issued', 'k', id, { pdf: join(home, 'Parc/CR.pdf') })
  base.putDoc('cr_issued', 'l', gare.id, { pdf: join(home, 'Parc/CR.pdf') })
  const judged = (dir: string): string => `${join(home, dir, 'note.txt')}|2026-12-01|12|c0ffee00`
  const owed = (dir: string): object => ({ revision: judged(dir), file: { path: join(home, dir, 'note.txt') } })
  base.putDoc('judgment', `${id}|${judged('Parc')}`, id, { kind: 'note' })
  base.putDoc('judgment_owed', `${id}|${judged('Parc')}`, id, owed('Parc'))
  renameSync(join(home, 'Parc'), join(home, 'Parc 2027'))

  expect(() => sites.reconnect(id, join(home, 'Gare'))).toThrow('site_conflict')
  const moved = sites.reconnect(id, join(home, 'Parc 2027'))
  expect(moved).toMatchObject({ id, dir: join(home, 'Parc 2027'), previousDir: join(home, 'Parc') })
  const expected = state('Parc 2027') as { pieces: { title?: string }[] }
  expected.pieces[0]!.title = join(home, 'Parc')
  expect(base.getDoc('state', id)).toEqual(expected)
  expect(base.getDoc('cr_issued', 'k')).toEqual({ pdf: join(home, 'Parc 2027/CR.pdf') })
  expect(base.getDoc('cr_issued', 'l')).toEqual({ pdf: join(home, 'Parc/CR.pdf') })
  expect(base.getDoc('judgment', `${id}|${judged('Parc 2027')}`)).toEqual({ kind: 'note' })
  expect(base.listDocs('judgment_owed')).toMatchObject([
    { id: `${id}|${judged('Parc 2027')}`, value: owed('Parc 2027') },
  ])
  expect(sites.reconnect(id, join(home, 'Parc 2027')).previousDir).toBe(join(home, 'Parc 2027'))

  const tutorial = sites.open(join(home, 'Parc annexe'), true)
  expect(tutorial).toMatchObject({ code: 'EX', tutorial: true })
  expect(() => sites.reconnect(tutorial.id, home)).toThrow('site_unsupported')
  expect(() => sites.archive(tutorial.id, true)).toThrow('site_unknown')
})

test('a site whose folder was forgotten is linked to it again, and its paths stay', () => {
  const state = { version: 3, pieces: [{ href: join(home, 'Parc/plan.pdf') }] }
  base.putDoc('site', 'parc', 'parc', { id: 'parc', name: 'Parc', code: 'PAR', dir: null })
  base.putDoc('state', 'parc', 'parc', state)
  expect(sites.reconnect('parc', join(home, 'Parc'))).toMatchObject({ dir: join(home, 'Parc') })
  expect(base.getDoc('state', 'parc')).toEqual(state)
})

test('a site whose document is of another version is left alone', () => {
  const { id } = sites.open(join(home, 'Parc'))
  base.putDoc('state', id, id, { version: 4 })
  base.putDoc('state', 'kpr', 'kpr', { version: 3 })
  sites.writable('kpr')
  for (const change of [
    () => sites.writable(id),
    () => sites.archive(id, true),
    () => sites.reconnect(id, join(home, 'Gare')),
    () => sites.delete(id),
  ]) {
    expect(change).toThrow('state_version_unsupported')
  }
  expect(() => sites.writable('autre')).toThrow('site_unknown')
})

test('a deleted site leaves nothing but its folder and the records of what was issued', () => {
  const { id } = sites.open(join(home, 'Parc'))
  for (const kind of ['state', 'judgment', 'execution', 'provenance', 'cr_issued']) {
    base.putDoc(kind, kind === 'state' ? id : kind, id, { version: 3 })
  }
  sites.delete(id)
  const left = ['site', 'state', 'judgment', 'execution', 'provenance', 'cr_issued'].filter(
    (kind) => base.listDocs(kind).length > 0,
  )
  expect(left).toEqual(['cr_issued'])
  expect(sites.open(join(home, 'Parc')).id).not.toBe(id)
})

test('only what stands under the name of a path is moved', () => {
  const value = { dir: '/a', note: '/a/b', paths: ['/a/b', '/ab'], deep: [{ pdf: '/a/../c' }], path: null }
  expect(relocatePaths(value, '/a', '/z')).toEqual({
    dir: '/z',
    note: '/a/b',
    paths: ['/z/b', '/ab'],
    deep: [{ pdf: '/a/../c' }],
    path: null,
  })
})
