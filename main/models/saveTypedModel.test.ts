import { afterEach, beforeEach, expect, test } from 'vitest'
import type { ModelKind } from '../../core/models/providers.ts'
import { secretRefFor, TREATMENTS } from '../../core/models/treatments.ts'
import { readRouting } from './allowTreatment.ts'
import { changeModel } from './saveTypedModel.ts'
import { type Models, startModels } from './testing/startModels.ts'
import { AZURE_ENDPOINT, KEYS } from './testing/standInProviders.ts'

let models: Models
beforeEach(async () => void (models = await startModels()))
afterEach(() => models.stop())

const storedKey = (kind: ModelKind) => models.base.getSecret(secretRefFor(`acces:${kind}|`))
const states = (): string[] =>
  TREATMENTS.map((treatment) => readRouting(models.base).assignments[treatment]).map((one) =>
    'route' in one ? `${one.state} ${one.route.profile.id}` : one.state,
  )

test.each([
  [{ kind: 'openai', model: ' ' }, 'sk-2', 'model_not_configured'],
  [{ kind: 'openai', model: 'gpt-4o' }, 'sk-2\nx', 'fournisseur_inconnu'],
  [{ kind: 'openai', model: 'gpt-4o', endpoint: 'http://192.168.1.4' }, 'sk-2', 'point_de_terminaison_non_chiffre'],
  [
    { kind: 'openai', model: 'gpt-4o', endpoint: 'https://moi:sk-2@a.example' },
    'sk-2',
    'point_de_terminaison_invalide',
  ],
  [
    { kind: 'openai', model: 'gpt-4o', endpoint: 'https://a.example/v1?key=sk-2' },
    'sk-2',
    'point_de_terminaison_invalide',
  ],
  [{ kind: 'openai', model: 'gpt-9' }, 'sk-2', 'modele_non_pris_en_charge:gpt-9'],
  [{ kind: 'openai', model: 'gpt-4o', audioModel: 'whisper-9' }, 'sk-2', 'modele_non_pris_en_charge:whisper-9'],
  [{ kind: 'azure', model: 'redaction', endpoint: 'https://a.example' }, 'sk-2', 'point_de_terminaison_invalide'],
  [{ kind: 'mistral', model: 'mistral-medium-latest' }, undefined, 'cle_absente'],
  [{ kind: 'inconnu', model: 'phi4' }, undefined, 'profil_inconnu'],
])('saving %j in the settings changes nothing', async (model, key, error) => {
  await models.activate('openai')
  changeModel({ kind: 'ollama', model: 'phi4', endpoint: 'http://localhost:11434' }, undefined)
  const before = readRouting(models.base)
  expect(changeModel({ endpoint: '', ...model }, key)).toEqual({ ok: false, error })
  expect([readRouting(models.base), storedKey('openai')]).toEqual([before, KEYS.openai])
})

test('the settings tell what a saved model brought, and whether there was a key to remove', () => {
  const azure = { kind: 'azure', endpoint: `${AZURE_ENDPOINT}/openai/v1`, model: 'redaction' }
  expect(changeModel(azure, KEYS.azure)).toMatchObject({ ok: true, unavailable: ['transcription'] })
  expect(Object.values(readRouting(models.base).connections).at(-1)?.endpoint).toBe(AZURE_ENDPOINT)
  expect(changeModel(null, '')).toEqual({ ok: true, removed: false })
  expect(changeModel(azure, '')).toEqual({ ok: true, removed: true })
  expect(states()).toEqual(Array(5).fill('unconfigured'))
})

test('a stored key follows an address that is written otherwise, and no other one', () => {
  const save = (endpoint: string, key?: string) => changeModel({ kind: 'openai', endpoint, model: 'gpt-4o' }, key)
  const stored = () => [
    readRouting(models.base).connections['acces:openai|ia.example']?.endpoint,
    models.base.getSecret(secretRefFor('acces:openai|ia.example')),
  ]
  save('https://ia.example/llm/v1', 'sk-1')
  expect(save('ia.example/llm/v1/chat/completions')).toMatchObject({ ok: true })
  expect(save('https://ia.example/autre')).toEqual({ ok: false, error: 'identite_immuable' })
  expect(stored()).toEqual(['https://ia.example/llm', 'sk-1'])
  expect(save('https://ia.example/autre', 'sk-2')).toMatchObject({ ok: true })
  expect(stored()).toEqual(['https://ia.example/autre', 'sk-2'])
})

test('a connection that is saved again by hand keeps the audio model that nobody took away', async () => {
  await models.activate('openai')
  const openai = { kind: 'openai', endpoint: '', model: 'gpt-6-luna' }
  const hears = () => readRouting(models.base).connections['acces:openai|']?.offers.audio
  changeModel(openai, 'sk-2')
  expect(hears()).toBe('gpt-transcribe')
  changeModel({ ...openai, audioModel: '' }, undefined)
  expect(hears()).toBeUndefined()
})

test('a key that is removed twice does not take that of another provider with it', async () => {
  await models.activate('openai')
  await models.activate('mistral')
  const mistral = { kind: 'mistral', endpoint: '', model: 'mistral-medium-latest' }
  expect([0, 1].map(() => changeModel(mistral, '').removed)).toEqual([true, false])
  expect([storedKey('mistral'), storedKey('openai')]).toEqual([null, KEYS.openai])
})
