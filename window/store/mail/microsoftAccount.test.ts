/*
 * Drives the Microsoft account, sign-in and mail-following code through a started store, against a
 * simulated main part. Each test begins with two sites, Gare and Parc, of which Parc is open. It
 * then changes what the main part holds or answers, and reads the outcome from the store's state,
 * its toasts, the stored sites or the calls that reached the main part. Much of this happens
 * asynchronously, so the tests wait with settled() or poll before they look.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { aStakeholder } from '../../../core/worksheets/testSite.ts'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { translator } from '../../../locales/text.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { settled, startedStore, type Store } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Store & typeof import('./microsoftAccount.ts') & typeof import('./announceNewMail.ts')

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  parc = main.addSite('Parc')
  store = await startedStore(
    () => import('./microsoftAccount.ts'),
    () => import('./announceNewMail.ts'),
  )
  await store.openSite(parc.id)
  // Calls made while the store started and Parc was opened would otherwise mix with those that a
  // test looks for.
  main.asked.length = 0
})

afterEach(() => main.stop())

test('a fetch is journalled on the site whose mailbox it was', async () => {
  await store.openSite(gare.id)
  // A fetch without news or failure leaves no entry: Gare's journal must hold exactly one, for the
  // 2 messages.
  store.noteFetch(0)
  store.noteFetch(2)
  // Parc is named while Gare is open, so the failure has to reach a site that isn't on screen.
  store.noteFetch(0, 'm365_delai', parc.id)
  await settled()
  await store.persistNow()
  expect(main.stored(gare.id)?.journal).toMatchObject([{ title: 'Boîte relevée — 2 nouveaux messages' }])
  expect(main.stored(parc.id)?.journal[0]).toMatchObject({ title: 'Relevé de la boîte impossible' })
})

test('that the user must sign in is told once to somebody who is there, and journalled until it changes', async () => {
  const told = () => store.getState().toasts.map(({ title }) => title)
  const journalled = () => store.getState().journal.filter(({ kind }) => kind === 'email').length
  // Plays one failed fetch. The failure is also put on the site's mail link, since unreadMailbox
  // and isSignInWanted read it from there; `before` is the failure of the fetch before.
  const fail = async (error: string, before?: string) => {
    const link = { folderId: null, folderName: '', inbox: true, fetchedAt: '2026-07-12T16:05:00Z', failure: error }
    main.sites.linkMail(parc.id, link)
    store.takeFetched({ siteId: parc.id, newCount: 0, error, ...(before && { before }) })
    await settled()
  }
  // Two network errors with different texts count as one lasting state, hence a single entry.
  // Signing in would not help, so even a present user gets no toast.
  await fail('fetch failed')
  await fail('connect ECONNREFUSED', 'fetch failed')
  expect(journalled()).toBe(1)
  dispatchEvent(new Event('pointermove'))
  await settled()
  expect(told()).toEqual([])
  // The cause changes to an expired session, which adds the second entry. The next failure differs
  // in its trace alone and adds none.
  await fail('invalid_grant: trace 1', 'fetch failed')
  await fail('invalid_grant: trace 2', 'invalid_grant: trace 1')
  expect([journalled(), told()]).toEqual([2, []])
  // The toast was held back until now: askToSignIn waits for somebodyThere(), and a pointer
  // movement is such a sign.
  dispatchEvent(new Event('pointermove'))
  await expect.poll(told).toEqual([expect.stringContaining('Reconnectez')])
  expect(store.getState().toasts[0]?.detail).toContain('depuis le dimanche 12 juillet à 16:05')
  // The remembered mark that the user was asked keeps the same expired session from bringing a
  // second toast.
  await fail('invalid_grant: trace 3', 'invalid_grant: trace 2')
  dispatchEvent(new Event('pointermove'))
  await settled()
  expect(told()).toHaveLength(1)
})

// The consent check ignores case, so "Admin" matches it. The last failure fits none of
// signInReason's own cases and is worded by mailReason.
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
  // For a tutorial site setMicrosoftAccount skips followMail, so the count of calls stays at one.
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
  // A fetch that brought nothing is enough to pass on the present addresses. The stakeholder's
  // goes out in lower case.
  store.takeFetched({ siteId: parc.id, newCount: 0 })
  expect(followed()).toEqual(['moa@x.fr', 'moe@x.fr', 'moussa@rozec.example'])
})

test('the sites keep their places whichever was written last, which is the one that a new window opens', async () => {
  // Gare gets the earlier creation date, so it stands before Parc whichever of the two is written
  // last.
  main.base.putDoc('site', parc.id, parc.id, { ...parc, createdAt: '2026-03-02' })
  main.base.putDoc('site', gare.id, gare.id, { ...gare, createdAt: '2026-02-02' })
  // Unlinking the mail is the write that makes a site the latest. Parc comes twice, so that the
  // choice has to change in both directions.
  for (const { id } of [parc, gare, parc]) {
    await settled()
    main.sites.linkMail(id, null)
    await store.refreshCatalog()
    // The new window must choose its site without anything remembered in this browser storage.
    localStorage.clear()
    const next = await startedStore()
    expect(next.getState().site.id).toBe(id)
    for (const { getState } of [store, next]) {
      expect(getState().catalog.map((site) => site.id)).toEqual(['kpr', gare.id, parc.id])
    }
  }
})
