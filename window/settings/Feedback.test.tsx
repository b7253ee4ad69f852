/*
 * Checks that a feedback that could not be sent keeps its text in the field and raises the notice
 * that fits the failure. The section gets a bridge whose composeFeedback rejects, and the outcome
 * is read from the toasts in the store.
 */
import { expect, test } from 'vitest'
import type { Bridge } from '../../bridge/operations.ts'
import { bridge } from '../store/bridge.ts'
import { seed } from '../store/initialState.ts'
import { getState, replaceState } from '../store/state.ts'
import { render } from '../testing/render.tsx'
import { FeedbackSection } from './Feedback.tsx'

test.each([
  ['envoi_incertain:m365_503', 'Envoi non confirmé', /peut-être parti/],
  ['m365_trop_de_requetes', 'L’envoi n’a pas abouti', /limite les requêtes/],
])('a feedback that fails with %s stays to be sent, and says how it stands', async (failure, title, detail) => {
  // Without a Microsoft account the section does not draw the mailbox button clicked below.
  replaceState({ ...seed(), ready: true, microsoftAccount: { name: 'Claire', email: 'claire@vidal.example' } })
  const api: Bridge = {
    ...bridge(),
    // Attaching is on from the start, so this export runs before composeFeedback and has to
    // succeed.
    exportDiagnostics: async () => ({ path: '/exports/a.json', json: '' }),
    composeFeedback: () => Promise.reject(new Error(failure)),
  }
  const { host, close } = render(<FeedbackSection api={api} />, { live: true })
  await expect.poll(() => host.querySelector('textarea')).not.toBeNull()
  const field = host.querySelector('textarea')!
  // React tracks what is assigned to field.value and would take the event for no change. The
  // prototype's setter passes by that tracking, so onChange runs.
  Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')!.set!.call(field, 'Rien ne répond')
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // Lets React draw with the typed text; the click would otherwise meet a handler that still holds
  // an empty message.
  await new Promise((drawn) => setTimeout(drawn))
  const buttons = [...host.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent?.includes('Microsoft 365'))!.click()
  await expect.poll(() => getState().toasts.at(-1)).toMatchObject({ title, detail: expect.stringMatching(detail) })
  expect(field.value).toBe('Rien ne répond')
  close()
})
