/*
 * Checks `worksHere` against whole routings, each laid over the default settings. The rows vary
 * where a model runs, whether it is active or only proposed, and whether `localOnly` is set.
 */
import { expect, test } from 'vitest'
import { emptyRouting } from '../../../core/models/treatments.ts'
import { DEFAULT_SETTINGS } from '../../../core/defaultSettings.ts'
import { routed } from '../../testing/routedModel.ts'
import { worksHere } from './allModelsLocal.ts'

const local = () => routed('ollama', 'mistral')
/**
 * Starts from the local routing and adds an active provider model to it. With `localOnly` off the
 * result is false; with it on, the provider's treatments no longer count and the same routing
 * gives true.
 */
const both = () => routed('openai', 'gpt', 'active', 'report', local())

// What is said to stay on this machine really does.
test.each([
  ['no model', emptyRouting(), false, false],
  ['one on this machine', local(), false, true],
  ['one of the same program that works elsewhere', routed('ollama', 'gpt-oss:120b-cloud'), false, false],
  ['one here, one at a provider', both(), false, false],
  ['the same, with the provider shut out', both(), true, true],
  [
    'one here, one at a provider that is only proposed',
    routed('openai', 'gpt', 'proposed', 'report', local()),
    false,
    true,
  ],
])('%s', (_, routing, localOnly, here) => {
  expect(worksHere({ ...DEFAULT_SETTINGS, routing, localOnly })).toBe(here)
})
