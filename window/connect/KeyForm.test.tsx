/*
 * Drives the key form through the whole connecting page with simulated providers, and checks what
 * the user reads, which requests were made and what the store holds. toForm brings the page to the
 * form; paste fills it in and sends it. Tests that need a special answer prepare it on
 * `page.providers`, as a key, an obstacle, an intercepted reply or one that is held back. They
 * cover refusals made before any request, refusals by a provider, and answers that come after the
 * user has left the form.
 */
import { expect, test } from 'vitest'
import { AZURE_ENDPOINT, KEYS, Reply } from '../../main/models/testing/standInProviders.ts'
import { type Connecting, startConnecting } from '../testing/connecting.tsx'

/**
 * With a model in service the page opens on the manage screen, so the button for changing provider
 * is pressed first when it is there.
 */
async function toForm(page: Connecting): Promise<void> {
  await page.openPage()
  if (page.shown('button', 'Changer de fournisseur')) await page.press('Changer de fournisseur')
  await page.press('J’ai déjà une clé')
}

async function paste(page: Connecting, text: string): Promise<void> {
  await page.type('API key', text)
  await page.press('Connecter et essayer')
}

test('what is no key, or may not leave, is refused without a request', async () => {
  const page = await startConnecting()
  await toForm(page)
  // An e-mail address, a phrase, 33 equal letters, an Azure endpoint without a key, and a good key
  // followed by a zero-width space. Trimming does not remove that last character, so it reaches
  // the check of the shape.
  for (const text of [
    'helene@lanvaux.example',
    'Bearer mot de passe du cabinet',
    'a'.repeat(33),
    AZURE_ENDPOINT,
    `${KEYS.openai}\u200b`,
  ]) {
    await paste(page, text)
    await page.sees('Ce texte n’a pas la forme d’une clé d’accès')
  }
  // Here the provider remains 'unknown', and KeyFailureBox replaces the usual advice by the one to
  // open a guide.
  await paste(page, 'a'.repeat(85))
  await page.sees('ouvrez le guide de son fournisseur')
  await page.setSettings({ localOnly: true })
  for (const text of [KEYS.openai, 'http://192.168.1.20:11434']) {
    await paste(page, text)
    await page.sees('seul un modèle installé sur ce poste')
  }
  await page.sees('Cette adresse n’est pas celle de ce poste')
  expect(page.main.asked.filter(({ name }) => name === 'connectModel')).toEqual([])
  // Two texts were refused under localOnly, yet one pause is expected: the form remembers that it
  // has already reported it.
  expect(page.events().slice(1)).toEqual(['model_guide_paused key local_only'])
  await page.press('Désactiver sur ce poste')
  await page.until(() => expect(page.shown('[role=alert]')).toBeUndefined())
})

test('a key of two possible providers goes to the one that is named, without an address that is hidden', async () => {
  const page = await startConnecting()
  // These 32 characters could belong to either provider, so the button stays disabled until one is
  // picked.
  page.providers.keys.mistral = 'k1'.repeat(16)
  await toForm(page)
  await page.type('API key', page.providers.keys.mistral)
  await page.find('button:disabled', 'Connecter et essayer')
  await page.press('Azure OpenAI', '.key-form')
  await page.type('Point de terminaison Azure', 'http://cabinet.openai.azure.com')
  await page.sees('n’est pas un point de terminaison Azure')
  await page.type('Point de terminaison Azure', AZURE_ENDPOINT)
  // Going back to Mistral hides the endpoint field, though its state still holds the address. That
  // the calls go to Mistral alone shows the hidden value is left out.
  await page.press('Mistral', '.key-form')
  await page.press('Connecter et essayer')
  await page.sees('Vérifier, puis activer')
  expect(new Set(page.providers.calls.map(({ provider }) => provider))).toEqual(new Set(['mistral']))
})

test('a long key of Azure asks for its address', async () => {
  const page = await startConnecting()
  // At 84 characters the key is taken for Azure by its shape: the address is asked for without the
  // question about the provider.
  page.providers.keys.azure = 'k1'.repeat(42)
  await toForm(page)
  await page.type('API key', page.providers.keys.azure)
  await page.type('Point de terminaison Azure', AZURE_ENDPOINT)
  await page.press('Connecter et essayer')
  await page.sees('Vérifier, puis activer')
})

test('on a disk that takes nothing more, the user is told that nothing was saved', async () => {
  const page = await startConnecting()
  await toForm(page)
  // This SQLite setting makes writes fail while reads go on, which imitates a disk that takes
  // nothing more.
  page.main.base['db'].exec('PRAGMA query_only = ON')
  await paste(page, KEYS.mistral)
  await page.sees('Quillbeam n’a rien pu enregistrer sur ce poste')
  await page.press('Paramètres techniques')
  await page.type('Déploiement', 'redaction')
  await page.press('Enregistrer')
  await page.until(() => expect(page.notice()).toMatch(/^Modèle non enregistré \| Rien n’a pu être enregistré/))
})

test('a second provider that fails is explained by its name, and the one in service keeps its good name', async () => {
  const page = await startConnecting()
  await page.inService('mistral')
  await toForm(page)
  // Only the chat call is refused; undefined leaves the other calls to their normal answer.
  page.providers.intercept = ({ service }) =>
    service === 'chat'
      ? new Reply(429, { error: { code: 'insufficient_quota' } }, { 'retry-after': '0.01' })
      : undefined
  await paste(page, KEYS.openai)
  await page.sees('Crédit ou quota de facturation insuffisant chez OpenAI')
  expect((await page.find<HTMLAnchorElement>('a', 'Vérifier la facturation')).href).toContain('platform.openai.com')
  // A refused key stays in its field, still masked, so that it can be sent again.
  expect(page.shown<HTMLInputElement>('.key-form input')).toMatchObject({ value: KEYS.openai, type: 'password' })
  // The refusal came from OpenAI and must not be recorded against Mistral, which is the one in
  // service.
  expect(page.store.getState().settings.lastCall).toBeUndefined()
})

test.each([
  ['mistral', 'no pay-as-you-go', 'Activer le paiement à l’usage', 'https://admin.mistral.ai/subscription'],
  ['mistral', 'no credit', 'Acheter des crédits', 'https://admin.mistral.ai/organization/billing'],
  ['anthropic', 'spending limit', 'Ouvrir les limites', 'https://platform.claude.com/settings/limits'],
  ['openai', 'may not call models', 'Ouvrir les clés chez OpenAI', 'https://platform.openai.com/api-keys'],
  ['openrouter', 'privacy leaves no host', 'Ouvrir ces réglages', 'https://openrouter.ai/settings/privacy'],
] as const)('an account of %s with %s leads to the page where that is mended', async (kind, obstacle, action, href) => {
  const page = await startConnecting()
  page.providers.obstacles[kind] = obstacle
  await toForm(page)
  await paste(page, KEYS[kind])
  expect(await page.find<HTMLAnchorElement>('a', action)).toMatchObject({ href })
})

test('a missing key store, and a server that is not running, each have their own advice', async () => {
  const page = await startConnecting({ keyStore: false })
  await toForm(page)
  await paste(page, KEYS.mistral)
  await page.sees('Quillbeam refuse de garder une clé sans la chiffrer')
  // An address involves no key, so the missing key store does not stop it; it fails because no
  // server answers there.
  await paste(page, 'http://127.0.0.1:1')
  await page.sees('Vérifiez qu’Ollama est lancé')
})

test('a success that comes after the user has moved on leaves the screen where it is', async () => {
  const page = await startConnecting()
  // Holds back the chat reply, so the test can leave the form between the request and its answer.
  const held = page.providers.hold(({ service }) => service === 'chat')
  await toForm(page)
  await paste(page, KEYS.openai)
  await held.arrived
  await page.press('Revenir au choix du fournisseur')
  held.release()
  await page.until(() => expect(page.notice()).toMatch(/^Modèle enregistré — pas encore activé/))
  expect(page.shown('h2', 'Vérifier, puis activer')).toBeUndefined()
})

test('a failure that comes after the user has moved on is told all the same', async () => {
  const page = await startConnecting()
  const held = page.providers.hold(({ service }) => service === 'chat')
  // The held call now ends in a 401. With the form gone, the refusal has to appear as a notice and
  // not in the box below the field.
  page.providers.intercept = ({ service }) => (service === 'chat' ? new Reply(401) : undefined)
  await toForm(page)
  await paste(page, KEYS.openai)
  await held.arrived
  await page.press('Revenir au choix du fournisseur')
  held.release()
  await page.until(() => expect(page.notice()).toMatch(/^Modèle non enregistré \| Accès refusé par OpenAI/))
})
