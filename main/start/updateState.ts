import type { UpdateState } from '../../bridge/bridgeRecords.ts'
import type { UpdateEvent } from '../../desktop/shell.ts'

/** A version that was downloaded stays in the state whatever later checks say: it installs at the next quit. */
export function reduce(state: UpdateState, event: Exclude<UpdateEvent, { type: 'warning' }>, now: string): UpdateState {
  switch (event.type) {
    case 'checking':
      return { ...state, outcome: 'checking', message: null }
    case 'available':
      return { ...state, outcome: 'available', available: event.version, checkedAt: now }
    case 'not-available':
      return { ...state, outcome: 'up-to-date', available: null, checkedAt: now }
    case 'downloaded':
      return { ...state, outcome: 'available', available: null, downloaded: event.version, checkedAt: now }
    case 'error':
      return { ...state, outcome: 'error', message: event.message }
  }
}

/** Where an update has failed. */
export function stageOf({ available, downloaded }: UpdateState): 'download' | 'install' | 'check' {
  if (available) return 'download'
  return downloaded ? 'install' : 'check'
}
