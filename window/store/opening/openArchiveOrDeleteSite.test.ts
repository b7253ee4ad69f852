import { renameSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { type Store, storeAfterVisiting } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let store: Store

beforeEach(async () => {
  main = startMainPart()
  parc = main.addSite('Parc')
  store = await storeAfterVisiting(parc)
  store.openReportDraft()
})

afterEach(() => main.stop())

test('a site whose report is being written is not archived', async () => {
  store.updateReportDraft(parc.id, { phase: 'run' })
  await store.changeSiteLifecycle(parc.id, 'archive')
  expect(main.sites.get(parc.id).archivedAt).toBeUndefined()
  expect(store.getState().toasts).toMatchObject([{ title: 'Action indisponible' }])
  store.updateReportDraft(parc.id, { phase: 'source' })
  await store.changeSiteLifecycle(parc.id, 'archive')
  expect(main.sites.get(parc.id).archivedAt).toBeDefined()
})

test('a site whose folder has moved finds its recording there', async () => {
  const recordedIn = (folder: string) => ({
    paths: [join(folder, 'Enregistrements', '1.webm')],
    label: '1',
    seconds: 9,
  })
  store.updateReportDraft(parc.id, { recorded: recordedIn(parc.dir!) })
  const moved = `${parc.dir} déplacé`
  main.instead.reconnectSite = () => {
    renameSync(parc.dir!, moved)
    return { ok: true, site: main.sites.reconnect(parc.id, moved) }
  }
  await store.changeSiteLifecycle(parc.id, 'reconnect')
  expect(store.getState().reportDraft?.recorded).toEqual(recordedIn(moved))
})
