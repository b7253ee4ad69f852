/*
 * Runs the treatments section against the test page's api and checks what a user reads, presses
 * and has in focus. Each test draws the section through startRegister, puts connections into
 * service and then waits for the labels to settle. Changes made straight through the api do not
 * reach the window until its settings are read again, which the tests use to produce outdated
 * state.
 */
import { expect, test, vi } from 'vitest'
import type { Treatment } from '../../core/models/treatments.ts'
import { startConnecting } from '../testing/connecting.tsx'

/**
 * Draws the section with a spy in place of the arrival callback. The component is imported only
 * after startConnecting has resolved.
 */
async function startRegister(openTreatment: Treatment | null = null) {
  const page = await startConnecting()
  const { TreatmentsSection } = await import('./Treatments.tsx')
  const onTreatmentOpened = vi.fn()
  page.show(<TreatmentsSection api={page.api} {...{ openTreatment, onTreatmentOpened }} />)
  // Compares all state labels at once, in page order and joined by commas, and retries until they
  // match.
  const reads = (labels: string) =>
    page.until(() =>
      expect([...page.host.querySelectorAll('.marked')].map(({ textContent }) => textContent).join(', ')).toBe(labels),
    )
  return { ...page, reads, onTreatmentOpened }
}

test('each treatment says how it stands', async () => {
  const page = await startRegister()
  // Five labels, one for each treatment. Further down, "proposé, pas activé" is a single label
  // with a comma of its own, so that line lists five as well.
  await page.reads('à régler, à régler, à régler, à régler, à régler')
  await page.inService('anthropic', ['worksheet', 'commitment_extraction'])
  await page.api.assignTreatment('report', null, 2)
  // An empty change makes the window read the settings again, after the api call that went past
  // it.
  await page.setSettings({})
  await page.reads('en service, en service, proposé, pas activé, aucun accès ne sait le faire, éteint')
  await page.setSettings({ localOnly: true })
  await page.find('#treatment-worksheet', 'bloqué par « ce poste uniquement »')
  await page.find('#treatment-worksheet .treatment-warning', 'lieu de traitement non établi')
  await page.setSettings({}, '')
  // The fourth label returns to "à régler": with no connections left, no access can be blamed for
  // lacking the ability. The treatment that was switched off stays off.
  await page.reads('l’accès a été retiré, l’accès a été retiré, l’accès a été retiré, à régler, éteint')
})

test('a change names its consequence, is refused when outdated, and then works on what is shown', async () => {
  const page = await startRegister('transcription')
  await page.inService('ollama')
  await page.inService('openrouter', [])
  expect(page.onTreatmentOpened).toHaveBeenCalled()
  await page.sees('Observé à 0,09')
  await page.press('Modifier ce traitement')
  expect((await page.find('label', 'ne prend pas en charge ce traitement')).querySelector('input')?.disabled).toBe(true)
  // Nothing is chosen yet, so there is nothing to apply.
  await page.find('button:disabled', 'Appliquer')
  await page.press('OpenRouter · proposé, pas activé')
  expect(page.host.textContent).toMatch(
    /passera par OpenRouter : .*sous 25 Mo.* ira vers un lieu de traitement non établi\./,
  )

  // Changes the assignment behind the window's back, so the editor still holds the older revision
  // and its next Apply is refused.
  await page.api.assignTreatment('transcription', null, 2)
  await page.press('Appliquer')
  await page.sees('Le changement a échoué : revision_perimee — le traitement a changé entre-temps')
  await page.reads('en service, en service, en service, éteint, en service')
  // The same button now succeeds without a new choice, because the refusal made the editor read
  // the current revision.
  await page.press('Appliquer')
  await page.reads('en service, en service, en service, en service, en service')

  await page.press('Relire les feuilles')
  await page.find('dd', 'Rien : le modèle tourne sur ce poste')
  await page.press('Modifier ce traitement')
  await page.press('Ne pas utiliser de modèle')
  await page.press('Appliquer')
  await page.reads('éteint, en service, en service, en service, en service')
})

test('the keyboard goes on where the pressed button stood', async () => {
  const page = await startRegister('report')
  await page.inService('anthropic')
  // Restricted to the report's entry, since every treatment keeps its own editor in the page even
  // while folded. Focus is set first, as the test asks where it goes once the pressed button is
  // gone.
  const press = async (text: string): Promise<void> => {
    ;(await page.find('#treatment-report button:not(:disabled)', text)).focus()
    await page.press(text, '#treatment-report')
  }
  // The focused element may be an input inside an option, so its name is read from the surrounding
  // label or button.
  const focused = (name: string) =>
    page.until(() => expect(document.activeElement?.closest('label, button')?.textContent).toContain(name))
  await press('Modifier ce traitement')
  await focused('Anthropic')
  await page.press('Ne pas utiliser de modèle')
  await press('Appliquer')
  await focused('Modifier ce traitement')
})

test('the failure of one provider is not laid on the one that takes its place', async () => {
  const page = await startRegister()
  await page.inService('mistral')
  await page.inService('openai', [])
  await page.setSettings({ lastCall: { a: '2026-07-15T08:00:00.000Z', ok: false, reason: 'clé refusée' } })
  const lastCallAfter = async (treatment: Treatment) => {
    // Both calls pass revision 3 although the first has already changed the report: revisions are
    // counted for each treatment separately.
    await page.api.assignTreatment(treatment, 'acces:openai|', 3)
    return (await page.api.loadSettings()).lastCall
  }
  expect(await lastCallAfter('report')).toMatchObject({ ok: false })
  // Moving the worksheet to another provider drops the recorded failure, whereas moving the report
  // left it in place.
  expect(await lastCallAfter('worksheet')).toBeUndefined()
})

test('a model server is named in the language of the interface', async () => {
  const page = await startRegister()
  await page.inService('ollama')
  await page.find('.treatment-way', 'Un serveur que vous indiquez')
  await page.setSettings({ language: 'en' })
  await page.find('.treatment-way', 'on this device')
  expect(page.host.textContent).toContain('A server that you name')
  expect(page.host.textContent).not.toContain('Un serveur')
})
