/*
 * Checks how settings and the last call become what the user reads of the model: whether one can
 * run, its state and name, and the time of its last call. The clock is frozen, because call labels
 * depend on today and a recorded call bears the current time. The last test works on the shared
 * desk state, so its two calls depend on their order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emptyRouting } from '../../../core/models/treatments.ts'
import { routed } from '../../testing/routedModel.ts'
import { defaultSettings } from '../initialState.ts'
import { modelStep } from '../settings/firstStepsState.ts'
import { getState } from '../state.ts'
import { callLabel, modelIdentity, modelPossible, modelState, noteModelCall } from './modelStatus.ts'

const now = new Date('2026-10-05T10:00:00')
beforeEach(() => vi.useFakeTimers({ now }))
afterEach(() => vi.useRealTimers())

// A treatment that is only proposed never runs. The third row shows that the provider's kind does
// not settle the place: the same kind with a `-cloud` model does not count as this machine.
test.each([
  ['openai', 'gpt', 'active', true, false],
  ['ollama', 'mistral', 'active', true, true],
  ['ollama', 'gpt-oss:120b-cloud', 'active', true, false],
  ['ollama', 'mistral', 'proposed', false, false],
] as const)('%s with %s, %s: can run %s, with nothing leaving this machine %s', (profile, model, state, any, local) => {
  const routing = routed(profile, model, state)
  expect(modelPossible({ routing, localOnly: false })).toBe(any)
  expect(modelPossible({ routing, localOnly: true })).toBe(local)
})

test('what the title bar says of the model', () => {
  const model = { kind: 'mistral', endpoint: '', model: 'large' }
  const settings = { routing: routed('mistral', 'large'), localOnly: false, model }
  const call = { a: now.toISOString(), ok: false, reason: 'clé refusée' }
  // The routing decides first: with nothing active the state is `none`, although a model record is
  // set.
  expect(modelState({ ...settings, routing: emptyRouting() })).toEqual({ state: 'none' })
  expect(modelState(settings)).toEqual({ state: 'untested', name: 'Mistral · large' })
  expect(modelState({ ...settings, lastCall: call })).toMatchObject({ state: 'failed', reason: 'clé refusée' })
  expect(modelStep({ settings: { ...defaultSettings(), ...settings, lastCall: call }, modelDeclined: true })).toBe(
    'to_verify',
  )
})

test('the time of a call', () => {
  expect(callLabel('2026-10-05T09:07:00')).toBe('à 09:07')
  expect(callLabel('2026-10-03T09:07:00')).toBe('le 03/10 à 09:07')
})

test('a call of a model that was replaced since is not recorded', () => {
  // This identity names another model than the state holds, so noteModelCall returns before it
  // writes; the next call matches and is recorded.
  noteModelCall(true, undefined, modelIdentity({ kind: 'openai', endpoint: '', model: 'old' }))
  expect(getState().settings.lastCall).toBeUndefined()
  noteModelCall(true, undefined, '')
  expect(getState().settings.lastCall).toEqual({ a: now.toISOString(), ok: true })
})
