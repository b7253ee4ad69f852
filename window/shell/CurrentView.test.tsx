import { act } from 'react'
import { expect, test } from 'vitest'
import { seed } from '../store/initialState.ts'
import { replaceState } from '../store/state.ts'
import { render } from '../testing/render.tsx'
import { CurrentView } from './CurrentView.tsx'

test('an action that is being edited does not follow into the next site', async () => {
  const first = { ...seed(), ready: true }
  replaceState(first)
  const { host } = render(<CurrentView view="register" dragging={false} />)
  await act(async () => host.querySelector<HTMLElement>('.action button[aria-label^="Modifier"]')!.click())
  expect(host.querySelector('.action-editor')).not.toBeNull()
  await act(async () => replaceState({ ...first, site: { ...first.site, id: 'gare' } }))
  expect(host.querySelector('.action-editor')).toBeNull()
})
