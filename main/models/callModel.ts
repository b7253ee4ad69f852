import { refuse } from '../../core/failureCodes.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import { base } from '../app/engine.ts'
import { routedConfig, stillAuthorized, type RouteOptions } from './allowTreatment.ts'
import { provenanceOf, type ExecutionSnapshot, type Provenance } from './whichModelWrote.ts'
import { createTransport, type ModelConfig, type Transport } from './askProvider.ts'
import { isBackground, turnsOn } from './modelTurns.ts'
import { newOperationId, type OperationHandle, type UsageOptions, usageOptionsFor } from './usage/countModelCalls.ts'
import { usage } from './usage/usage.ts'
import { isUncertainFailure } from './wire/providerFailures.ts'

// The one road of every model call:
//
//   await withModel('report', siteId, ({ transport, usage }) => transport.complete(messages, { …, ...usage }))

export { usageOptionsFor, type OperationHandle, type UsageOptions }

/** A treatment's model, for the length of one operation. Every call carries `usage` among its options. */
export interface ModelAtWork {
  transport: Transport
  usage: UsageOptions
  operationId: string
}

export interface WorkOptions extends RouteOptions, Pick<OperationOptions, 'signal'> {
  /** The application does it of its own accord. Else, unless its treatment is one of the background, the user waits for it. */
  unasked?: boolean
}

/** Runs work as one guarded operation of a treatment, however many calls it takes, or refuses with the route's code. */
export function withModel<Result>(
  treatment: Treatment,
  siteId: string | null,
  work: (model: ModelAtWork) => Promise<Result>,
  { signal, unasked = isBackground(treatment), ...route }: WorkOptions = {},
): Promise<Result> {
  // Nothing is awaited before the work: the guard must stand for the route that the transport took.
  const config = routeOrRefuse(treatment, route)
  const transport = createTransport(config)
  const turns = turnsOn(config)
  // What only shows a model at work leaves no execution.
  const context = route.allowProposed ? undefined : provenanceFor(treatment, siteId)
  const handle = operation(guardFor(treatment, route), context, { settledByCaller: true, signal })
  const { operationId } = handle
  const onUsage: OperationHandle['onUsage'] = (record) => {
    turns.note(record)
    handle.onUsage(record)
  }
  const usage = usageOptionsFor(treatment, { ...handle, onUsage })
  const run = (): Promise<Result> => settledWhole(handle, () => work({ transport, usage, operationId }))
  return unasked ? run() : turns.first(run)
}

interface ProvenanceContext {
  provenance: Provenance
  siteId: string | null
  snapshot: ExecutionSnapshot
}

interface OperationOptions {
  /** The caller closes the execution once, with `settledWhole`; else each attempt does, and the last decides. */
  settledByCaller?: boolean
  /** Aborts every call that is made with the handle. */
  signal?: AbortSignal
}

export function isLocalOnly(): boolean {
  return Boolean(base().getDocField('settings', 'app', 'localOnly'))
}

/** For work that can do without a model. */
export function forTreatment(treatment: Treatment, options?: RouteOptions): ModelConfig | null {
  const routed = routedConfig(base(), treatment, isLocalOnly(), options)
  return routed.ok ? routed.config : null
}

export function routeOrRefuse(treatment: Treatment, options?: RouteOptions): ModelConfig {
  const routed = routedConfig(base(), treatment, isLocalOnly(), options)
  if (!routed.ok) refuse(routed.code)
  return routed.config
}

/** Throws, before an attempt, when the treatment is no longer authorised as it is now. */
export function guardFor(treatment: Treatment, options?: RouteOptions): () => void {
  const routed = routedConfig(base(), treatment, isLocalOnly(), options)
  return () => {
    const verdict = routed.ok ? stillAuthorized(base(), routed.binding, isLocalOnly()) : routed
    if (!verdict.ok) refuse(verdict.code)
  }
}

/** Only an active treatment leaves an execution. */
export function provenanceFor(treatment: Treatment, siteId: string | null): ProvenanceContext | undefined {
  const routed = routedConfig(base(), treatment, isLocalOnly())
  if (!routed.ok) return undefined
  const { id, label, profile, endpoint } = routed.connection
  const { requestedModel, evidence } = routed.route
  const connection = { id, label, profile, endpoint }
  const snapshot = { treatment, binding: routed.binding, connection, requestedModel, evidence }
  return { provenance: provenanceOf(), siteId, snapshot }
}

/** Opens an operation. Its execution is on the disk before its first request leaves. */
export function operation(
  guard?: () => void,
  context?: ProvenanceContext,
  { settledByCaller = false, signal }: OperationOptions = {},
): OperationHandle {
  const operationId = newOperationId()
  const startedAt = new Date().toISOString()
  context?.provenance.start({ ...context.snapshot, id: operationId, operationId, startedAt }, context.siteId)
  return {
    operationId,
    onUsage(record) {
      usage().record(record)
      if (!context || !record.endedAt) return
      const named = record.modelSource === 'response' ? { resolvedModel: record.modelResolved } : undefined
      context.provenance.attempted(operationId, named)
      if (settledByCaller) return
      const outcome = record.outcome === 'ok' ? 'succeeded' : record.outcome === 'unknown' ? 'unknown' : 'failed'
      context.provenance.settle(operationId, outcome, named)
    },
    ...(guard && { beforeAttempt: guard }),
    ...(signal && { signal }),
  }
}

/** Closes the execution as the whole work ends: an answer that came, and could not be used, is a failure too. */
export async function settledWhole<Result>(
  { operationId }: OperationHandle,
  work: () => Promise<Result>,
): Promise<Result> {
  const close = (outcome: 'succeeded' | 'failed' | 'unknown'): void => {
    try {
      provenanceOf().settle(operationId, outcome)
    } catch {
      // It stays "running" and is attributed to nobody. The answer that was paid for, or the failure, still goes on.
    }
  }
  try {
    const result = await work()
    close('succeeded')
    return result
  } catch (failure) {
    close(isUncertainFailure(failure) ? 'unknown' : 'failed')
    throw failure
  }
}
