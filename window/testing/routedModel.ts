/*
 * Builds model routings for tests: `routed` writes an assignment and its connection into the
 * routing it is given, or into an empty one, and returns that same object for further calls.
 */
import { emptyRouting, type Evidence, type Treatment } from '../../core/models/treatments.ts'

/** Gives a treatment a model, in a routing that may have others. */
export function routed(
  profile: string,
  model: string,
  state: 'active' | 'proposed' = 'active',
  treatment: Treatment = 'worksheet',
  routing = emptyRouting(),
) {
  const ref = { id: profile, revision: 1 }
  const evidence: Evidence = {
    revision: '1',
    protocolObserved: true,
    capability: 'supported',
    destination: { kind: 'not-established' },
    references: [],
  }
  const route = { connectionId: profile, requestedModel: model, configuration: ref, profile: ref, evidence }
  const common = { treatment, revision: 2, route }
  // Only an active assignment carries `authorizedAt`.
  routing.assignments[treatment] = state === 'active' ? { ...common, state, authorizedAt: '' } : { ...common, state }
  // Keyed by profile: two treatments routed through one profile share a connection, which offers
  // the model given last.
  routing.connections[profile] = {
    id: profile,
    label: profile,
    profile: ref,
    endpoint: '',
    createdAt: '',
    supports: {},
    offers: { text: model },
    credential: null,
  }
  return routing
}
