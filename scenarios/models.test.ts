import { readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import type { MonthlyUsage } from '../bridge/bridgeRecords.ts'
import { DEMO_SITE_ID } from '../core/settings.ts'
import { endApplications, filesHolding, newHome, startApplication, type Application } from './scenarioApplication.ts'
import { connectAndActivate, KEYS, Providers, Reply, startConnected, withProviders } from './startConnected.ts'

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

test('a meeting goes only where the user lets it go at that very moment', async () => {
  const app = await startApplication(withProviders(providers))
  const meeting = {
    language: 'fr' as const,
    today: '2026-07-15',
    openRegister: [],
    transcript: 'La réunion est ouverte.',
  }
  const extract = () => app.ask('extractReport', DEMO_SITE_ID, meeting)
  const moveReport = async (to: string | null): Promise<void> => {
    const { routing } = await app.ask('loadSettings')
    await app.ask('assignTreatment', 'report', to, routing!.assignments.report.revision)
  }
  for (const kind of ['mistral', 'openai'] as const) await app.ask('connectModel', ...providers.pasted(kind))
  await expect(extract()).rejects.toThrow('traitement_non_active')
  expect(providers.work()).toEqual([])

  await moveReport('acces:openai|')
  providers.calls.length = 0
  providers.script = () => new Reply(307, {}, { location: 'https://api.mistral.ai/v1/chat/completions' })
  await expect(extract()).rejects.toThrow('redirection_refusee')
  const changes = {
    traitement_eteint: () => moveReport(null),
    autorisation_perimee: () => moveReport('acces:mistral|'),
    traitement_local_uniquement: () => app.ask('saveSettings', { localOnly: true }),
  }
  for (const [code, change] of Object.entries(changes)) {
    await moveReport('acces:openai|')
    providers.script = () => change().then(() => new Reply(429, {}, { 'retry-after': '0.01' }))
    await expect(extract()).rejects.toThrow(code)
  }
  for (const refused of [app.ask('connectModel', KEYS.openrouter), app.ask('signInModel')]) {
    expect(await refused).toEqual({ ok: false, error: 'traitement_local_uniquement' })
  }
  expect(providers.calls.map(({ provider }) => provider)).toEqual(Array(4).fill('openai'))
  await app.quit()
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
