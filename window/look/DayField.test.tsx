/*
 * Types into a rendered `DayField` and checks which texts reach `onDay`, first while typing, then
 * on leaving the field.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../testing/render.tsx'
import { DayField } from './DayField.tsx'

test('a typed day counts when it is whole, and what is none stays until it is mended', async () => {
  const onDay = vi.fn()
  const { host } = render(<DayField label="Échéance" value="2026-07-21" onDay={onDay} />)
  const field = host.querySelector('input')!
  const type = (text: string) =>
    act(() => {
      // React's own setter on the element would note the value as known and drop the event; the
      // prototype's setter goes round it.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, text)
      field.dispatchEvent(new Event('input', { bubbles: true }))
    })
  expect(field.value).toBe('21/07/2026')
  for (const text of ['2', '24/12/20', '31/02/2026', '24/12/2026', '']) await type(text)
  // '24/12/20' could still become 2026, and 31 February is no day, so neither is reported.
  expect(onDay.mock.calls).toEqual([['2026-12-24'], ['']])

  const leave = () => act(() => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })))
  onDay.mockClear()
  await type('24/12/0026')
  await leave()
  expect([field.value, field.checkValidity(), onDay.mock.calls]).toEqual(['24/12/0026', false, []])
  await type('24/12/26')
  await leave()
  expect([field.checkValidity(), onDay.mock.calls]).toEqual([true, [['2026-12-24']]])
})
