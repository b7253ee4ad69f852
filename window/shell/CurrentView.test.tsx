/*
 * Renders the current view against a seeded store and checks what outlives a change of view, and
 * what must not outlive a change of site. Each test fills the store before it renders, because the
 * component reads the site from there. Clicks and store changes run inside act, so the DOM has
 * settled before it is queried.
 */
import { act } from 'react'
import { expect, test } from 'vitest'
import { seed } from '../store/initialState.ts'
import { replaceState } from '../store/state.ts'
import { render } from '../testing/render.tsx'
import { CurrentView } from './CurrentView.tsx'
import { openLink } from './openScreen.ts'

test('an action that is being edited does not follow into the next site', async () => {
  const first = { ...seed(), ready: true }
  replaceState(first)
  const { host } = render(<CurrentView view="register" dragging={false} />)
  await act(async () => host.querySelector<HTMLElement>('.action button[aria-label^="Modifier"]')!.click())
  expect(host.querySelector('.action-editor')).not.toBeNull()
  // Only the id of the site changes. The register is keyed by it, so React mounts a new one and
  // the open editor goes with the old.
  await act(async () => replaceState({ ...first, site: { ...first.site, id: 'gare' } }))
  expect(host.querySelector('.action-editor')).toBeNull()
})

test('the register keeps its filters until a link leads to an action that they leave out', async () => {
  replaceState({ ...seed(), ready: true })
  const { host, show } = render(<CurrentView view="register" dragging={false} />)
  const chosen = () =>
    [...host.querySelectorAll('.action-filters [aria-pressed="true"]')].map(({ textContent }) => textContent)
  const choose = (text: string) =>
    act(async () =>
      [...host.querySelectorAll<HTMLElement>('.action-filters button')]
        .find((one) => one.textContent === text)!
        .click(),
    )
  await choose('En retard')
  await choose('GO')
  show(<CurrentView view="journal" dragging={false} />)
  show(<CurrentView view="register" dragging={false} />)
  expect(chosen()).toEqual(['En retard', 'GO'])
  show(<CurrentView view="journal" dragging={false} />)
  // The link is followed while the register is hidden. Its focus must still take effect once the
  // register shows again, although the two filters chosen above would leave the action out.
  await act(async () => openLink({ type: 'action', ref: 'A-098' }))
  show(<CurrentView view="register" dragging={false} />)
  expect(host.querySelector('#action-A-098')).not.toBeNull()
})
