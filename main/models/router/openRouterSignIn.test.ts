import { readFileSync } from 'node:fs'
import { Server } from 'node:net'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { settingsRequests } from '../../app/storedSettings.ts'
import { modelRequests } from '../modelRequests.ts'
import { startModels, type Models } from '../testing/startModels.ts'
import { objectionsOf } from '../testing/serviceDescriptions.ts'
import { HANG_UP, KEYS, Reply, type Providers } from '../testing/standInProviders.ts'
import { signInWithOpenRouter } from './openRouterSignIn.ts'

const { signInModel, cancelSignInModel, readModelAccount } = modelRequests

let models: Models
let providers: Providers
beforeEach(async () => {
  models = await startModels()
  providers = models.providers
})
afterEach(() => models.stop())

/** Begins a sign-in, and answers where the browser returns to once the user has agreed. */
async function begin(): Promise<{ result: ReturnType<typeof signInModel>; back: URL }> {
  // Set before `signInModel` is called, so the address cannot be missed.
  const opened = new Promise<string>((resolve) => (models.desk.openAddress = async (address) => resolve(address)))
  const result = signInModel()
  return { result, back: new URL(providers.agree(await opened)) }
}

/**
 * Gives the status and the text of the page's paragraph. A page without one leaves just the status
 * and a space, as in "405 ".
 */
async function visit(address: URL, change: Record<string, string> = {}, method = 'GET'): Promise<string> {
  const target = new URL(address)
  for (const [name, value] of Object.entries(change)) target.searchParams.set(name, value)
  const page = await fetch(target, { method })
  return `${page.status} ${/<p>(.*)<\/p>/.exec(await page.text())?.[1] ?? ''}`
}

const isKeyKept = (): boolean => models.base.hasSecret('model-key:acces:openrouter|')

test('the browser’s first good return is exchanged for a key, whatever else knocks', async () => {
  const { result, back } = await begin()
  // Holding the exchange keeps the sign-in open, so the second visit below meets one that is still
  // under way.
  const held = providers.hold(({ service }) => service === 'exchange')
  const stray = '400 Cette page ne correspond à aucune connexion en cours.'
  expect(await visit(new URL('/favicon.ico', back))).toBe(stray)
  // 22 characters, but 44 bytes in UTF-8: a state whose length depends on how it is measured must
  // be turned away like any other.
  expect(await visit(back, { state: 'é'.repeat(22) })).toBe(stray)
  expect(await visit(back, {}, 'POST')).toBe('405 ')
  expect(await visit(back)).toBe('200 C’est fait. Vous pouvez revenir à Quillbeam.')
  expect(await visit(back)).toMatch(/^200 C’est déjà fait/)
  held.release()
  expect(await result).toMatchObject({ ok: true, model: { kind: 'openrouter' }, proposed: { length: 5 } })
  // The repeated visit must not spend the code a second time.
  expect(providers.calls.filter(({ service }) => service === 'exchange')).toHaveLength(1)
  expect(objectionsOf(providers)).toEqual([])
  // The listener is gone once the sign-in has ended, so the same address no longer connects.
  await expect(visit(back)).rejects.toThrow('fetch failed')
  expect(await readModelAccount()).toMatchObject({ readBalance: false, keyLimit: 10, keyRemaining: 8.5, readKey: true })
})

/**
 * Returns a function, so the fault is set only when the test calls it; other services are left
 * alone.
 */
const failing = (service: string, reply: Reply) => (): void => {
  providers.intercept = (call) => (call.service === service ? reply : undefined)
}

// Each row gives the expected journal line, the fault, the changed query values and the page. The
// page is 200 for whatever fails from the exchange on, because the browser is answered before that
// outcome is known.
test.each<[string, () => unknown, Record<string, string>, RegExp]>([
  ['signin_refuse:sans_code', () => {}, { code: '' }, /^400 OpenRouter n’a pas renvoyé/],
  ['signin_refuse:echange_refuse', () => {}, { code: 'of-another-sign-in' }, /^200/],
  ['signin_refuse:echange_refuse', failing('exchange', new Reply(200, { key: '' })), {}, /^200/],
  ['signin_refuse:echange_incertain', failing('exchange', HANG_UP), {}, /^200/],
  [
    'signin_refuse:traitement_local_uniquement',
    () => settingsRequests.saveSettings({ localOnly: true }),
    {},
    /rien n’a été échangé/,
  ],
  ['signin_apres_echange:model_upstream_500', failing('models', new Reply(500)), {}, /^200/],
  ['signin_essai_refuse:model_upstream_402', failing('chat', new Reply(402, { error: KEYS.openrouter })), {}, /^200/],
])('a sign-in that fails keeps no key: %s', async (line, spoil, change, page) => {
  const { result, back } = await begin()
  // Comes after `begin`, so the sign-in starts in good order. This is how local-only mode gets
  // switched on while the browser is away.
  spoil()
  expect(await visit(back, change)).toMatch(page)
  // The window gets the part after the colon; the part before it, the stage, stands only in the
  // journal.
  expect(await result).toMatchObject({ ok: false, error: line.split(':')[1] })
  // Compared whole, so nothing else can slip into the line, such as the key that the 402 reply
  // carries in its body.
  expect(readFileSync(models.journal, 'utf8').trim().split('connexion: ')[1]).toBe(line)
  expect(isKeyKept()).toBe(false)
})

test('a sign-in ends with the next one, when it is cancelled during its test, and without a browser', async () => {
  const cancelled = { ok: false, error: 'annule' }
  const first = await begin()
  // Beginning again ends the first sign-in and closes its listener, as the next two checks show.
  const second = await begin()
  expect(await first.result).toEqual(cancelled)
  await expect(visit(first.back)).rejects.toThrow('fetch failed')
  const held = providers.hold(({ service }) => service === 'chat')
  // Waits until the test call has reached the provider, so the cancel falls after the exchange,
  // when a key already exists.
  await Promise.all([visit(second.back), held.arrived])
  await cancelSignInModel()
  expect([await second.result, isKeyKept()]).toEqual([cancelled, false])
  models.desk.openAddress = () => Promise.reject(new Error('no browser'))
  expect(await signInModel()).toEqual(cancelled)
})

test('a sign-in that may not listen for the browser ends at once', async () => {
  const listen = vi.spyOn(Server.prototype, 'listen').mockImplementationOnce(function (this: Server) {
    // The error is emitted on the next tick, as a real `listen` reports it after returning, which
    // leaves time to attach a handler.
    process.nextTick(() => this.emit('error', new Error('listen EACCES')))
    return this
  })
  // Restored even when the sign-in fails, since the spy sits on the prototype shared by all
  // servers.
  expect(await signInModel().finally(() => listen.mockRestore())).toEqual({ ok: false, error: 'annule' })
})

test('no key is ordered that could not be kept', async () => {
  models.desk.keyStore = false
  // Fails the test if a browser is opened: the key store has to be checked before the user is sent
  // off to agree.
  models.desk.openAddress = () => expect.unreachable()
  expect(await signInModel()).toEqual({ ok: false, error: 'coffre_indisponible' })
})

test.each([
  // the browser comes back, with another state, the time that passes, the end
  [false, undefined, 300_000, 'delai_depasse'],
  [true, { state: 'wrong' }, 300_000, 'etat_inattendu'],
  [true, undefined, 30_000, 'echange_incertain'],
])('a sign-in has an end: browser back %s, with %j, after %i ms %s', async (returns, change, ms, code) => {
  // Only the timeouts are faked; the requests to the listener still need the real event loop.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // The exchange gets no answer, so in the last row its own limit of 30 seconds ends the sign-in.
  providers.hold(({ service }) => service === 'exchange')
  const opened = Promise.withResolvers<string>()
  const { done } = signInWithOpenRouter({ openBrowser: async (address) => opened.resolve(address) })
  const address = await opened.promise
  // A wrong state does not end the sign-in. It goes on waiting for the full 300 seconds, but then
  // reports `etat_inattendu` in place of `delai_depasse`.
  if (returns) await visit(new URL(providers.agree(address)), change)
  vi.advanceTimersByTime(ms)
  expect(await done).toEqual({ ok: false, code })
})
