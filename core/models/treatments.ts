// Where each kind of work that needs a model is done. The main part alone writes this document; the window reads it.

import { isRecord, recordOf } from '../json.ts'

export const TREATMENTS = ['worksheet', 'commitment_extraction', 'document_reading', 'transcription', 'report'] as const
export type Treatment = (typeof TREATMENTS)[number]

export function isTreatment(value: unknown): value is Treatment {
  return (TREATMENTS as readonly unknown[]).includes(value)
}

export interface Versioned {
  id: string
  revision: number
}

export type Destination =
  | { kind: 'not-established' }
  | { kind: 'declared-eu'; declaredBy: string }
  | { kind: 'this-device' }

export interface Evidence {
  revision: string
  protocolObserved: boolean
  capability: 'supported' | 'unknown'
  destination: Destination
  references: string[]
  diarization?: 'validated' | 'unsupported'
}

export interface Route {
  connectionId: string
  requestedModel: string
  configuration: Versioned
  profile: Versioned
  evidence: Evidence
}

export type Assignment = { treatment: Treatment; revision: number } & (
  | { state: 'unconfigured'; reason: 'never-configured' | 'connection-removed' }
  | { state: 'off'; changedAt: string }
  | { state: 'proposed'; route: Route }
  | { state: 'active'; route: Route; authorizedAt: string }
)

export interface Connection {
  id: string
  label: string
  profile: Versioned
  endpoint: string
  apiVersion?: string
  createdAt: string
  supports: Partial<Record<Treatment, string>>
  /** `audioFamily` is the model behind an audio deployment of Azure. */
  offers: { text: string; audio?: string; audioFamily?: string }
  credential: null | { secretRef: string; revision: number }
}

export interface Routing {
  version: 1
  authorizationEpoch: number
  connections: Record<string, Connection>
  assignments: Record<Treatment, Assignment>
}

/** One line of what an activation would do. */
export interface ProposedTreatment {
  treatment: Treatment
  /** What the user sends back to activate it. */
  revision: number
  accessLabel: string
  requestedModel: string
  place: Destination
  /** A transcription that does not tell who speaks. */
  voicesUnavailable?: true
}

/** What a new connection means for each treatment. */
export interface TreatmentsOutcome {
  proposed: ProposedTreatment[]
  /** The connection cannot serve them. */
  unavailable: Treatment[]
  /** They are in use or switched off, and stay so. */
  kept: Treatment[]
}

/** Nothing connected, nothing sent. */
export function emptyRouting(): Routing {
  const assignments = Object.fromEntries(
    TREATMENTS.map((treatment) => [
      treatment,
      { treatment, revision: 1, state: 'unconfigured', reason: 'never-configured' },
    ]),
  ) as Record<Treatment, Assignment>
  return { version: 1, authorizationEpoch: 1, connections: {}, assignments }
}

/** The secret that holds a connection's key. */
export function secretRefFor(connectionId: string): string {
  return `model-key:${connectionId}`
}

export const MAX_REVISION = 1_000_000_000

/** Whether a stored value is a routing document that this version understands. */
export function isUsableRouting(value: unknown): value is Routing {
  const { version, authorizationEpoch, connections, assignments } = recordOf(value)
  return (
    version === 1 &&
    isCount(authorizationEpoch) &&
    isRecord(connections) &&
    isRecord(assignments) &&
    Object.keys(assignments).length === TREATMENTS.length &&
    TREATMENTS.every((treatment) => isUsableAssignment(treatment, recordOf(assignments[treatment])))
  )
}

function isUsableAssignment(expected: Treatment, assignment: Record<string, unknown>): boolean {
  const { treatment, revision, state, route } = assignment
  if (treatment !== expected || !isCount(revision) || revision > MAX_REVISION) return false
  if (state === 'unconfigured' || state === 'off') return true
  const { connectionId } = recordOf(route)
  return (state === 'proposed' || state === 'active') && typeof connectionId === 'string' && connectionId !== ''
}

function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 1
}
