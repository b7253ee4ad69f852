/*
 * Drives `Identity` through real sign-ins against a local server that plays Microsoft and is
 * shared by all tests. Each test gets its own in-memory database and a desk that records addresses
 * in `opened` instead of showing them. A sign-in thus runs in two halves: `connect` leaves a page
 * in `opened`, then the test answers it as the person would, which lets `connect` finish and store
 * the tokens.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Shell } from '../../desktop/shell.ts'
import { Base, ENCRYPTION_NONE } from '../app/database.ts'
import { base, setEngine } from '../app/engine.ts'
import { setShell } from '../app/runningShell.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { Sites } from '../app/sites.ts'
import { detour } from '../models/testing/detour.ts'
import { Identity, SECRET_CACHE } from './microsoftSignIn.ts'
import { OWNER } from './testing/standInMailbox.ts'
import { CLIENT_ID, Microsoft } from './testing/standInMicrosoft.ts'

let microsoft: Microsoft
let endDetour: () => void
let keyStore: boolean
/** The pages that were opened in the browser. */
let opened: string[]

beforeAll(async () => {
  microsoft = await Microsoft.start()
  endDetour = detour(microsoft.port, microsoft.certificate.cert)
})
afterAll(() => {
  endDetour()
  microsoft.stop()
})
beforeEach(() => {
  ;[keyStore, opened] = [true, []]
  // The server outlives each test, so its switches are put back here. Tokens this short-lived fall
  // within the library's renewal margin, so `accessToken` asks the server instead of the cache.
  Object.assign(microsoft, { expiresIn: 60, revoked: false, renewing() {} })
  const desk = { vault: { available: () => keyStore }, openAddress: async (page: string) => void opened.push(page) }
  setShell({ desk } as Shell)
  const database = Base.open(':memory:', ENCRYPTION_NONE)
  setEngine({ base: database, sites: new Sites(database, () => {}) })
})
afterEach(() => {
  base().close()
  setEngine(null)
})

/**
 * Takes the page out of the list, so that a second sign-in in the same test waits for its own.
 */
async function nextPage(): Promise<string> {
  await expect.poll(() => opened.length).toBeGreaterThan(0)
  return opened.shift()!
}

async function signedIn(identity = new Identity(CLIENT_ID), person = OWNER): Promise<Identity> {
  // Not awaited yet: it settles only once the page below has been answered.
  const account = identity.connect()
  const page = await nextPage()
  expect(new URL(page).searchParams.get('prompt')).toBe('select_account')
  expect(await microsoft.signIn(page, person)).toMatch(/^<!doctype html><meta charset="utf-8">.*est connecté à/s)
  expect(await account).toEqual(person)
  return identity
}

test('a second sign-in takes the place of the first, also after a restart', async () => {
  const other = { name: 'Secrétariat', email: 'accueil@cabinet-vidal.example' }
  const identity = await signedIn()
  // Makes the identity hold a client with the first account, which the next `connect` must drop.
  await identity.accessToken()
  await signedIn(identity, other)
  expect([await identity.account(), await new Identity(CLIENT_ID).account()]).toEqual([other, other])
  // `connect` starts from an empty cache and overwrites the whole secret, so nothing of the first
  // account remains.
  expect(base().getSecret(SECRET_CACHE)).not.toContain(OWNER.email)
})

test('a renewed token is kept; a revoked sign-in stays known, and fails in the library’s words', async () => {
  const identity = await signedIn()
  const token = await identity.accessToken()
  expect(token).toBe(microsoft.secrets.at(-2))
  expect(base().getSecret(SECRET_CACHE)).toContain(microsoft.secrets.at(-1))
  microsoft.revoked = true
  await expect(identity.accessToken()).rejects.toThrow('invalid_grant')
  expect(await identity.account()).toEqual(OWNER)
})

test('a renewal that is under way at the sign-out stores nothing', async () => {
  const identity = await signedIn()
  // Signs out in mid-renewal: the client is no longer the current one, so its cache write is
  // skipped and its token refused.
  microsoft.renewing = () => identity.disconnect()
  await expect(identity.accessToken()).rejects.toThrow('m365_non_connecte')
  expect([base().hasSecret(SECRET_CACHE), await identity.account()]).toEqual([false, null])
})

test.each<[string, number, (identity: Identity) => unknown]>([
  ['by itself', 3000, () => {}],
  ['at a new attempt', 60_000, (identity) => signedIn(identity)],
  ['at the closing', 60_000, () => (shutdownWork.endWaits(), shutdownWork.cancel())],
])('the wait for a browser that never comes back ends %s, and its port closes', async (_, waitMs, end) => {
  // Loading the library counts against `waitMs`; done beforehand, it can't use up the 3000 ms
  // before a page opens.
  await import('@azure/msal-node')
  const identity = new Identity(CLIENT_ID, waitMs)
  const failure = identity.connect().catch((error: Error) => error.message)
  const page = await nextPage()
  await end(identity)
  expect(await failure).toBe('m365_delai')
  // The port closes because giving up posts a refusal to the page's redirect address.
  await expect(microsoft.signIn(page)).rejects.toThrow('fetch failed')
})

test('without a key store no browser opens', async () => {
  keyStore = false
  await expect(new Identity(CLIENT_ID).connect()).rejects.toThrow('coffre_indisponible')
  expect(opened).toEqual([])
})
