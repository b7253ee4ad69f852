import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { seed } from '../store/seeds.ts'
import { replaceState } from '../store/state.ts'
import { CurrentView } from './CurrentView.tsx'

test('an action that is being edited does not follow into the next site', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  const first = { ...seed(), ready: true }
  replaceState(first)
  await act(async () => root.render(<CurrentView view="register" dragging={false} onNotes={() => {}} />))
  await act(async () => host.querySelector<HTMLElement>('.action button[aria-label^="Modifier"]')!.click())
  expect(host.querySelector('.action-editor')).not.toBeNull()
  await act(async () => replaceState({ ...first, site: { ...first.site, id: 'gare' } }))
  expect(host.querySelector('.action-editor')).toBeNull()
  await act(async () => root.unmount())
})
