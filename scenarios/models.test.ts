import { readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import type { MonthlyUsage } from '../bridge/records.ts'
import { endApplications, filesHolding, newHome, startApplication, type Application } from './application.ts'
import { connectAndActivate, KEYS, Providers, startConnected, withProviders } from './providers.ts'

let providers: Providers
beforeEach(async () => {
  providers = await Providers.start()
})
afterEach(() => providers.stop())
afterAll(endApplications)

test('keys are in no file of the data folder, and every attempt is in the register after a kill', async () => {
  const first = await startConnected(providers, 'openai')
  const { home } = first
  expect(await first.ask('testModel')).toMatchObject({ ok: true, id: 'openai:gpt-6-luna' })
  for (const kind of ['mistral', 'anthropic', 'azure', 'openrouter'] as const) {
    expect(await first.ask('connectModel', ...providers.pasted(kind))).toMatchObject({ ok: true, proposed: [] })
  }
  // The provider's refusal quotes the key.
  const mistyped = `${KEYS.openai}x`
  expect(await first.ask('connectModel', mistyped)).toEqual({ ok: false, error: 'cle_refusee' })
  const held = providers.hold(({ name }) => name === 'Ping')
  first.ask('testModel').catch(() => {})
  await held.arrived
  await first.kill()
  held.release()
  expect(filesWithKeys(first)).toEqual([])

  const second = await startApplication(withProviders(providers, { home }))
  expect((await used(second)).total).toMatchObject({ attempts: 7, pending: 1, byOutcome: { ok: 6, unknown: 1 } })
  expect(await second.ask('testModel')).toMatchObject({ ok: true })
  expect(await second.ask('saveSettings', {}, '')).toMatchObject({ model: null, modelChange: { removed: true } })
  expect(await second.ask('testModel')).toMatchObject({ ok: false, error: 'traitement_non_configure' })

  // Neither a sign-in that waits for the user nor a model that takes its time holds up the end.
  const slow = providers.hold(({ provider, service }) => provider === 'ollama' && service === 'chat')
  second.ask('connectModel', providers.localAddress).catch(() => {})
  second.ask('signInModel').catch(() => {})
  await Promise.all([slow.arrived, second.desk.asked('openrouter.ai/auth')])
  expect(await second.quit()).toBe(0)
  expect(filesWithKeys(second)).toEqual([])
  expect(providers.faults).toEqual([])
})

test('a damaged usage register and a missing key store keep nobody from a model on their own machine', async () => {
  const home = newHome()
  writeFileSync(join(home, 'data', 'usage.db'), 'Ceci n’est pas une base. '.repeat(400))
  const app = await startApplication(withProviders(providers, { home, keyStore: false }))
  expect(await app.ask('connectModel', KEYS.mistral)).toEqual({ ok: false, error: 'coffre_indisponible' })
  await connectAndActivate(app, providers, 'ollama')
  expect(await app.ask('testModel')).toMatchObject({ ok: true, id: 'ollama:gemma3:12b' })
  expect(await used(app)).toMatchObject({ total: { attempts: 0 }, unrecorded: 4 })
  expect(app.journal()).toContain('usage: open_failed')
  await app.quit()
})

function used(app: Application): Promise<MonthlyUsage> {
  const [from, to] = [-1, 1].map((days) => new Date(Date.now() + days * 86_400_000).toISOString())
  return app.ask('usageMonthly', { from: from!, to: to!, kind: 'connection_test' })
}

function filesWithKeys(app: Application): string[] {
  expect(readdirSync(app.data)).toEqual(expect.arrayContaining(['quillbeam.db', 'usage.db', 'logs']))
  return Object.values(KEYS).flatMap((key) => filesHolding(app.data, key))
}
