/*
 * Drives the manual connection form on a started page: it types into labelled fields, presses
 * buttons, then reads the latest notice, the settings in the store and the stored secrets.
 * `formBeside` opens the form with one provider already in service and adds a `save` that waits
 * for its notice and a `key` that reads a provider's secret. The steps of a test share one page,
 * so a later save starts from what the earlier ones left behind.
 */
import { expect, test } from 'vitest'
import type { ModelKind } from '../../core/models/providers.ts'
import { KEYS } from '../../main/models/testing/standInProviders.ts'
import { startConnecting } from '../testing/connecting.tsx'

/**
 * The provider is put in service before the page opens, so the form begins from a stored model and
 * not from a blank one.
 */
async function formBeside(kind: ModelKind) {
  const page = await startConnecting()
  await page.inService(kind)
  await page.openPage()
  await page.press('Paramètres techniques')
  // Saving is asynchronous: the press returns before the notice is there, so the notice is polled
  // until it matches.
  const save = async (notice: RegExp): Promise<void> => {
    await page.press('Enregistrer')
    await page.until(() => expect(page.notice()).toMatch(notice))
  }
  // A secret is named `model-key:` plus the id of its connection, as `outcome` also reads it
  // further down. For 'mistral' the name is `model-key:acces:mistral|`, and null comes back when
  // nothing is stored under it.
  return { ...page, save, key: (of: string) => page.main.base.getSecret(`model-key:acces:${of}|`) }
}

test('a blank or unknown model name takes nothing away, and a new key is not called unsaved', async () => {
  const page = await formBeside('mistral')
  // A single blank counts as no name at all, so the save asks for one.
  await page.type('Modèle', ' ')
  await page.save(/^Modèle non enregistré \| Indiquez le nom/)
  await page.type('Modèle', 'mistral-inconnu')
  await page.type('Modèle audio', '')
  await page.save(/mistral-inconnu n’est proposé pour aucun/)
  // After two refused saves the old key is still stored. The set folds the states into one value,
  // so the check holds for whatever number of treatments there is.
  expect([page.key('mistral'), new Set(page.states())]).toEqual([KEYS.mistral, new Set(['active'])])

  await page.type('Modèle', 'mistral-medium-latest')
  await page.type('Modèle audio', 'voxtral-mini-latest')
  page.providers.keys.mistral = `${KEYS.mistral}2`
  // The key is typed with a blank on each side, and the model test further down has to succeed
  // with it.
  await page.type('Clé API', ` ${page.providers.keys.mistral} `)
  await page.save(/^Aucun traitement n’a changé \| La clé est dans le trousseau/)
  await page.press('Tester le modèle')
  await page.until(() => expect(page.notice()).toMatch(/^Modèle joignable \| mistral:mistral-medium-latest/))
})

test('a model that the server does not have is refused in plain words, and an address of the manual’s is taken', async () => {
  const page = await formBeside('ollama')
  await page.type('Modèle', 'qwen3')
  await page.save(/^Modèle non enregistré \| qwen3 n’existe pas chez ce fournisseur/)
  await page.type('Modèle', 'gemma3:12b')
  // The `/v1` ending does not count as a new address, so the notice speaks of the treatments in
  // service. The `/ia` ending is a different path, and there the notice does announce a new
  // address.
  await page.type('Hôte', `${page.providers.localAddress}/v1`)
  await page.save(/^Aucun traitement n’a changé \| Les traitements en service/)
  await page.type('Hôte', `${page.providers.localAddress}/ia`)
  await page.save(/^Aucun traitement n’a changé \| La nouvelle adresse est enregistrée/)
  // The scheme is left out here. Since `/ia` was saved just before, going back to the bare address
  // is a change once more.
  await page.type('Hôte', page.providers.localAddress.replace('http://', ''))
  await page.save(/^Aucun traitement n’a changé \| La nouvelle adresse est enregistrée/)
  await page.press('Tester le modèle')
  await page.until(() => expect(page.notice()).toMatch(/^Modèle joignable/))
})

const AZURE = 'cabinet-roche.openai.azure.com'
const BAD_ADDRESS = 'L’adresse du point de terminaison n’a pas été acceptée'

test('what people type as an address and a key becomes a connection, or a sentence that says what is wrong', async () => {
  const page = await formBeside('anthropic')
  // Fills the fields by their visible label. `provider` may be just the start of a button's text,
  // as in 'OpenAI (ou'.
  const fill = async (provider: string, fields: Record<string, string>): Promise<void> => {
    // Another provider first: the form starts anew.
    for (const name of ['Mistral', provider]) await page.press(name, '.technical')
    for (const [label, text] of Object.entries(fields)) await page.type(label, text)
  }
  const outcome = async (): Promise<string> => {
    // The last toast is compared by reference, so a new one is noticed even when its words equal
    // those of the row before.
    const before = page.store.getState().toasts.at(-1)
    await page.press('Enregistrer')
    await page.until(() => expect(page.store.getState().toasts.at(-1)).not.toBe(before))
    if (page.notice().startsWith('Modèle non enregistré')) return page.notice()
    // String keys keep their order of insertion, so the last value is the connection that was
    // added last.
    const { id, endpoint } = Object.values(page.store.getState().settings.routing!.connections).at(-1)!
    return `${endpoint} ${page.main.base.getSecret(`model-key:${id}`)}`
  }

  for (const [address, key, result] of [
    ['', '', 'Aucune clé OpenAI n’est enregistrée sur ce poste'],
    ['', 'aucune', 'Le fournisseur a refusé la clé'],
    ['', 'ma clé', 'La clé contient un accent ou un caractère invisible'],
    ['', `Bearer ${KEYS.openai}`, ` ${KEYS.openai}`],
    ['api.openai.com/v1', `"${KEYS.openai}" `, `https://api.openai.com ${KEYS.openai}`],
    ['https://api.openai.com/v1/chat/completions', '', `https://api.openai.com ${KEYS.openai}`],
    ['https://api.openai.com/ia', '', 'collez-la de nouveau avec celle-ci'],
    ['localhost:1/v1/', 'aucune', 'http://localhost:1 aucune'],
    ['http://ia.example/v1', 'aucune', 'Cette adresse n’est pas chiffrée'],
    ['mon serveur', 'aucune', BAD_ADDRESS],
  ] as const) {
    await fill('OpenAI (ou', { 'Point de terminaison': address, Modèle: 'gpt-4o', 'Clé API': key })
    // The message names the address and key of the row, since all rows share this one assertion.
    expect(await outcome(), `${address} ${key}`).toContain(result)
  }
  for (const [address, result] of [
    [`${AZURE}/openai/v1`, `https://${AZURE} ${KEYS.azure}`],
    ['portal.azure.com', BAD_ADDRESS],
  ] as const) {
    await fill('Azure OpenAI', { 'Point de terminaison': address, Déploiement: 'redaction', 'Clé API': KEYS.azure })
    expect(await outcome(), address).toContain(result)
  }
  for (const [address, result] of [
    ['localhost:1/api/chat', 'http://localhost:1 null'],
    ['', BAD_ADDRESS],
  ] as const) {
    await fill('Ollama', { Hôte: address, Modèle: 'phi4' })
    expect(await outcome(), address).toContain(result)
  }
})

test('what was typed outlasts a reading of the settings, but a key does not follow to another provider', async () => {
  const page = await formBeside('anthropic')
  await page.press('Mistral', '.technical')
  // `type` hands back the input element, so its value can be read again after the settings have
  // been set anew.
  const model = await page.type('Modèle', 'mistral-small-latest')
  const key = await page.type('Clé API · Mistral', KEYS.mistral)
  await page.setSettings({})
  expect([model.value, key.value]).toEqual(['mistral-small-latest', KEYS.mistral])
  // A key that is typed but not saved offers nothing to remove, so the button must be absent.
  expect(page.shown('.technical button', 'Retirer')).toBeUndefined()

  await page.press('OpenAI (ou', '.technical')
  await page.type('Modèle', 'gpt-6-luna')
  // Which notice appears does not matter here; the pattern only waits for one, so that the secrets
  // are read after the save.
  await page.save(/./)
  // The key typed for Mistral was never saved, so it may turn up neither there nor under OpenAI.
  expect([page.key('openai'), page.key('mistral'), page.key('anthropic')]).toEqual([null, null, KEYS.anthropic])
})

test('the key of a connection that was never activated can be removed, and the one in service stays', async () => {
  const page = await formBeside('anthropic')
  // The empty list gives this connection no treatments: it is saved with its key while Anthropic
  // stays in service.
  await page.inService('mistral', [])
  await page.press('Mistral', '.technical')
  await page.press('Retirer', '.technical')
  await page.until(() => expect(page.notice()).toMatch(/^Clé retirée \| Les traitements confiés à un autre accès/))
  expect([page.key('mistral'), page.key('anthropic')]).toEqual([null, KEYS.anthropic])
})

test('the router is not shown under the fields of another provider', async () => {
  const page = await formBeside('openrouter')
  // The form has no row of fields for this provider, which leaves the key field alone.
  const fields = [...page.host.querySelectorAll('.technical .field')].map(({ textContent }) => textContent)
  expect(fields).toEqual(['Clé API · OpenRouter'])
})

test.each([
  ['Hôte', 'http://192.168.1.20:11434'],
  ['Modèle', 'qwen3.5:cloud'],
])('with the %s %s, the form no longer says that nothing leaves', async (field, text) => {
  const page = await formBeside('ollama')
  // The sentence has to be there first, or its absence at the end would prove nothing.
  await page.sees('aucune pièce ne quitte la machine')
  await page.type(field, text)
  await page.find('.option', 'les pièces quittent ce poste')
  expect(page.host.textContent).not.toContain('aucune pièce ne quitte')
})

test('once the last key is removed, no connection is left to manage', async () => {
  const page = await formBeside('anthropic')
  await page.press('Retirer', '.technical')
  await page.sees('Se connecter avec OpenRouter')
})

test('a connection typed by hand leads on to its review', async () => {
  const page = await formBeside('anthropic')
  await page.press('Mistral', '.technical')
  await page.type('Modèle', 'mistral-medium-latest')
  await page.type('Modèle audio', 'voxtral-mini-latest')
  await page.type('Clé API', KEYS.mistral)
  await page.save(/^Modèle enregistré — pas encore activé/)
  // This button is rendered only while the key field is empty, which the save has just brought
  // about.
  await page.press('Vérifier, puis activer', '.technical')
  await page.press('Activer ces traitements')
  await page.until(() => expect(page.notice()).toMatch(/^1 traitement activé/))
})
