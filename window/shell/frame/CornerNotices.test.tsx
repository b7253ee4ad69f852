/*
 * Renders the notices live and checks how they are grouped by title and when they move above the
 * corner in which the user is working. The store is filled before each rendering, and polling
 * waits until the notices have been drawn.
 */
import { expect, test, vi } from 'vitest'
import { defaultSettings, seedReal } from '../../store/initialState.ts'
import { replaceState } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { render } from '../../testing/render.tsx'
import { Toasts } from './CornerNotices.tsx'

const PARC = { id: 'parc', code: 'PARC', name: 'Parc', dir: '/chantiers/Parc', createdAt: '2026-01-05' }

test('what has the same title is said together, the latest lines in full', async () => {
  replaceState(seedReal(PARC, defaultSettings()))
  const { host } = render(<Toasts />, { live: true })
  for (const name of ['a', 'b', 'c', 'd', 'e']) toast('Pièce non lue', `${name}.mov dépasse 100 Mo`)
  toast('Boîte relevée')
  const told = () => [...host.querySelectorAll('.notice')].map((notice) => notice.querySelectorAll('p').length)
  // Five alike give a title, the three latest lines and "+ 2", five paragraphs in all. The notice
  // without detail has its title alone.
  await expect.poll(told).toEqual([5, 1])
  expect(host.textContent).toContain('e.mov dépasse 100 Mo+ 2')
})

test.each([
  ['in a form that ends there', { bottom: 860, right: 1360 }, true],
  ['in a form further up', { bottom: 400, right: 1360 }, false],
  ['in the column beside it', { bottom: 860, right: 1000 }, false],
])('a notice leaves its corner to a user who works %s', async (_, edges, isAbove) => {
  // With a corner of 340 by 240, this window sets the limits at right 1140 and bottom 680. Only
  // 1360 and 860 exceed both; a bottom of 400 or a right edge of 1000 fails one.
  vi.stubGlobal('innerWidth', 1480)
  vi.stubGlobal('innerHeight', 920)
  replaceState(seedReal(PARC, defaultSettings()))
  const { host } = render(
    <form>
      <input />
      <Toasts />
    </form>,
    { live: true },
  )
  await expect.poll(() => host.querySelector('input')).not.toBeNull()
  // Field and form both report these same edges.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(edges as DOMRect)
  // The focus must come before the notice, because the position is worked out when the latest
  // notice changes.
  host.querySelector('input')!.focus()
  toast('Intervenant ajouté')
  await expect.poll(() => host.querySelector('.notice')).not.toBeNull()
  expect(host.querySelector('.toasts')!.classList.contains('above')).toBe(isAbove)
})
