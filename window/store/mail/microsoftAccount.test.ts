import { afterEach, beforeEach, expect, test } from 'vitest'
import { aStakeholder } from '../../../core/worksheets/testSite.ts'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { translator } from '../../../locales/text.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { settled, startedStore, type Store } from '../../testing/freshStore.ts'

// What the main part answers later: about the mailbox, and with a model's version of a worksheet.

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Store &
  typeof import('./microsoftAccount.ts') &
  typeof import('./announceNewMail.ts') &
  typeof import('../worksheets/reviewWorksheet.ts') &
  typeof import('../worksheets/askQuestion.ts')

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  parc = main.addSite('Parc')
  store = await startedStore(
    async () => ({ ...(await import('./microsoftAccount.ts')), ...(await import('./announceNewMail.ts')) }),
    () => import('../worksheets/reviewWorksheet.ts'),
    () => import('../worksheets/askQuestion.ts'),
  )
  await store.openSite(parc.id)
  main.asked.length = 0
})

afterEach(() => main.stop())

const reviewed = ({ id }: Worksheet) => expect.poll(() => store.getState().rewrites[id]?.state).not.toBe('in-progress')

/** Asks a question, and lets the test answer for the model. */
function review() {
  const answer = Promise.withResolvers<Worksheet>()
  // The request leaves once the site is saved, which may be after the test has made it fail.
  answer.promise.catch(() => {})
  main.instead.rewriteWithModel = () => answer.promise
  const worksheet = store.ask('Quels points traînent ?')!
  store.startReview(worksheet.id, {} as never, worksheet)
  return { ...answer, worksheet }
}

test('a model’s version replaces the first one, and a failure is told and leaves it', async () => {
  const { worksheet, resolve } = review()
  resolve({ ...worksheet, title: 'Relu', model: 'gpt' })
  await reviewed(worksheet)
  expect(store.getState().worksheets[0]).toMatchObject({ title: 'Relu' })
  expect(store.getState().settings.lastCall).toMatchObject({ ok: true })

  const second = review()
  second.reject(new Error('model_upstream_429'))
  await reviewed(second.worksheet)
  const { worksheets, rewrites, toasts, settings } = store.getState()
  expect(worksheets[0]).toEqual(second.worksheet)
  expect(rewrites[second.worksheet.id]).toMatchObject({ state: 'failed' })
  expect(settings.lastCall).toMatchObject({ ok: false })
  expect(toasts.at(-1)?.detail).toMatch(/crédit épuisé — la première version de la feuille est conservée/)

  const third = review()
  third.reject(new Error('worksheet_too_long'))
  await reviewed(third.worksheet)
  const reason = 'la feuille est trop longue pour être relue par un modèle'
  expect(store.getState().rewrites[third.worksheet.id]).toMatchObject({ state: 'failed', reason })
  expect(store.worksheetRewritable(store.getState(), third.worksheet.id)).toBe(false)
  expect(store.getState().toasts).toEqual(toasts)
})

test('a review ends with its site, but not because another one could not be opened', async () => {
  const lost = review()
  await store.openSite(gare.id)
  const here = review()
  // Both sites have an F-001 of their own.
  lost.resolve({ ...here.worksheet, title: 'Relu ailleurs' })
  await settled()
  expect(store.getState().worksheets).toEqual([here.worksheet])

  main.instead.loadState = () => Promise.reject(new Error('filesystem'))
  await store.openSite(parc.id)
  here.resolve({ ...here.worksheet, title: 'Relu' })
  await reviewed(here.worksheet)
  expect(store.getState()).toMatchObject({ site: { id: gare.id }, worksheets: [{ title: 'Relu' }] })
})

test('a fetch is journalled on the site whose mailbox it was', async () => {
  await store.openSite(gare.id)
  store.noteFetch(0)
  store.noteFetch(2)
  store.noteFetch(0, 'm365_delai', parc.id)
  await settled()
  await store.persistNow()
  expect(main.stored(gare.id)?.journal).toMatchObject([{ title: 'Boîte relevée — 2 nouveaux messages' }])
  expect(main.stored(parc.id)?.journal[0]).toMatchObject({ title: 'Relevé de la boîte impossible' })
})

test('that the user must sign in is told once to somebody who is there, and journalled until it changes', async () => {
  const told = () => store.getState().toasts.map(({ title }) => title)
  const journalled = () => store.getState().journal.filter(({ kind }) => kind === 'email').length
  const fail = async (error: string, before?: string) => {
    const link = { folderId: null, folderName: '', inbox: true, fetchedAt: '2026-07-12T16:05:00Z', failure: error }
    main.sites.linkMail(parc.id, link)
    store.takeFetched({ siteId: parc.id, newCount: 0, error, ...(before && { before }) })
    await settled()
  }
  await fail('fetch failed')
  await fail('connect ECONNREFUSED', 'fetch failed')
  expect(journalled()).toBe(1)
  dispatchEvent(new Event('pointermove'))
  await settled()
  expect(told()).toEqual([])
  await fail('invalid_grant: trace 1', 'fetch failed')
  await fail('invalid_grant: trace 2', 'invalid_grant: trace 1')
  expect([journalled(), told()]).toEqual([2, []])
  dispatchEvent(new Event('pointermove'))
  await expect.poll(told).toEqual([expect.stringContaining('Reconnectez')])
  expect(store.getState().toasts[0]?.detail).toContain('depuis le dimanche 12 juillet à 16:05')
  await fail('invalid_grant: trace 3', 'invalid_grant: trace 2')
  dispatchEvent(new Event('pointermove'))
  await settled()
  expect(told()).toHaveLength(1)
})

test.each([
  ['AADSTS: needs Admin approval', 'store.toast.msConsent'],
  ['m365_delai', 'store.mailReason.signInAbandoned'],
  ['access_denied: the user declined', 'store.mailReason.signInRefused'],
  ['m365_non_enregistre', 'store.mailReason.notRegistered'],
] as const)('a sign-in that fails with "%s" says so in words', async (failure, words) => {
  main.instead.connectMicrosoft = () => Promise.reject(new Error(failure))
  expect(await store.connectMicrosoftAccount()).toBe(false)
  expect(store.getState().toasts.at(-1)?.detail).toBe(translator('fr')(words))
})

test('signing in follows the mail of a real site', async () => {
  const follows = () => main.asked.filter(({ name }) => name === 'trackMail').map(({ args }) => args)
  main.instead.connectMicrosoft = () => ({ name: 'Jeanne', email: 'jeanne@morel.example' })
  expect(await store.connectMicrosoftAccount()).toBe(true)
  expect(follows()).toEqual([[parc.id, []]])
  store.set((state) => void (state.catalog = state.catalog.map((entry) => ({ ...entry, tutorial: true }))), false)
  store.setMicrosoftAccount(null)
  expect(follows()).toHaveLength(1)
})

test('whoever becomes one of the site’s people is followed at once', async () => {
  const followed = () => main.asked.findLast(({ name }) => name === 'trackMail')?.args[1] as string[]
  main.sites.linkMail(parc.id, { folderId: null, folderName: '', inbox: true })
  store.set((state) => {
    state.catalog = [main.sites.get(parc.id)]
    state.site = { ...state.site, clientEmail: 'moa@x.fr', designerEmail: 'moe@x.fr' }
    state.stakeholders = [aStakeholder('GO', { email: 'Moussa@rozec.example' })]
  })
  store.takeFetched({ siteId: parc.id, newCount: 0 })
  expect(followed()).toEqual(['moa@x.fr', 'moe@x.fr', 'moussa@rozec.example'])
})

test('the sites keep their places when a fetch has brought one to the head of the catalogue', async () => {
  const before = store.getState().catalog.map(({ id }) => id)
  const listed = [{ ...gare, id: 'nouveau' }, ...store.getState().catalog.slice(1).toReversed()]
  main.instead.listSites = () => Promise.resolve(listed)
  await store.refreshCatalog()
  expect(store.getState().catalog.map(({ id }) => id)).toEqual([...before, 'nouveau'])
})
