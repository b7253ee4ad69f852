/*
 * Plays the router's sign-in screen through the page, with the bridge's sign-in answers replaced.
 * One test feeds it failures one after the other, the other lets an answer arrive after the screen
 * has gone.
 */
import { expect, test } from 'vitest'
import type { ConnectResult } from '../../bridge/bridgeRecords.ts'
import { startConnecting } from '../testing/connecting.tsx'

// The sign-in itself needs a browser: the scenarios play it. Here its answers come as they would after it.

async function startDisclosure() {
  const page = await startConnecting()
  await page.openPage()
  await page.press('Se connecter')
  return page
}

test('each end of a sign-in is told in its own words, and the next one can begin', async () => {
  const page = await startDisclosure()
  // This first refusal comes before signInModel is replaced; the loop below then supplies its own
  // answers.
  await page.setSettings({ localOnly: true })
  await page.press('Ouvrir mon navigateur')
  await page.find('[role=alert]', 'aucun fournisseur en ligne ne peut être connecté')
  // The first two codes have a sentence of their own in the screen; the third is classified as a
  // provider error and brings a link.
  for (const [error, sentence] of [
    ['etat_inattendu', 'ne correspond pas à la connexion demandée'],
    ['echange_incertain', 'Une clé a pu être créée'],
    ['model_upstream_402', 'La connexion n’a pas abouti. Le fournisseur demande un paiement'],
  ] as const) {
    page.main.instead.signInModel = () => ({ ok: false, error })
    await page.press('Ouvrir mon navigateur')
    await page.find('[role=alert]', sentence)
  }
  // The link belongs to the last failure of the loop, the demand for payment.
  expect((await page.find<HTMLAnchorElement>('a', 'facturation chez OpenRouter')).href).toMatch(/\/credits$/)
})

test('leaving the screen ends the sign-in, and its late answer moves nothing', async () => {
  const page = await startDisclosure()
  // Held open so that the test decides when the sign-in answers.
  const answer = Promise.withResolvers<ConnectResult>()
  page.main.instead.signInModel = () => answer.promise
  await page.press('Ouvrir mon navigateur')
  await page.escape()
  await page.until(() => expect(page.main.asked.at(-1)?.name).toBe('cancelSignInModel'))
  // Opens a second disclosure: the late answer belongs to the first one and must not move this one
  // on.
  await page.press('Se connecter')
  answer.resolve(await page.api.connectModel(...page.providers.pasted('openrouter')))
  // Waits for the connection to reach the settings, since a check that a heading is absent would
  // otherwise pass before anything had happened.
  await page.until(() => expect(page.store.getState().settings.lastCall).toBeDefined())
  await page.press('Annuler')
  expect(page.shown('h2', 'Vérifier, puis activer')).toBeUndefined()
})
