/*
 * Each row takes a fresh empty routing, changes it in place and checks whether isUsableRouting
 * still accepts it, so no row sees another's change.
 */
import { expect, test } from 'vitest'
import { emptyRouting, isUsableRouting, type Routing } from './treatments.ts'

const worksheet = (change: object) => (routing: Routing) => void Object.assign(routing.assignments.worksheet, change)

// The bounds are tested from both sides: revision 1,000,000,000 equals MAX_REVISION and passes,
// one more fails, and an epoch of 0 fails because counts start at 1. A route needs only a
// connectionId that is a non-empty string: 'mistral' passes although connections is empty.
test.each<[string, (routing: Routing) => void, boolean]>([
  ['nothing connected', () => {}, true],
  ['a newer version', (routing) => Object.assign(routing, { version: 2 }), false],
  ['no epoch', (routing) => Object.assign(routing, { authorizationEpoch: 0 }), false],
  ['no connections', (routing) => Object.assign(routing, { connections: undefined }), false],
  ['a sixth treatment', (routing) => Object.assign(routing.assignments, { sorting: {} }), false],
  ['another treatment’s assignment', worksheet({ treatment: 'report' }), false],
  ['the last revision', worksheet({ revision: 1_000_000_000 }), true],
  ['one revision more', worksheet({ revision: 1_000_000_001 }), false],
  ['an unknown state', worksheet({ state: 'paused' }), false],
  ['a place in use', worksheet({ state: 'active', route: { connectionId: 'mistral' } }), true],
  ['a place without a connection', worksheet({ state: 'active', route: {} }), false],
])('a routing with %s', (_with, change, usable) => {
  const routing = emptyRouting()
  change(routing)
  expect(isUsableRouting(routing)).toBe(usable)
})
