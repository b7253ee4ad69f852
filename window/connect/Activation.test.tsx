/*
 * Drives the connection page through its review step and checks what the user reads, the states of
 * the treatments, the events told and the keys stored. Each test starts a page of its own, and
 * those that add a key go through connect, which stops at the review, before anything new is
 * activated. The tests then press on, leave, or change something behind the page, and look at what
 * the review says and does about it.
 */
import { expect, test } from 'vitest'
import { KEYS, Reply } from '../../main/models/testing/standInProviders.ts'
import { type Connecting, startConnecting } from '../testing/connecting.tsx'

const NOTHING_SENT = 'Aucune pièce de vos chantiers n’a encore été envoyée'

/**
 * Returns once the review's text is on screen, so a caller can press its buttons right away.
 */
async function connect(page: Connecting, key: string): Promise<void> {
  await page.openPage()
  // This button is pressed only where it is shown, so the helper serves both a page without a
  // connection and one that already has a provider in service.
  if (page.shown('button', 'Changer de fournisseur')) await page.press('Changer de fournisseur')
  await page.press('J’ai déjà une clé')
  await page.type('API key', key)
  await page.press('Connecter et essayer')
  await page.sees('Vérifier, puis activer')
}

test('a proposal that has changed meanwhile is shown anew, and the next try activates what is shown', async () => {
  const page = await startConnecting()
  await connect(page, KEYS.mistral)
  await page.sees(NOTHING_SENT)
  await page.sees('Dès l’activation, le modèle lit')
  await page.sees('les pièces datées à partir du')
  await page.sees('les scans et les photos que ce poste n’a pas su lire')
  // Changes one treatment behind the open review, so what the page holds about it is out of date
  // when the button is pressed.
  await page.api.assignTreatment('report', null, 2)
  await page.press('Activer ces traitements')
  await page.sees('Voici leur état actuel')
  // One outdated treatment holds back the whole activation: the four others are not activated
  // either.
  expect(page.states()).not.toContain('active')
  // "report" has moved from the proposed treatments to those that stay as they are, so the second
  // press sends four of the five and the last state is "off".
  await page.find('[aria-label="Ce qui ne bouge pas"]', 'Préparer les comptes-rendus')
  await page.press('Activer ces traitements')
  await page.sees('Fermé')
  expect(page.notice()).toMatch(/^4 traitements activés/)
  expect(page.states()).toEqual(['active', 'active', 'active', 'active', 'off'])
})

test('beside a provider in service, nothing untrue is promised and the proof names who answers', async () => {
  const page = await startConnecting()
  await page.inService('anthropic')
  await connect(page, KEYS.mistral)
  expect(page.host.textContent).not.toContain(NOTHING_SENT)
  await page.press('Essayer sur le chantier de démonstration')
  await page.sees('Relue par Anthropic')
  await page.sees('Pas de transcription des enregistrements avec ce fournisseur')
  // The demonstration is answered by the provider in service, not by the key just pasted, and the
  // page and the event both have to name that one.
  expect(page.providers.work().map(({ provider }) => provider)).toEqual(['anthropic'])
  expect(page.events().at(-1)).toBe('model_demo_result anthropic displayed')
  await page.press('Activer ces traitements')
  // Four treatments stay with the provider in service. Only transcription, which it does not
  // offer, is left for the new key.
  await page.until(() => expect(page.notice()).toMatch(/^1 traitement activé/))
})

test('after a connection was in service and removed, nobody is told that nothing was ever sent', async () => {
  const page = await startConnecting()
  await page.inService('mistral')
  await page.setSettings({}, '')
  await connect(page, KEYS.openai)
  // No connection is in service at this point, so the sentence can be left out only because
  // earlier use is remembered.
  expect(page.host.textContent).not.toContain(NOTHING_SENT)
})

test('a key that replaces the one in service is verified, with nothing to activate', async () => {
  const page = await startConnecting()
  await page.inService('mistral')
  page.providers.keys.mistral = `${KEYS.mistral}2`
  await connect(page, page.providers.keys.mistral)
  await page.sees('Accès vérifié · Mistral')
  // The button stays on the screen but is disabled, since the list of proposed treatments is
  // empty.
  await page.find('button:disabled', 'Activer ces traitements')
  expect(page.host.textContent).not.toContain('Dès l’activation')
  expect(page.host.textContent).not.toContain('Il ne portera aucun de vos chantiers')
})

test('the proof can be stopped, fail, and be run again; each run tells one outcome and a late answer none', async () => {
  const page = await startConnecting()
  await connect(page, KEYS.mistral)
  // The condition is evaluated at each call, so it picks out the first piece of work even though
  // none exists yet when it is set.
  const first = page.providers.hold((call) => call === page.providers.work()[0])
  await page.press('Essayer sur le chantier de démonstration')
  await first.arrived
  await page.find('article', 'Première version')
  await page.sees('Audio disponible, non testé')
  await page.press('Ne plus attendre')

  // The second run alone is refused, with HTTP status 402. Other calls get undefined here and are
  // answered as usual.
  page.providers.intercept = (call) => (call === page.providers.work()[1] ? new Reply(402) : undefined)
  await page.press('Recommencer l’essai')
  await page.sees('Mistral refuse de facturer cet appel')
  // The answer to the first run arrives after that run was stopped and the second has failed. It
  // must add no event and must not disturb the third run.
  first.release()
  await page.press('Recommencer l’essai')
  await page.find('article', 'Après relecture')
  // The first event is skipped. The exact list then proves one outcome for each run, in order, and
  // none for the late answer.
  expect(page.events().slice(1)).toEqual(
    ['cancelled', 'failed', 'displayed'].map((result) => `model_demo_result mistral ${result}`),
  )
  expect(page.states()).not.toContain('active')
})

test('a stored key that cannot be read is not called a wrong paste', async () => {
  const page = await startConnecting()
  await page.inService('mistral')
  // The connection stays in the settings while its key can no longer be read, so the message has
  // to speak of the stored key.
  page.main.base.putSecret('model-key:acces:mistral|', null)
  await page.openPage()
  await page.press('Refaire l’essai')
  await page.sees('Quillbeam ne peut pas lire la clé Mistral enregistrée')
  await page.sees('Dernier appel échoué')
})

test('after "later" the review is found again without the key, and activates what it shows', async () => {
  const page = await startConnecting()
  await connect(page, KEYS.mistral)
  await page.press('Plus tard')
  await page.sees('Fermé')
  await page.openPage()
  await page.press('Vérifier, puis activer')
  await page.sees('Vous pouvez l’essayer sur la démonstration')
  // The review was reopened without a new call to the provider, so it must not claim that the
  // access has just answered.
  expect(page.host.textContent).not.toContain('Cet accès répond')
  await page.press('Activer ces traitements')
  await page.until(() => expect(page.notice()).toMatch(/^5 traitements activés/))
  await page.sees('Fermé')
  await page.openPage()
  await page.sees('Dernier appel réussi')
  expect(page.shown('.connect-saved')).toBeUndefined()
})

test('a provider is replaced without a detour: the new key waits for its review once the old one is gone', async () => {
  const page = await startConnecting()
  await page.inService('openai')
  await connect(page, KEYS.mistral)
  // With the other provider still serving the treatments, the review has nothing to propose. Once
  // that one is removed, the same saved key is offered all five.
  await page.sees('Il n’y a rien à activer ici')
  await page.escape()
  await page.press('Retirer de ce poste')
  await page.until(() => expect(page.notice()).toMatch(/^Clé retirée \| Un autre accès est enregistré/))
  await page.press('Vérifier, puis activer', '.connect-saved')
  await page.press('Activer ces traitements')
  await page.until(() => expect(page.notice()).toMatch(/^5 traitements activés/))
})

test('a key of the router that serves nothing can be removed, and the one in service stays', async () => {
  const page = await startConnecting()
  await page.inService('mistral')
  // A successful last call is recorded first, so that the end of the test can show that removing
  // the unused key leaves it alone.
  await page.setSettings({ lastCall: { a: '2026-07-15T08:00:00.000Z', ok: true } })
  await connect(page, KEYS.openrouter)
  await page.escape()
  await page.find('.connect-saved', 'aucun traitement ne s’en sert')
  await page.press('Retirer OpenRouter de ce poste')
  await page.until(() => expect(page.notice()).toMatch(/^Clé retirée/))
  const keys = ['openrouter', 'mistral'].map((kind) => page.main.base.getSecret(`model-key:acces:${kind}|`))
  // Both keys are read from the store itself: the removed one is gone and the one in service is
  // unchanged.
  expect(keys).toEqual([null, KEYS.mistral])
  await page.sees('Dernier appel réussi')
})
