import { afterEach, beforeEach, expect, test } from 'vitest'
import { secretRefFor, TREATMENTS } from '../../core/models/treatments.ts'
import { settings, settingsRequests } from '../app/storedSettings.ts'
import { readRouting } from './allowTreatment.ts'
import { changeModel } from './saveTypedModel.ts'
import { forTreatment, guardFor, provenanceFor, routeOrRefuse, withModel } from './callModel.ts'
import { provenanceOf, type Execution } from './whichModelWrote.ts'
import { modelRequests } from './modelRequests.ts'
import { ask, OPTIONS, QUESTION, usedToday } from './testing/sampleQuestion.ts'
import { startModels, type Models } from './testing/startModels.ts'
import { HANG_UP, KEYS, Reply, type Providers } from './testing/standInProviders.ts'

let models: Models
let providers: Providers
beforeEach(async () => {
  models = await startModels()
  providers = models.providers
})
afterEach(() => models.stop())

const BUSY = new Reply(429, {}, { 'retry-after': '0.01' })
const executions = () => models.base.listDocs<Execution>('execution')
const moveReport = (to: string | null) =>
  modelRequests.assignTreatment('report', to, readRouting(models.base).assignments.report.revision)

test('nothing is sent for a treatment that is not connected, or only proposed', async () => {
  await expect(ask('report')).rejects.toThrow('traitement_non_configure')
  expect(models.base.getDoc('settings', 'app')).toBeNull()
  await models.activate('openai', [])
  for (const treatment of TREATMENTS) await expect(ask(treatment)).rejects.toThrow('traitement_non_active')
  expect([modelRequests.modelConfigured(), providers.work()]).toEqual([false, []])

  // The demonstration may try a proposal. It leaves no execution, and ends with the activation.
  const guard = guardFor('report', { allowProposed: true })
  guard()
  expect(routeOrRefuse('report', { allowProposed: true }).key).toBe(KEYS.openai)
  expect(provenanceFor('report', 'kpr')).toBeUndefined()
  modelRequests.activateModel({ report: 2 })
  expect(guard).toThrow('autorisation_perimee')
  expect(modelRequests.modelConfigured()).toBe(true)
})

test.each<[string, () => unknown, string]>([
  ['switched off', () => moveReport(null), 'traitement_eteint'],
  ['given to another connection', () => moveReport('acces:mistral|'), 'autorisation_perimee'],
  ['given a new key', () => changeModel(settings().model, 'sk-new'), 'autorisation_perimee'],
  ['left without its connection', () => changeModel(settings().model, ''), 'traitement_non_configure'],
  ['kept on this machine', () => settingsRequests.saveSettings({ localOnly: true }), 'traitement_local_uniquement'],
])('a treatment that is %s while its retry waits sends nothing more', async (_what, change, code) => {
  await models.activate('openai')
  await models.activate('mistral')
  providers.script = () => (change(), BUSY)
  await expect(ask('report')).rejects.toThrow(code)
  expect([providers.work().length, usedToday().total.attempts]).toEqual([1, 1])
})

test.each([
  ['http://127.0.0.1:11434', 'qwen3', true],
  ['http://127.0.0.1:11434', 'qwen3.5:cloud', false],
  ['http://192.168.1.4:11434', 'qwen3', false],
])('when nothing may leave this machine, %s may run %s: %s', (endpoint, model, allowed) => {
  changeModel({ kind: 'ollama', endpoint, model }, undefined)
  modelRequests.activateModel({ report: 2 })
  settingsRequests.saveSettings({ localOnly: true })
  expect(forTreatment('report') !== null).toBe(allowed)
})

test('a hosted model that was typed in under a name of its own gets nothing', async () => {
  providers.models.ollama = [{ id: 'Maison:latest', remote_host: 'https://ollama.com:443' }]
  changeModel({ kind: 'ollama', endpoint: providers.localAddress, model: 'maison' }, undefined)
  modelRequests.activateModel({ report: 2 })
  await expect(ask('report')).rejects.toThrow('modele_non_pris_en_charge')
  expect(providers.work()).toEqual([])
})

test('no request leaves without its key', async () => {
  await models.activate('openai', ['worksheet'])
  models.base.putSecret(secretRefFor('acces:openai|'), null)
  await expect(ask('worksheet')).rejects.toThrow('cle_illisible')
  expect(modelRequests.activateModel({ report: 2 })).toEqual({ ok: false, error: 'cle_illisible' })
  // An earlier version saved it without one.
  const routing = readRouting(models.base)
  routing.connections['acces:openai|']!.credential = null
  models.base.putDoc('settings', 'app', null, { routing })
  await expect(ask('worksheet')).rejects.toThrow('cle_absente')
  for (const answer of [
    modelRequests.activateModel({ report: 2 }),
    modelRequests.assignTreatment('report', 'acces:openai|', 2),
    modelRequests.proposeConnection('acces:openai|'),
    changeModel({ kind: 'openai', endpoint: '', model: 'gpt-4o' }, undefined),
  ])
    expect(answer).toEqual({ ok: false, error: 'cle_absente' })
  expect(providers.work()).toEqual([])
})

test('a routing that cannot be read refuses model work only, and stays as it lies', async () => {
  const routing = { version: 2, lost: 'nothing' }
  models.base.putDoc('settings', 'app', null, { routing })
  expect(() => forTreatment('report')).toThrow('routage_illisible')
  expect(() => modelRequests.activateModel({ report: 2 })).toThrow('routage_illisible')
  expect(await modelRequests.connectModel(KEYS.openai)).toEqual({ ok: false, error: 'routage_illisible' })
  await expect(modelRequests.signInModel()).rejects.toThrow('routage_illisible')
  expect(changeModel(null, '')).toEqual({ ok: false, error: 'routage_illisible' })
  expect(settingsRequests.saveSettings({ firmName: 'Cabinet Roche' }).firmName).toBe('Cabinet Roche')
  expect(models.base.getDoc('settings', 'app')).toMatchObject({ routing })
})

test('an execution stands before its request, counts its attempts and keeps its site', async () => {
  await models.activate('openai')
  const seen: string[] = []
  const choices = [{ finish_reason: 'stop', message: { content: '{}' } }]
  const replies = [BUSY, new Reply(200, { model: 'gpt-6-luna-2026-10-01', choices })]
  providers.script = () => (seen.push(executions()[0]!.value.outcome), replies.shift())
  await ask('report')
  expect(seen[0]).toBe('running')
  const value = {
    outcome: 'succeeded',
    attempts: 2,
    requestedModel: 'gpt-6-luna',
    resolvedModel: 'gpt-6-luna-2026-10-01',
  }
  expect(executions()).toMatchObject([{ siteId: 'gqu', value }])
  expect(JSON.stringify(executions())).not.toContain(KEYS.openai)
})

test('a document is attributed to the last run of its treatment that succeeded, at that revision only', async () => {
  await models.activate('mistral', ['report'])
  await models.activate('openai', ['worksheet'])
  const provenance = provenanceOf()
  const run = async (treatment: 'report' | 'worksheet', answer: unknown): Promise<string> => {
    providers.script = () => answer
    let id = ''
    await withModel(treatment, 'gqu', async ({ transport, usage, operationId }) => {
      id = operationId
      return JSON.parse(await transport.complete(QUESTION, { ...OPTIONS, ...usage }))
    }).catch(() => {})
    for (let times = 0; times < 2; times++) provenance.attach('cr-12', 1, id, 'gqu')
    return id
  }
  await run('report', HANG_UP)
  await run('report', 'pas du JSON')
  expect(provenance.attribution('cr-12', 1, 'report')).toBeNull()
  const written = await run('report', {})
  await run('worksheet', {})
  expect(provenance.of('cr-12', 1).map(({ outcome }) => outcome)).toEqual([
    'unknown',
    'failed',
    'succeeded',
    'succeeded',
  ])
  expect(provenance.attribution('cr-12', 1, 'report')).toEqual({ provider: 'mistral', model: 'mistral-medium-latest' })
  expect(provenance.of('cr-12', 2)).toEqual([])

  models.base.delDoc('provenance', `operation:${written}`)
  provenance.attach('cr-12', 2, written, 'gqu')
  expect(provenance.of('cr-12', 2)).toMatchObject([{ id: written }])
})
