import type { FailureCode } from '../../core/failureCodes.ts'
import { profileAt } from '../../core/models/providerProfiles.ts'
import { connectionOf, refusal, type Refusal } from '../../core/models/routeTreatments.ts'
import type { ModelKind } from '../../core/models/providers.ts'
import { placeOf } from '../../core/models/modelsOnThisMachine.ts'
import {
  emptyRouting,
  isUsableRouting,
  secretRefFor,
  type Connection,
  type Route,
  type Routing,
  type Treatment,
} from '../../core/models/treatments.ts'
import type { Base } from '../app/database.ts'
import type { ModelConfig } from './askProvider.ts'

// Whether a treatment may send, and where to. Nothing is remembered: every answer comes from what is stored now.

/** What an authorisation was granted against. When any of it changes, the authorisation is void. */
export interface Binding {
  treatment: Treatment
  assignmentRevision: number
  connectionId: string
  secretRevision: number | null
  authorizationEpoch: number
  viaProposal?: true
}

interface Authorization {
  ok: true
  binding: Binding
  connection: Connection
  route: Route
}

export interface RouteOptions {
  /** Lets a treatment run that the user has not activated yet: only ever on the demonstration. */
  allowProposed?: boolean
}

class RoutingUnreadable extends Error {
  constructor() {
    super('routage_illisible')
  }
}

/** The routing document, a member of the settings that only the model requests change. */
export function readRouting(base: Base): Routing {
  const stored = base.getDoc<{ routing?: unknown }>('settings', 'app')?.routing ?? emptyRouting()
  if (!isUsableRouting(stored)) throw new RoutingUnreadable()
  return stored
}

function isOnThisDevice(connection: Connection, route: Route): boolean {
  return placeOf(route.evidence, connection, route.requestedModel).kind === 'this-device'
}

function authorize(
  base: Base,
  treatment: Treatment,
  localOnly: boolean,
  { allowProposed = false }: RouteOptions = {},
): Authorization | Refusal {
  const routing = readRouting(base)
  const assignment = routing.assignments[treatment]
  if (assignment.state === 'off') return refusal('traitement_eteint')
  if (assignment.state === 'unconfigured') return refusal('traitement_non_configure')
  if (assignment.state === 'proposed' && !allowProposed) return refusal('traitement_non_active')
  const { route } = assignment
  const connection = connectionOf(routing, route.connectionId)
  if (!connection) return refusal('connexion_absente')
  const profile = profileAt(route.profile)
  if (!profile || profile !== profileAt(connection.profile)) return refusal('profil_inconnu')
  if (localOnly && !isOnThisDevice(connection, route)) return refusal('traitement_local_uniquement')
  const binding: Binding = {
    treatment,
    assignmentRevision: assignment.revision,
    connectionId: route.connectionId,
    secretRevision: connection.credential?.revision ?? null,
    authorizationEpoch: routing.authorizationEpoch,
    ...(assignment.state === 'proposed' && { viaProposal: true }),
  }
  return { ok: true, binding, connection, route }
}

const BOUND = ['assignmentRevision', 'connectionId', 'secretRevision', 'authorizationEpoch', 'viaProposal'] as const

export function stillAuthorized(base: Base, binding: Binding, localOnly: boolean): { ok: true } | Refusal {
  const now = authorize(base, binding.treatment, localOnly, { allowProposed: binding.viaProposal })
  if (!now.ok) return now
  return BOUND.every((field) => now.binding[field] === binding[field]) ? { ok: true } : refusal('autorisation_perimee')
}

/** The authorisation with all that a transport needs, the key included. */
export function routedConfig(
  base: Base,
  treatment: Treatment,
  localOnly: boolean,
  options?: RouteOptions,
): (Authorization & { config: ModelConfig }) | Refusal {
  const authorized = authorize(base, treatment, localOnly, options)
  if (!authorized.ok) return authorized
  const { connection, route } = authorized
  const obstacle = keyObstacle(base, connection)
  if (obstacle) return refusal(obstacle)
  const config = configFor(connection, route.requestedModel, keyOf(base, connection))
  if (treatment !== 'transcription') return { ...authorized, config }
  const audioFamily = audioFamilyOf(connection, config.model)
  return { ...authorized, config: { ...config, audioModel: config.model, ...(audioFamily && { audioFamily }) } }
}

/** Why a connection cannot be asked for want of its key, or null when it can. */
export function keyObstacle(base: Base, connection: Connection): FailureCode | null {
  if (connection.credential) return keyOf(base, connection) ? null : 'cle_illisible'
  return profileAt(connection.profile)?.auth === 'none' ? null : 'cle_absente'
}

function keyOf(base: Base, { id, credential }: Connection): string | null {
  return credential && base.getSecret(secretRefFor(id))
}

/** What a connection knows of the model behind this audio deployment. */
export function audioFamilyOf(connection: Connection | undefined, deployment: string | undefined): string | undefined {
  const offers = connection?.offers
  return offers?.audio === deployment ? offers?.audioFamily : undefined
}

export function configFor(connection: Connection, model: string, key: string | null): ModelConfig {
  const { profile, endpoint, apiVersion } = connection
  const kind = profile.id as ModelKind
  return { kind, model, ...(endpoint && { endpoint }), ...(apiVersion && { apiVersion }), ...(key && { key }) }
}
