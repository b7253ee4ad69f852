/*
 * Checks how a site's folder is recognised, what linking sends and announces, and where late
 * answers end up. Each test gets a new main part and a new store with Gare Sud open. The main part
 * records the calls in asked, and a test replaces its answers through instead.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CatalogEntry, MailFolder } from '../../../bridge/bridgeRecords.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { freshStore, type Store } from '../../testing/freshStore.ts'

let main: MainPart
let gare: CatalogEntry
let parc: CatalogEntry
let store: Store
let mailbox: typeof import('./linkMailbox.ts')

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare Sud')
  parc = main.addSite('Parc')
  // The default answer to a link; tests that need a refusal or a delay put their own in its place.
  main.instead.linkMail = () => true
  store = await freshStore()
  // A static import would run before this hook, and so before there is a fresh store.
  mailbox = await import('./linkMailbox.ts')
  await store.initialize()
  await store.openSite(gare.id)
  // Forgets the calls made while starting up, so that the tests count only their own.
  main.asked.length = 0
})
afterEach(() => main.stop())

const site = () => ({ siteId: gare.id, code: 'GSD', name: 'Gare Sud' })
const folder = (name: string): MailFolder => ({ id: name, name, depth: 0, total: 0 })
const calls = (name: string) => main.asked.filter((call) => call.name === name).map(({ args }) => args)
const notices = () => store.getState().toasts.map(({ title, detail }) => [title, detail])

// In lower case, 'chantier gare sud 2' contains the name. 'gsd-suivi' splits at the hyphen into
// 'gsd' and 'suivi', but 'gsd_vieux' stays one word, since \W does not match an underscore.
test.each([
  [['Archives', 'Chantier gare sud 2'], 'Chantier gare sud 2'],
  [['GSDX', 'GSD-suivi'], 'GSD-suivi'],
  [['Archives', 'GSD_vieux'], undefined],
])('of the folders %s, the site’s own is %s', (names, found) => {
  expect(mailbox.folderOfSite(names.map(folder), site())?.name).toBe(found)
})

test('without a folder the site is linked to the inbox, whatever was ticked, and followed at once', async () => {
  await mailbox.linkMailbox(site(), null, false)
  expect(calls('linkMail')).toEqual([[gare.id, { folderId: null, folderName: 'Boîte de réception', inbox: true }]])
  expect(calls('trackMail')).toEqual([[gare.id, []]])
  expect(notices()).toEqual([['Boîte liée', 'Boîte de réception, expéditeurs du chantier']])

  // The refusal comes as a code, and the notice has to put it into words.
  main.instead.linkMail = () => Promise.reject(new Error('m365_non_connecte'))
  await mailbox.linkMailbox(site(), folder('GSD'), false)
  expect(notices().at(-1)).toEqual(['Boîte non liée', expect.stringContaining('Aucun compte Microsoft')])
})

test('what comes back after another site was opened is about the one that it was asked for', async () => {
  // Held open by hand, so that both answers arrive after the other site was opened.
  const fetched = Promise.withResolvers<unknown>()
  main.instead.fetchMail = () => fetched.promise
  const fetching = mailbox.fetchMailbox(site())
  const linked = Promise.withResolvers<boolean>()
  main.instead.linkMail = () => linked.promise
  const linking = mailbox.linkMailbox(site(), folder('GSD'), true)
  await store.openSite(parc.id)
  // Opening Parc may make calls of its own, which must not count below.
  main.asked.length = 0
  fetched.resolve({ siteId: gare.id, newCount: 2 })
  linked.resolve(true)
  await Promise.all([fetching, linking])
  // Linking starts to follow the mail only if its site is still open.
  expect(calls('trackMail')).toEqual([])
  // The store now holds Parc's journal; the entry must go to the stored one of Gare Sud instead.
  expect(store.getState().journal).toEqual([])
  expect(notices()).toContainEqual(['Boîte relevée', 'GSD — 2 nouveaux messages au dossier'])
  await expect
    .poll(() => main.stored(gare.id)?.journal)
    .toMatchObject([{ title: 'Boîte relevée — 2 nouveaux messages' }])
})
