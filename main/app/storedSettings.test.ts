import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { emptyRouting, type Routing } from '../../core/models/treatments.ts'
import type { Settings } from '../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import type { Desk, Shell } from '../../desktop/shell.ts'
import { readRouting } from '../models/allowTreatment.ts'
import { changeModel } from '../models/saveTypedModel.ts'
import { Base, ENCRYPTION_NONE } from './database.ts'
import { base, setEngine } from './engine.ts'
import { setFeatures } from './tellFeatures.ts'
import { startJournal } from './log.ts'
import { setShell } from './runningShell.ts'
import {
  documentLanguage,
  modelSeat,
  SECRET_MODEL_KEY,
  settings,
  settingsRequests,
  settingsStore,
} from './storedSettings.ts'
import { Sites } from './sites.ts'
import { mainLanguage, setMainLanguage } from './lookUpText.ts'

const { saveSettings, acceptTerms, saveTerms } = settingsRequests

let home: string
/**
 * Whether the vault is available. The shell asks at each call, so a test can switch it halfway.
 */
let keyStore: boolean
/**
 * The path that the save dialog answers with; null stands for a user who cancels.
 */
let saves: string | null
let proposed: string | undefined

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-settings-'))
  keyStore = true
  saves = null
  const desk = {
    vault: { available: () => keyStore },
    save: async ({ path }: { path?: string }) => ((proposed = path), saves),
  } as Partial<Desk> as Desk
  // The locale decides the language wherever none is chosen, which is why the tests expect
  // English. Each named folder lies below `home`.
  setShell({ desk, locale: 'en-GB', version: '0.6.0', folder: (which: string) => join(home, which) } as Shell)
  setFeatures({ changeModel })
  const opened = Base.open(':memory:', ENCRYPTION_NONE)
  setEngine({ base: opened, sites: new Sites(opened, () => {}) })
})
afterEach(() => {
  // `base()` reaches the database through the engine, so it has to be closed before the engine is
  // taken away.
  base().close()
  setEngine(null)
  // The language outlives the engine and would otherwise carry over into the next test.
  setMainLanguage('fr')
  rmSync(home, { recursive: true })
})

/** As an earlier version left it: one connection that writes worksheets and hears recordings. */
function connect(): void {
  const routing = emptyRouting()
  const connection = {
    id: 'acces:mistral|api.mistral.ai',
    profile: { id: 'mistral', revision: 1 },
    endpoint: 'https://api.mistral.ai/v1',
    credential: { secretRef: 'model-key:acces:mistral|api.mistral.ai', revision: 1 },
  }
  const on = (requestedModel: string): object => ({
    revision: 3,
    state: 'active',
    route: { connectionId: connection.id, requestedModel },
  })
  Object.assign(routing.connections, { [connection.id]: connection })
  // Merged into the empty assignment, so that its `treatment` member stays; `projectedModel` finds
  // the worksheet and transcription models by it.
  Object.assign(routing.assignments.worksheet, on('large'))
  Object.assign(routing.assignments.transcription, on('voxtral'))
  base().putDoc('settings', 'app', null, { firmName: 'Cabinet Morel', routing })
  // The settings look the key up under a name made from the connection's id, so the reference
  // stored above has to be that same name.
  base().putSecret(connection.credential.secretRef, 'sk-1')
}

test('an empty database reads as the defaults, and what this moment knows', () => {
  expect(settings()).toEqual({ ...DEFAULT_SETTINGS, encryptedKey: true, routing: emptyRouting() })
  // The main part may write the analytics consent here; the same field sent by the window is
  // ignored.
  settingsStore().write({ usageAnalytics: true, telemetryInstallId: 'i' })
  keyStore = false
  expect(settings()).toMatchObject({ usageAnalytics: true, telemetryInstallId: 'i', encryptedKey: false })
  const stored = base().getDoc<object>('settings', 'app')!
  expect(Object.keys(stored)).not.toEqual(expect.arrayContaining(['keySet']))
  expect(documentLanguage()).toBe('en')
})

test('a save changes what the window owns, and nothing else', () => {
  connect()
  const routing = { connections: {} } as Routing
  const patch: Partial<Settings> = { firmName: undefined, coordinatorName: 'Jeanne', usageAnalytics: true, routing }
  const journal = startJournal(join(home, 'logs'))
  // An undefined field is dropped before the merge, so the firm name survives. Neither a model nor
  // a key is sent, so the answer has no `modelChange`.
  const saved = saveSettings(patch)
  expect(saved).toMatchObject({ firmName: 'Cabinet Morel', coordinatorName: 'Jeanne', usageAnalytics: false })
  expect(saved.routing!.connections).not.toEqual({})
  expect(saved).not.toHaveProperty('modelChange')
  const [, ...lines] = readFileSync(journal, 'utf8').trim().split('\n')
  // One entry only: the routing is reported, while the analytics consent is dropped without a
  // word.
  expect(lines.map((line) => line.slice(25))).toEqual(['error reglages: champ_reserve_ignore'])
})

test('what no setting is called is not stored, and a text or a list is no patch', () => {
  // `toString` is a name that every ordinary object inherits, and `0` is what a text turns into
  // when it is spread.
  const unknown = { coordinatorName: 'Jeanne', 0: 'J', termsAccepted: 'yes', toString: 1 }
  saveSettings(unknown as never)
  // The accepted terms are read from a document of their own, so the value that was sent gives way
  // to null.
  expect(base().getDoc('settings', 'app')).toMatchObject({ coordinatorName: 'Jeanne', termsAccepted: null })
  expect(Object.keys(base().getDoc<object>('settings', 'app')!)).not.toEqual(expect.arrayContaining(['0']))
  for (const patch of ['Jeanne', ['Jeanne'], null])
    expect(() => saveSettings(patch as never)).toThrow('requete_invalide')
})

test('a routing that cannot be used costs the models, not the other settings, and stays as it lies', () => {
  const routing = { ...emptyRouting(), version: 2 }
  base().putDoc('settings', 'app', null, { firmName: 'Cabinet Morel', routing })
  expect(saveSettings({ coordinatorName: 'Jeanne' })).toMatchObject({ firmName: 'Cabinet Morel', model: null })
  // The raw record still holds version 2. The save merges into settings that show an empty
  // routing, but `store` puts the stored one back.
  expect(base().getDoc('settings', 'app')).toMatchObject({ coordinatorName: 'Jeanne', routing })
  expect(() => readRouting(base())).toThrow('routage_illisible')
})

test('the language changes at once, and null follows the system', () => {
  saveSettings({ language: 'fr', documentLanguage: null })
  // Without a language of their own, documents follow the chosen one.
  expect([mainLanguage(), documentLanguage()]).toEqual(['fr', 'fr'])
  saveSettings({ language: null })
  // With neither chosen, both fall back to the locale, en-GB, which gives English.
  expect([mainLanguage(), documentLanguage()]).toEqual(['en', 'en'])
})

test('the model in use and its key are read from the routing', () => {
  connect()
  const model = { kind: 'mistral', endpoint: 'https://api.mistral.ai/v1', model: 'large', audioModel: 'voxtral' }
  expect(settings()).toMatchObject({ model, keySet: true, secretStored: true })

  const lastCall = { a: '2026-07-15T08:00:00.000Z', ok: true }
  saveSettings({ lastCall })
  base().putSecret(SECRET_MODEL_KEY, 'of an earlier version')
  // The same model sent again is no change, so the record of the last call is kept.
  expect(saveSettings({ model }).lastCall).toEqual(lastCall)
  // The address is the same, but another audio model already makes it a new model, and the last
  // call says nothing about that one.
  expect(saveSettings({ model: { ...model, audioModel: 'other' } })).not.toHaveProperty('lastCall')
  expect(base().hasSecret(SECRET_MODEL_KEY)).toBe(true)
  saveSettings({ model: { ...model, endpoint: 'https://elsewhere.example' } })
  // The key of earlier versions belongs to an address: it stayed while only the audio model
  // differed and goes once the endpoint moves.
  expect(base().hasSecret(SECRET_MODEL_KEY)).toBe(false)

  keyStore = false
  // The settings are stored before the key is tried, so the firm name is kept although the vault
  // refuses the key.
  expect(saveSettings({ firmName: 'Autre' }, 'sk-2')).toMatchObject({
    firmName: 'Autre',
    modelChange: { ok: false, error: 'coffre_indisponible' },
  })
  // An empty key takes the model away, and is an answer too when there is none.
  for (let times = 0; times < 2; times++) {
    expect(saveSettings({}, '')).toMatchObject({ model: null, keySet: false, modelChange: { ok: true } })
  }
  expect(base().hasSecret('model-key:acces:mistral|api.mistral.ai')).toBe(false)
  // The assignment began at revision 3, so the removal counted once and the second empty key did
  // not raise it again.
  expect(settings().routing!.assignments.worksheet).toMatchObject({ state: 'unconfigured', revision: 4 })
})

// A seat is the kind and the host with its port, in small letters and without the path. An address
// that cannot be parsed is kept in small letters, and an empty one leaves the part after the bar
// empty.
test.each([
  [null, ''],
  [{ kind: 'ollama', endpoint: 'http://LocalHost:11434/api', model: 'm' }, 'ollama|localhost:11434'],
  [{ kind: 'azure', endpoint: 'Pas une adresse', model: 'm' }, 'azure|pas une adresse'],
  [{ kind: 'openai', endpoint: '', model: 'm' }, 'openai|'],
])('the seat of %o is "%s"', (model, seat) => {
  expect(modelSeat(model)).toBe(seat)
})

test('the terms are accepted with their version, and saved where the user says', async () => {
  expect(acceptTerms('2026-09', 'fr').termsAccepted).toMatchObject({ version: '2026-09', appVersion: '0.6.0' })
  // The dialog is cancelled, so nothing is written, yet the proposed path has been noted.
  expect(await saveTerms('CGU', 'fr')).toBeNull()
  expect(proposed).toBe(join(home, 'documents', 'Quillbeam — CGU.txt'))
  saves = join(home, 'terms.txt')
  expect(await saveTerms('Terms’ text', 'en')).toBe(saves)
  expect(proposed).toBe(join(home, 'documents', 'Quillbeam — Terms of Use.txt'))
  expect(readFileSync(saves, 'utf8')).toBe('Terms’ text')
  saves = join(home, 'userData', 'terms.txt')
  // The chosen path lies in the application's own data folder, which is refused before anything is
  // written.
  await expect(saveTerms('', 'en')).rejects.toThrow('archive_export_outside_dossier')
})

test.each([
  { firmName: 42 },
  { coordinatorName: null },
  { bulletinsRead: 'b-1' },
  { localOnly: 'non' },
  { model: 'grand' },
])('%j is refused, and breaks nothing where an earlier version has stored it', (wrong) => {
  const before = settings()
  // The title alone would be accepted. One wrong field refuses the whole patch, so the title is
  // not stored either.
  expect(() => saveSettings({ coordinatorTitle: 'Pilote', ...wrong } as never)).toThrow('requete_invalide')
  expect(settings()).toEqual(before)
  // Written past the checks, as an older record could be. Reading leaves the unsound field out,
  // and the default shows in its place.
  base().putDoc('settings', 'app', null, wrong)
  expect(settings()).toEqual(before)
})
