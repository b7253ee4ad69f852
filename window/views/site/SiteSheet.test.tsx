/*
 * Checks the site's sheet through its real form and store: saving tidies and stores what was
 * typed, the code is locked once reports exist, and unsaved text is kept per site. Inputs are
 * found by their exact visible label, so the tests lean on the French wording.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { seed } from '../../store/initialState.ts'
import { getState, replaceState } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { SiteSheet } from './SiteSheet.tsx'

const field = (label: string) =>
  [...document.querySelectorAll('label')].find(({ textContent }) => textContent === label)!.querySelector('input')!

function type(label: string, text: string): void {
  act(() => {
    // React overrides the value setter on the input itself to track it; calling the prototype's
    // setter leaves that record stale, so the input event counts as a change and onChange runs.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field(label), text)
    field(label).dispatchEvent(new Event('input', { bubbles: true }))
  })
}

test.each([
  // reports, whether the code can be changed, the code once saved
  ['without a report', [], true, 'EC12'],
  ['once reports bear the code', seed().reports, false, 'KPR'],
])('%s', (_, reports, changeable, code) => {
  replaceState({ ...seed(), mode: 'real', reports })
  const onClose = vi.fn()
  const { host } = render(<SiteSheet onClose={onClose} />)
  expect([!field('Code').disabled, !field('Code').title]).toEqual([changeable, changeable])
  if (changeable) type('Code', 'é-c 12x')
  type('Commune', ' Vannes ')
  act(() => host.querySelector('form')!.requestSubmit())
  expect(getState().site).toMatchObject({ code, commune: 'Vannes' })
  expect(getState().toasts).toMatchObject([{ title: 'Fiche enregistrée', detail: `${code} — ${getState().site.name}` }])
  expect(onClose).toHaveBeenCalledOnce()
})

test('what is typed waits for its own site until it is saved or given up', () => {
  const state = seed()
  const open = (id: string) => {
    // The record's client is emptied on each opening, so text found in the field can only come
    // from a draft, even after a save has written it to the site.
    replaceState({ ...state, mode: 'real', site: { ...state.site, id, client: '' } })
    return render(<SiteSheet onClose={() => {}} />)
  }
  const clientOn = (id: string): string => {
    const sheet = open(id)
    const { value } = field('Maîtrise d’ouvrage')
    sheet.close()
    return value
  }
  for (const end of ['Enregistrer', 'Annuler']) {
    const sheet = open('parc')
    type('Maîtrise d’ouvrage', 'SCI du Parc')
    sheet.close()
    // Another site is opened first, to show that parc's draft neither leaks into it nor is lost by
    // it.
    expect([clientOn('halle'), clientOn('parc')]).toEqual(['', 'SCI du Parc'])

    const again = open('parc')
    const button = [...again.host.querySelectorAll('button')].find(({ textContent }) => textContent === end)!
    act(() => button.click())
    again.close()
    expect(clientOn('parc')).toBe('')
  }
})
