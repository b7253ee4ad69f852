/*
 * Keeps the update state in a closure and answers the window from it. A check contacts nothing: it
 * replaces the state with an 'up-to-date' one stamped with the present time, which later calls of
 * updateState then return.
 */
import type { Handlers } from '../../bridge/operations.ts'
import type { UpdateState } from '../../bridge/records.ts'
import { serve } from '../app/gateway.ts'
import { shell } from '../app/platform.ts'

/** Serves what the window asks about new versions. None is looked for yet. */
export function startUpdates(): void {
  let state: UpdateState = {
    current: shell().version,
    channel: 'latest',
    outcome: 'unknown',
    available: null,
    downloaded: null,
    checkedAt: null,
    message: null,
  }
  serve({
    updateState: () => state,
    checkForUpdate: () => (state = { ...state, outcome: 'up-to-date', checkedAt: new Date().toISOString() }),
    installUpdate: () => false,
    bulletins: () => [],
  } satisfies Partial<Handlers>)
}
