import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { seed } from '../../store/initialState.ts'
import { getState, replaceState } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { SiteSheet } from './SiteSheet.tsx'

test.each([
  // reports, whether the code can be changed, the code once saved
  ['without a report', [], true, 'EC12'],
  ['once reports bear the code', seed().reports, false, 'KPR'],
])('%s', (_, reports, changeable, code) => {
  replaceState({ ...seed(), mode: 'real', reports })
  const onClose = vi.fn()
  const { host } = render(<SiteSheet onClose={onClose} />)
  const field = (label: string) =>
    [...host.querySelectorAll('label')].find(({ textContent }) => textContent === label)!.querySelector('input')!
  const type = (label: string, text: string) =>
    act(() => {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field(label), text)
      field(label).dispatchEvent(new Event('input', { bubbles: true }))
    })

  expect([!field('Code').disabled, !field('Code').title]).toEqual([changeable, changeable])
  if (changeable) type('Code', 'é-c 12x')
  type('Commune', ' Vannes ')
  act(() => host.querySelector('form')!.requestSubmit())
  expect(getState().site).toMatchObject({ code, commune: 'Vannes' })
  expect(getState().toasts).toMatchObject([{ title: 'Fiche enregistrée', detail: `${code} — ${getState().site.name}` }])
  expect(onClose).toHaveBeenCalledOnce()
})
