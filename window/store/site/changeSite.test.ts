/*
 * Checks how changes reach a site's stored document when that site is not on screen, is being
 * opened or stands still. Each test starts with a new main part and store that have visited parc,
 * then gare, so parc is in the background until a test opens it. Putting a function in
 * `main.instead` replaces an operation of the main part, and deleting it brings the usual one
 * back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { aReport } from '../../../core/worksheets/testSite.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { type Store, storeAfterVisiting } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Store

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  parc = main.addSite('Parc')
  store = await storeAfterVisiting(parc, gare)
})

afterEach(() => {
  vi.useRealTimers()
  main.stop()
})

/**
 * Appends to the list as the change finds it, so a lost, repeated or misplaced change shows in the
 * result.
 */
const remind = (company: string) =>
  store.changeSite(parc.id, (site) => void (site.reminded = [...site.reminded, company]))
const full = () => Promise.reject(new Error('filesystem'))

test('changes that come at once are all made, in their order', async () => {
  await Promise.all(['Rozec', 'Martin', 'Le Goff'].map(remind))
  expect(main.stored(parc.id)?.reminded).toEqual(['Rozec', 'Martin', 'Le Goff'])
  expect(store.getState().reminded).toEqual([])
})

test('a change that cannot be stored holds up the closing, is told, and is made by itself when it can be', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  main.instead.changeState = full
  // Settles only once both changes are stored, hence awaited after the main part can write again.
  const made = Promise.all([remind('Rozec'), remind('Martin')])
  await expect(store.persistNow()).rejects.toThrow('state_save_failed')
  await vi.advanceTimersByTimeAsync(5000)
  // A single notice, though two changes are waiting.
  await expect.poll(() => store.getState().toasts).toMatchObject([{ title: 'Enregistrement impossible' }])
  delete main.instead.changeState
  await vi.advanceTimersByTimeAsync(5000)
  await made
  expect(main.stored(parc.id)?.reminded).toEqual(['Rozec', 'Martin'])
})

test('a site opens with what it is owed, and with what comes while it is read', async () => {
  main.instead.changeState = full
  void remind('Rozec')
  const read = Promise.withResolvers<unknown>()
  main.instead.loadState = vi.fn(() => read.promise)
  const opening = store.openSite(parc.id)
  await expect.poll(() => main.instead.loadState).toHaveBeenCalled()
  delete main.instead.changeState
  // Taken before either change could be stored: what the opening reads has neither name, and both
  // must be added to it.
  const stored = main.stored(parc.id)
  void remind('Martin')
  read.resolve(stored)
  await opening
  await store.persistNow()
  expect(main.stored(parc.id)?.reminded).toEqual(['Rozec', 'Martin'])
})

test('a change waits while the open site stands still', async () => {
  await store.openSite(parc.id)
  const dialog = Promise.withResolvers<object>()
  main.instead.reconnectSite = vi.fn(() => dialog.promise)
  const reconnecting = store.changeSiteLifecycle(parc.id, 'reconnect')
  await expect.poll(() => main.instead.reconnectSite).toHaveBeenCalled()
  const made = remind('Rozec')
  // The reconnection comes to nothing, but the change that waited for it is still made.
  dialog.resolve({ ok: false, reason: 'cancelled' })
  await Promise.all([reconnecting, made])
  expect(store.getState().reminded).toEqual(['Rozec'])
})

test('a change that throws fails alone, and one for a site that is gone ends', async () => {
  const faulty = store.changeSite(parc.id, () => {
    throw new Error('faulty')
  })
  const next = remind('Rozec')
  await expect(faulty).rejects.toThrow('faulty')
  // True tells that the change was made; below, false tells that the archived site no longer takes
  // it, without an error.
  expect(await next).toBe(true)
  expect(main.stored(parc.id)?.reminded).toEqual(['Rozec'])
  main.sites.archive(parc.id, true)
  expect(await remind('Martin')).toBe(false)
  // Would reject if the refused change were still owed.
  await store.persistNow()
})

test('a report that its site no longer takes is not answered as issued', async () => {
  const { issueReport } = await import('../reports/issueReport.ts')
  const report = aReport(1, { siteId: parc.id, status: 'draft' })
  main.sites.archive(parc.id, true)
  const options = { recipients: 2, integrityHash: 'abc' }
  expect(await issueReport({ report, newActions: [], postponed: [] }, options)).toBeNull()
  expect(main.stored(parc.id)?.reports).toEqual([])
})
