/*
 * Renders the first steps over seeded desk states and checks, by the exact list of button texts,
 * which steps are still offered. Each row then presses the first button, if there is one, and
 * mounts the component again to see that it stays empty.
 */
import { act } from 'react'
import { beforeEach, expect, test } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { seed } from '../../store/initialState.ts'
import { type DeskState, replaceState } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { FirstSteps } from './FirstSteps.tsx'

beforeEach(() => localStorage.clear())

const NAMED = { firmName: 'Lanvaux', coordinatorName: 'Hélène Kerdraon' }
const REAL: CatalogEntry = { id: 'parc', code: 'PRC', name: 'Parc', dir: '/Parc', createdAt: '2026-07-01' }
const ARCHIVED: CatalogEntry = { ...REAL, id: 'gare', archivedAt: '2026-07-02' }
const TUTORIAL: CatalogEntry = { ...REAL, id: 'kpr', tutorial: true }

test.each<[string, CatalogEntry[], object, Partial<DeskState>, string[] | null]>([
  ['nothing', [], {}, {}, ['Connecter un modèle', 'Ouvrir un dossier', 'Renseigner les coordonnées du cabinet']],
  ['a site', [REAL], {}, {}, ['Connecter un modèle', 'Renseigner les coordonnées du cabinet']],
  ['all but a model', [REAL, ARCHIVED], NAMED, {}, ['Connecter un modèle']],
  ['all, without a model by choice', [REAL], NAMED, { modelDeclined: true }, null],
  ['nothing, on a tutorial site', [TUTORIAL], {}, {}, null],
])('with %s done, what is left is offered', (_, sites, names, state, left) => {
  const base = seed()
  replaceState({ ...base, catalog: sites, settings: { ...base.settings, ...names }, ...state })
  const { host, show } = render(<FirstSteps />)
  const buttons = [...host.querySelectorAll('button')]
  // The head's and the note's buttons frame the steps, so a null row, where nothing renders,
  // expects no button at all.
  expect(buttons.map(({ textContent }) => textContent)).toEqual(left ? ['Plus tard', ...left, 'Lire la note'] : [])

  // Put off once, they stay away.
  act(() => buttons[0]?.click())
  // The new key forces a fresh mount, so the hidden state must come from what was stored, not from
  // the component's own memory.
  show(<FirstSteps key="later" />)
  expect(host.textContent).toBe('')
})
