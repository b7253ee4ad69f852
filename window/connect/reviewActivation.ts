import type { AccountReading, ProbeResult } from '../../bridge/bridgeRecords.ts'
import { described, routeFor } from '../../core/models/routeTreatments.ts'
import { type Connection, type Routing, TREATMENTS, type TreatmentsOutcome } from '../../core/models/treatments.ts'
import type { ModelRecord } from '../../core/settings.ts'

// What the review before an activation works out for itself.

export interface Review extends TreatmentsOutcome {
  model: ModelRecord
  /** Absent for a connection that was saved earlier, and may never have been called. */
  test?: ProbeResult
}

export function reviewOf(routing: Routing, connection: Connection): Review {
  const { profile, endpoint, offers } = connection
  return { model: { kind: profile.id, endpoint, model: offers.text }, ...outcomeNow(routing, connection) }
}

/** What a connection would carry as things stand now. */
export function outcomeNow({ assignments }: Routing, connection: Connection | undefined): TreatmentsOutcome {
  const outcome: TreatmentsOutcome = { proposed: [], unavailable: [], kept: [] }
  for (const treatment of TREATMENTS) {
    const assignment = assignments[treatment]
    if (assignment.state === 'proposed' && assignment.route.connectionId === connection?.id) {
      outcome.proposed.push(described(connection, treatment, assignment.route, assignment.revision))
    } else if (assignment.state === 'unconfigured' && connection && !routeFor(connection, treatment)) {
      outcome.unavailable.push(treatment)
    } else outcome.kept.push(treatment)
  }
  return outcome
}

/**
 * Whether no treatment can ever have been in service. Each change raises a revision by one, and the shortest way through
 * service ends "off" at 3 (assigned, switched off) or "proposed" at 4 (assigned, removed, proposed).
 */
export function neverInService({ assignments }: Routing): boolean {
  return Object.values(assignments).every(
    ({ state, revision }) => state !== 'active' && revision <= (state === 'proposed' ? 3 : 2),
  )
}

interface CreditEnvelope {
  amount: number
  bound: 'key-limit' | 'balance'
  complete: boolean
  missing?: 'key' | 'balance' | 'both'
}

/** What can still be spent: the account's balance, or what is left under the key's own cap where that is less. */
export function envelope({ balance, keyRemaining, readBalance, readKey }: AccountReading): CreditEnvelope | undefined {
  const missing = readBalance ? 'key' : readKey ? 'balance' : 'both'
  const read = readBalance && readKey ? { complete: true } : ({ complete: false, missing } as const)
  if (keyRemaining !== null && (balance === null || keyRemaining < balance)) {
    return { amount: keyRemaining, bound: 'key-limit', ...read }
  }
  return balance === null ? undefined : { amount: balance, bound: 'balance', ...read }
}
