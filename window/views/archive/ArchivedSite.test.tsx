/*
 * Renders the archive page from a seeded state and reads its action rows back as text, to check
 * their order and how each one ends: a closed action in its label, an open one in its deadline.
 */
import { expect, test } from 'vitest'
import { seed } from '../../store/initialState.ts'
import { replaceState } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { ArchiveView } from './ArchivedSite.tsx'

test('an archived register keeps its order, and tells what was closed from what was left open', () => {
  const state = seed()
  const { id, name, code } = state.site
  const at = '2026-07-15T08:00:00.000Z'
  // A-002 stands before A-001 on purpose: sorting by reference would swap the rows and fail the
  // test.
  const actions = [
    { ...state.actions[0]!, ref: 'A-002', status: 'closed' as const },
    { ...state.actions[1]!, ref: 'A-001', status: 'open' as const },
  ]
  replaceState({ ...state, actions, catalog: [{ id, name, code, dir: '/Parc', createdAt: at, archivedAt: at }] })
  const { host } = render(<ArchiveView />)
  const lines = [...host.querySelectorAll('.archive-action')].map(({ textContent }) => textContent)
  expect(lines).toEqual([expect.stringMatching(/^A-002.*Soldée$/), expect.stringMatching(/^A-001.*\d$/)])
})
