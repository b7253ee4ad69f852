import type { FailureCode } from '../../core/failureCodes.ts'
import { connectionIdFor, refuseEndpoint, serverBase } from '../../core/models/acceptedModelAddresses.ts'
import { undated } from '../../core/models/preferredModels.ts'
import { isWellFormedKey } from '../../core/models/readPastedKey.ts'
import { profileById, resolveConfiguration, TEXT_TREATMENTS, type Profile } from '../../core/models/providerProfiles.ts'
import {
  applyProposal,
  connectionOf,
  described,
  refusal,
  routeFor,
  type Refusal,
  type RoutingProposal,
} from '../../core/models/routeTreatments.ts'
import { secretRefFor, TREATMENTS, type Connection } from '../../core/models/treatments.ts'
import type { Base } from '../app/database.ts'
import { audioFamilyOf, configFor, keyObstacle, readRouting } from './allowTreatment.ts'
import { put, type Activation, type ActivationOutcome } from './activateOrRemoveConnections.ts'
import type { Discovered } from './findProviderModels.ts'
import type { ModelConfig } from './askProvider.ts'

// A new connection is planned, tested and only then written, with its key and its proposals, all or nothing. It never
// moves a treatment that is in use or switched off.

export interface ActivationPlan {
  ok: true
  outcome: ActivationOutcome
  secret: string | null
  /** The revision of the key that was stored when this was planned. */
  expectedCredential: number | null
  proposal: RoutingProposal
  /** What to test; null when the connection has no text model. */
  probe: ModelConfig | null
}

/** Writes nothing. */
export function planActivation(
  base: Base,
  discovered: Discovered,
  encrypts: boolean,
  now: string,
): ActivationPlan | Refusal {
  const { kind, model, audioModel, apiVersion, key, endpoint: named = '' } = discovered.config
  const profile = profileById(kind)
  if (!profile) return refusal('profil_inconnu')
  const refused = refuseEndpoint(profile, named)
  if (refused) return refusal(refused)
  if (key && !isWellFormedKey(key)) return refusal('fournisseur_inconnu')

  const routing = readRouting(base)
  const endpoint = serverBase(kind, named)
  const id = connectionIdFor(kind, endpoint)
  const previous = connectionOf(routing, id)
  const secret = key || null
  const expectedCredential = previous?.credential?.revision ?? null
  const renewed = secret && { secretRef: secretRefFor(id), revision: (expectedCredential ?? 0) + 1 }
  // A connection that is saved by hand comes without a list of models.
  const audioFamily = discovered.config.audioFamily ?? audioFamilyOf(previous, audioModel)
  const connection: Connection = {
    id,
    label: profile.label,
    profile: profile.ref,
    endpoint,
    ...(apiVersion && { apiVersion }),
    createdAt: now,
    supports: supportsOf(profile, discovered),
    offers: { text: model, ...(audioModel && { audio: audioModel }), ...(audioFamily && { audioFamily }) },
    credential: renewed || (previous?.credential ?? null),
  }
  const obstacle =
    wouldRefuse(previous, connection, secret, encrypts) ?? (secret ? null : keyObstacle(base, connection))
  if (obstacle) return refusal(obstacle)

  const outcome: ActivationOutcome = { connection, proposed: [], unavailable: [], kept: [] }
  const proposal: RoutingProposal = {
    id: `activation:${id}`,
    scope: 'initial-setup',
    intent: 'propose',
    expectedRevisions: {},
    changes: {},
    createdAt: now,
  }
  for (const treatment of TREATMENTS) {
    const { state, revision } = routing.assignments[treatment]
    const route = routeFor(connection, treatment)
    if (state === 'off' || state === 'active') outcome.kept.push(treatment)
    else if (!route) outcome.unavailable.push(treatment)
    else {
      proposal.expectedRevisions[treatment] = revision
      proposal.changes[treatment] = route
      outcome.proposed.push(described(connection, treatment, route, revision + 1))
    }
  }
  // Also when nothing is proposed: a key that replaces an expired one has to be tested before it is kept.
  const [written] = TEXT_TREATMENTS.flatMap((treatment) => routeFor(connection, treatment) ?? [])
  const probe = written ? configFor(connection, written.requestedModel, secret) : null
  return { ok: true, outcome, secret, expectedCredential, proposal, probe }
}

/** Writes a plan, unless what it was made against has changed while its test ran. */
export function applyActivation(base: Base, plan: ActivationPlan, now: string, encrypts: boolean): Activation {
  const { outcome, secret, expectedCredential, proposal } = plan
  const { connection } = outcome
  return base.transaction(() => {
    const routing = readRouting(base)
    const previous = connectionOf(routing, connection.id)
    if ((previous?.credential?.revision ?? null) !== expectedCredential) return refusal('connexion_modifiee')
    const obstacle = wouldRefuse(previous, connection, secret, encrypts)
    if (obstacle) return refusal(obstacle)
    const connections = { ...routing.connections, [connection.id]: connection }
    const applied = applyProposal({ ...routing, connections }, proposal, now)
    if (!applied.ok) return applied
    if (secret) base.putSecret(secretRefFor(connection.id), secret)
    put(base, applied.settings)
    return { ok: true, outcome }
  })
}

function supportsOf(profile: Profile, { config, models, blind }: Discovered): Connection['supports'] {
  const offered = [...models, config.model, config.audioModel ?? ''].map(undated)
  const supports: Connection['supports'] = {}
  for (const treatment of TREATMENTS) {
    const wanted = treatment === 'transcription' ? config.audioModel : config.model
    // A model that sees nothing would take the pages away from the local reading, and a model server hears nothing.
    const unable = treatment === 'document_reading' ? blind : treatment === 'transcription' && config.kind === 'ollama'
    if (!wanted?.trim() || unable) continue
    const serving = resolveConfiguration(profile, treatment, profile.userNamedModels ? [''] : offered)
    if (serving) supports[treatment] = serving.id
  }
  return supports
}

function wouldRefuse(
  previous: Connection | undefined,
  next: Connection,
  secret: string | null,
  encrypts: boolean,
): FailureCode | null {
  if (secret && !encrypts) return 'coffre_indisponible'
  // A stored key would follow the address to a place that nobody gave it for.
  const identity = ({ endpoint, profile, apiVersion }: Connection): string =>
    JSON.stringify([serverBase(profile.id, endpoint), profile.id, profile.revision, apiVersion])
  const keepsKey = previous?.credential && !secret
  return keepsKey && identity(previous) !== identity(next) ? 'identite_immuable' : null
}
