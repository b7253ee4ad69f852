/*
 * Checks how the connection page is entered, left and found again: by Escape, by the choice to go
 * without a model, through a provider's guide, for a single treatment and after a removal. Each
 * test acts as the user would and then compares the notices, the stored state or the exact list of
 * events. The events are compared whole where it matters that nothing is told twice and nothing
 * private is told.
 */
import { expect, test } from 'vitest'
import { KEYS } from '../../main/models/testing/standInProviders.ts'
import { startConnecting } from '../testing/connecting.tsx'

/**
 * What the guide's events carry between their name and the step: the provider, then the guide.
 */
const MISTRAL = 'mistral mistral-2026-12-30'

test('Escape leaves the field, then the screen, then the page, and the stay counts once', async () => {
  const page = await startConnecting()
  await page.openPage()
  await page.press('J’ai déjà une clé')
  // This Escape goes to the field itself and only leaves it: the form has to be there still. The
  // next one closes the form, and the third leaves the page.
  await page.escape(await page.type('API key', 'sk-'))
  expect(page.shown('.key-form')).toBeDefined()
  await page.escape()
  await page.sees('Se connecter avec OpenRouter')
  await page.escape()
  // Three presses of Escape, but one stay: the page is told as viewed once and as dismissed once.
  await page.until(() => expect(page.events()).toEqual(['model_setup_viewed absent settings', 'model_setup_dismissed']))
})

test('going without a model is remembered, and can be taken back', async () => {
  const page = await startConnecting()
  await page.openPage()
  await page.press('J’ai déjà une clé')
  await page.press('Continuer sans modèle')
  // Events may arrive after the press, so the list is polled. The first one, for viewing the page,
  // is skipped.
  await page.until(() =>
    expect(page.events().slice(1)).toEqual(['model_guide_paused choice without_model', 'model_setup_dismissed']),
  )
  await page.openPage()
  await page.sees('Sans modèle, par choix.')
  await page.press('Revenir sur ce choix')
  await page.sees('Continuer sans modèle')
  expect(page.store.getState().modelDeclined).toBe(false)
})

test('a guide is found again where it was left, and tells nothing but the names of its steps', async () => {
  const page = await startConnecting()
  await page.openPage()
  await page.press('Ouvrir le guide')
  await page.sees('Repères du 30/12/2026 · 0 / 5 étapes déclarées')
  // Looking at the guide stores nothing. Something is kept only after the user has declared a
  // step.
  expect(localStorage.getItem('quillbeam:model-guide')).toBeNull()
  await page.press('Régler le plafond chez Mistral')
  // An amount that is easy to recognise: the exact list of events below shows that it is told
  // nowhere.
  await page.type('Montant', '4711')
  await page.press('Partagé')
  await page.press('Enregistrer le plafond')
  await page.press('C’est fait')
  // Once a step is confirmed, the guide opens the first one not yet done, here the account, which
  // was passed over.
  await page.find('[aria-expanded=true]', 'Ouvrir le compte')
  await page.press('Régler le plafond chez Mistral')
  await page.press('Retour')
  // Each step is told as viewed only once, although the account and the limit are both opened a
  // second time.
  await page.until(() =>
    expect(page.events().slice(1)).toEqual([
      `model_guide_step_viewed ${MISTRAL} account`,
      `model_guide_step_viewed ${MISTRAL} spending_limit`,
      `model_guide_step_action ${MISTRAL} spending_limit confirm_done`,
      `model_guide_paused ${MISTRAL} spending_limit later`,
      'model_setup_dismissed',
    ]),
  )

  await page.openPage()
  await page.press('Ouvrir le guide')
  await page.sees('Plafond déclaré : 4711 EUR · Partagé avec d’autres usages')
  await page.sees('1 / 5')
  // The guide resumes at the limit, where it was left, and not at the first step still to do.
  expect(page.events()).toContain(`model_guide_resumed ${MISTRAL} spending_limit`)
  const mail = new URL((await page.find<HTMLAnchorElement>('a', 'Préparer un email')).href)
  // Counts the steps in the mail: a line such as "01. Title" followed by a line indented by three
  // spaces. All five must be there, including the one already done.
  expect(mail.searchParams.get('body')?.match(/^0\d\. .+\n {3}\S/gm)).toHaveLength(5)
})

test('a connection for one treatment is only saved, and leads back', async () => {
  const page = await startConnecting()
  await page.inService('anthropic')
  await page.openPage('transcription')
  await page.press('J’ai déjà une clé')
  await page.type('API key', KEYS.mistral)
  await page.press('Connecter et essayer')
  await page.sees('Fermé')
  expect(page.notice()).toMatch(/^L’accès est enregistré/)
  // The treatment that the connection was added for is proposed but not active: saving the access
  // activates nothing.
  expect(page.states()).toEqual(['active', 'active', 'active', 'proposed', 'active'])
})

test('a connection that cannot do what it was added for says so', async () => {
  const page = await startConnecting()
  await page.openPage('transcription')
  await page.press('J’ai déjà une clé')
  // The key itself is accepted and saved. The notice has to add that this provider cannot
  // transcribe, which is what the page was opened for.
  await page.type('API key', KEYS.anthropic)
  await page.press('Connecter et essayer')
  await page.sees('Fermé')
  expect(page.notice()).toMatch(/\| Mais il ne prend pas en charge « Transcrire les enregistrements »/)
})

// Each row names the connection to remove, another one that stays, if any, and how the notice
// begins. Ollama's notice speaks of a connection and not of a key.
test.each([
  ['mistral', undefined, /^Clé retirée \| Quillbeam ne rédige plus/],
  ['ollama', undefined, /^Connexion retirée/],
  ['anthropic', 'mistral', /^Clé retirée \| Les traitements confiés à un autre accès continuent/],
] as const)('removing %s beside %s says what is true', async (kind, other, notice) => {
  const page = await startConnecting()
  await page.inService(kind)
  if (other) await page.inService(other)
  await page.openPage()
  await page.press('Retirer de ce poste')
  await page.sees('Se connecter avec OpenRouter')
  expect(page.notice()).toMatch(notice)
  // Only the connection in question goes: one is left if there was another, and none otherwise.
  expect(Object.keys(page.store.getState().settings.routing!.connections)).toHaveLength(other ? 1 : 0)
})
