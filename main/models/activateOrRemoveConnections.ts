import {
  applyProposal,
  connectionOf,
  described,
  refusal,
  routeFor,
  withinReach,
  type Refusal,
  type RoutingProposal,
} from '../../core/models/routeTreatments.ts'
import {
  isTreatment,
  secretRefFor,
  TREATMENTS,
  type Connection,
  type ProposedTreatment,
  type Routing,
  type Treatment,
  type TreatmentsOutcome,
} from '../../core/models/treatments.ts'
import type { Settings } from '../../core/settings.ts'
import type { Base } from '../app/database.ts'
import { keyObstacle, readRouting } from './allowTreatment.ts'
import { connectionsChanged } from './modelTurns.ts'

// The stored connections and what they are used for. Every change names the revision that the user had before their
// eyes, and is refused against any other.

export interface ActivationOutcome extends TreatmentsOutcome {
  connection: Connection
}

export type Activation = { ok: true; outcome: ActivationOutcome } | Refusal

export type Target = { kind: 'off' } | { kind: 'connection'; connectionId: string }

/** The user accepts what was proposed. */
export function activateProposed(base: Base, reviewed: Partial<Record<Treatment, number>>, now: string): Activation {
  const routing = readRouting(base)
  const proposal: RoutingProposal = { intent: 'activate', expectedRevisions: {}, changes: {} }
  const proposed: ProposedTreatment[] = []
  let first: Connection | undefined
  for (const [treatment, revision] of Object.entries(reviewed)) {
    if (!isTreatment(treatment) || !Number.isInteger(revision)) continue
    const assignment = routing.assignments[treatment]
    if (assignment.state !== 'proposed') return refusal('traitement_non_propose')
    if (assignment.revision !== revision) return refusal('proposition_perimee')
    const connection = connectionOf(routing, assignment.route.connectionId)
    if (!connection) return refusal('connexion_absente')
    first ??= connection
    proposal.expectedRevisions[treatment] = revision
    proposal.changes[treatment] = assignment.route
    proposed.push(described(connection, treatment, assignment.route, revision + 1))
  }
  if (!first) return refusal('aucune_proposition')
  const applied = apply(base, proposal, now)
  const kept = TREATMENTS.filter((treatment) => !(treatment in proposal.changes))
  return applied.ok ? { ok: true, outcome: { connection: first, proposed, unavailable: [], kept } } : applied
}

/** Proposes to a saved connection what it could take over, for the review that the user has asked for. */
export function proposeConnection(base: Base, connectionId: string, now: string): { ok: true } | Refusal {
  const routing = readRouting(base)
  const connection = connectionOf(routing, connectionId)
  if (!connection) return refusal('connexion_inconnue')
  const obstacle = keyObstacle(base, connection)
  if (obstacle) return refusal(obstacle)
  const proposal: RoutingProposal = { intent: 'propose', expectedRevisions: {}, changes: {} }
  for (const treatment of withinReach(routing, connection)) {
    const assignment = routing.assignments[treatment]
    const route = routeFor(connection, treatment)
    if (!route || ('route' in assignment && assignment.route.connectionId === connectionId)) continue
    proposal.expectedRevisions[treatment] = assignment.revision
    proposal.changes[treatment] = route
  }
  return Object.keys(proposal.changes).length > 0 ? apply(base, proposal, now) : { ok: true }
}

/** Moves one treatment. The user chose this very connection for it, so it is active at once. */
export function assignTreatment(
  base: Base,
  treatment: Treatment,
  target: Target,
  reviewedRevision: number,
  now: string,
): { ok: true } | Refusal {
  const routing = readRouting(base)
  if (routing.assignments[treatment].revision !== reviewedRevision) return refusal('revision_perimee')
  const connection = target.kind === 'off' ? null : connectionOf(routing, target.connectionId)
  if (connection === undefined) return refusal('connexion_inconnue')
  const change = connection ? routeFor(connection, treatment) : 'off'
  if (!change) return refusal('traitement_non_pris_en_charge')
  const expectedRevisions = { [treatment]: reviewedRevision }
  return apply(base, { intent: 'activate', expectedRevisions, changes: { [treatment]: change } }, now)
}

/** Removes a connection with its key, and returns the treatments that it leaves without one. */
export function deleteConnection(base: Base, connectionId: string): Treatment[] {
  return base.transaction(() => {
    const routing = readRouting(base)
    if (!connectionOf(routing, connectionId)) return []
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
    put(base, { ...routing, connections, assignments })
    base.putSecret(secretRefFor(connectionId), null)
    return orphaned
  })
}

/** The last call is told of the model in service: when another takes its place, it is forgotten. */
export function put(base: Base, routing: Routing): void {
  const { lastCall, ...others } = base.getDoc<Partial<Settings>>('settings', 'app') ?? {}
  const before = firstInService(readRouting(base))
  const holds = before === undefined || before === firstInService(routing)
  base.putDoc('settings', 'app', null, { ...others, ...(holds && lastCall && { lastCall }), routing })
  // Whoever waits looks again once the transaction around this has ended.
  connectionsChanged()
}

function firstInService({ assignments }: Routing): string | undefined {
  const first = TREATMENTS.map((treatment) => assignments[treatment]).find((one) => one.state === 'active')
  return first && `${first.route.connectionId} ${first.route.requestedModel}`
}

function apply(base: Base, proposal: RoutingProposal, now: string): { ok: true } | Refusal {
  return base.transaction(() => {
    const routing = readRouting(base)
    const applied = applyProposal(routing, proposal, now)
    if (!applied.ok) return applied
    for (const route of Object.values(proposal.changes)) {
      const connection = route !== 'off' && connectionOf(routing, route.connectionId)
      const obstacle = connection && keyObstacle(base, connection)
      if (obstacle) return refusal(obstacle)
    }
    put(base, applied.settings)
    return { ok: true }
  })
}
