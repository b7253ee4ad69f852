import type { FailureCode } from '../failureCodes.ts'
import { placeOf } from './modelsOnThisMachine.ts'
import {
  isTreatment,
  MAX_REVISION,
  TREATMENTS,
  type Assignment,
  type Connection,
  type ProposedTreatment,
  type Route,
  type Routing,
  type Treatment,
} from './treatments.ts'
import { isSafeModelName } from './preferredModels.ts'
import { profileAt, type Configuration } from './providerProfiles.ts'

/** A change of some assignments, which holds only while they are as their reviewer saw them. */
export interface RoutingProposal {
  intent: 'propose' | 'activate'
  expectedRevisions: Partial<Record<Treatment, number>>
  changes: Partial<Record<Treatment, 'off' | Route>>
  id?: string
  scope?: 'initial-setup'
  createdAt?: string
}

export interface Refusal {
  ok: false
  code: FailureCode
}

export function refusal(code: FailureCode): Refusal {
  return { ok: false, code }
}

/** How a connection would serve a treatment, or null when it cannot. */
export function routeFor(connection: Connection, treatment: Treatment): Route | null {
  const profile = profileAt(connection.profile)
  // The connections of early versions do not say what they support.
  const supports = connection.supports as Connection['supports'] | undefined
  const serving = profile?.configurations.find(
    (one) => one.treatment === treatment && (!supports || one.id === supports[treatment]),
  )
  if (!profile || !serving) return null
  const named = treatment === 'transcription' ? connection.offers?.audio : connection.offers?.text
  const requestedModel = profile.userNamedModels ? (named ?? '').trim() : serving.model
  if (!isSafeModelName(requestedModel, { vendorPrefix: !profile.userNamedModels })) return null
  return {
    connectionId: connection.id,
    requestedModel,
    configuration: { id: serving.id, revision: serving.revision },
    profile: profile.ref,
    evidence: serving.evidence,
  }
}

export function isInService({ assignments }: Routing, connection: Connection | undefined): boolean {
  return Object.values(assignments).some((one) => one.state === 'active' && one.route.connectionId === connection?.id)
}

/**
 * What a saved connection could take over: the treatments that have none and, while it serves nothing, those for which
 * another one only waits for the user's word.
 */
export function withinReach(routing: Routing, connection: Connection): Treatment[] {
  const serves = isInService(routing, connection)
  return TREATMENTS.filter((treatment) => {
    const one = routing.assignments[treatment]
    const isFree =
      one.state === 'unconfigured' ||
      (one.state === 'proposed' && (!serves || one.route.connectionId === connection.id))
    return isFree && routeFor(connection, treatment) !== null
  })
}

/** A route as the user reviews it. */
export function described(
  connection: Connection,
  treatment: Treatment,
  { requestedModel, evidence }: Route,
  revision: number,
): ProposedTreatment {
  const place = placeOf(evidence, connection, requestedModel)
  const line = { treatment, revision, accessLabel: connection.label, requestedModel, place }
  const mixesVoices = treatment === 'transcription' && evidence.diarization === 'unsupported'
  return mixesVoices ? { ...line, voicesUnavailable: true } : line
}

/** The routing with all of a proposal's changes, or the first reason for which none is made. */
export function applyProposal(
  routing: Routing,
  { intent, expectedRevisions, changes }: RoutingProposal,
  now: string,
): { ok: true; settings: Routing } | Refusal {
  for (const treatment of Object.keys(changes)) {
    if (!isTreatment(treatment)) return refusal('traitement_inconnu')
    if (expectedRevisions[treatment] === undefined) return refusal('revision_manquante')
  }
  for (const [treatment, expected] of Object.entries(expectedRevisions)) {
    if (!isTreatment(treatment)) return refusal('traitement_inconnu')
    if (routing.assignments[treatment]?.revision !== expected) return refusal('revision_perimee')
    if (expected >= MAX_REVISION) return refusal('revision_epuisee')
  }
  const assignments: Record<Treatment, Assignment> = { ...routing.assignments }
  for (const [treatment, change] of Object.entries(changes) as [Treatment, 'off' | Route][]) {
    const next = { treatment, revision: assignments[treatment].revision + 1 }
    if (change === 'off') {
      assignments[treatment] = { ...next, state: 'off', changedAt: now }
      continue
    }
    const connection = connectionOf(routing, change.connectionId)
    if (!connection) return refusal('connexion_inconnue')
    const serving = configurationOf(connection, treatment, change)
    if (!serving) return refusal('configuration_inconnue')
    const route = { ...change, evidence: serving.evidence }
    if (intent === 'activate') assignments[treatment] = { ...next, state: 'active', route, authorizedAt: now }
    else if (assignments[treatment].state === 'active') return refusal('proposition_sur_actif')
    else assignments[treatment] = { ...next, state: 'proposed', route }
  }
  return { ok: true, settings: { ...routing, assignments } }
}

export function connectionOf({ connections }: Routing, id: string): Connection | undefined {
  return Object.hasOwn(connections, id) ? connections[id] : undefined
}

/** The configuration that a route names, when its connection's profile really has it for this treatment and model. */
function configurationOf(connection: Connection, treatment: Treatment, route: Route): Configuration | undefined {
  const profile = profileAt(route.profile)
  if (!profile || profile !== profileAt(connection.profile)) return undefined
  return profile.configurations.find(
    (one) =>
      one.id === route.configuration.id &&
      one.revision === route.configuration.revision &&
      one.treatment === treatment &&
      (profile.userNamedModels ? isSafeModelName(route.requestedModel) : one.model === route.requestedModel),
  )
}
