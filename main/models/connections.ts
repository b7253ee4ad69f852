import {
  secretRefFor,
  TREATMENTS,
  type Connection,
  type ProposedTreatment,
  type Routing,
  type Treatment,
} from '../../core/routing.ts'
import type { ModelRecord, Settings } from '../../core/settings.ts'
import type { Base } from '../app/database.ts'
import { readRouting } from './authorization.ts'

// The connections to models and what they are used for. None can be made yet; one that an earlier version made can be
// removed.

export interface ActivationOutcome {
  connection: Connection
  proposed: ProposedTreatment[]
  unavailable: Treatment[]
  kept: Treatment[]
}

export interface Discovered {
  config: Pick<ModelRecord, 'kind' | 'model'> & Partial<ModelRecord> & { key?: string }
  models: string[]
}

export type ActivationPlan = { ok: true; outcome: ActivationOutcome } | { ok: false; code: string }

export function planActivation(_base: Base, _discovered: Discovered, _encrypts: boolean, _now: string): ActivationPlan {
  return { ok: false, code: 'profil_inconnu' }
}

export function applyActivation(_base: Base, plan: ActivationPlan, _now: string, _encrypts: boolean): ActivationPlan {
  return plan
}

/** Removes a connection with its key, and returns the treatments that it leaves without one. */
export function deleteConnection(base: Base, connectionId: string): Treatment[] {
  return base.transaction(() => {
    const routing = readRouting(base)
    if (!routing.connections[connectionId]) return []
    const { [connectionId]: _, ...connections } = routing.connections
    const assignments = { ...routing.assignments }
    const orphaned = TREATMENTS.filter((treatment) => {
      const assignment = assignments[treatment]
      return 'route' in assignment && assignment.route.connectionId === connectionId
    })
    for (const treatment of orphaned) {
      const revision = assignments[treatment].revision + 1
      assignments[treatment] = { treatment, revision, state: 'unconfigured', reason: 'connection-removed' }
    }
    putRouting(base, { ...routing, connections, assignments })
    base.putSecret(secretRefFor(connectionId), null)
    return orphaned
  })
}

function putRouting(base: Base, routing: Routing): void {
  base.putDoc('settings', 'app', null, { ...base.getDoc<Settings>('settings', 'app'), routing })
}
