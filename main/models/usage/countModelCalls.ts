import { randomUUID } from 'node:crypto'
import { given } from '../../../core/json.ts'
import { USAGE_UNKNOWN, type UsageReading } from './readUsageAndCost.ts'
import type { AttemptEnd, UsageKind, UsageRecord } from './usageRecord.ts'

/** What every call of one operation carries. */
export interface OperationHandle {
  operationId: string
  onUsage: (record: UsageRecord) => void
  /** Throws to stop the next attempt. */
  beforeAttempt?: () => void
  /** Ends the running attempt, or the wait for the next, with "model_aborted". */
  signal?: AbortSignal
}

export interface UsageOptions extends Partial<Omit<OperationHandle, 'operationId'>> {
  usageContext?: { kind: UsageKind; operationId: string }
}

export interface Attempt {
  /** Reads the consumption out of an answer's body. */
  observe(body: unknown): void
  /** Only the first call counts. */
  settle(end: AttemptEnd): void
}

export interface Recorder {
  open(): Attempt
}

interface AttemptIdentity extends Pick<UsageRecord, 'provider' | 'billingEndpoint' | 'modelRequested'> {
  parse: (body: unknown) => UsageReading
}

const NO_ATTEMPT: Attempt = { observe() {}, settle() {} }
const NO_RECORDER: Recorder = { open: () => NO_ATTEMPT }

export function newOperationId(): string {
  return randomUUID()
}

/** To be spread into the options of each call of an operation. */
export function usageOptionsFor(kind: UsageKind, handle?: Partial<OperationHandle>): UsageOptions {
  const { operationId, onUsage, beforeAttempt, signal } = handle ?? {}
  const usageContext = onUsage && { kind, operationId: operationId ?? newOperationId() }
  return given({ usageContext, onUsage, beforeAttempt, signal })
}

export function attemptRecorder({ parse, ...identity }: AttemptIdentity, options: UsageOptions): Recorder {
  const { usageContext, onUsage } = options
  if (!usageContext || !onUsage) return NO_RECORDER
  return {
    open() {
      const shared = { attemptId: randomUUID(), ...usageContext, ...identity, startedAt: new Date().toISOString() }
      let reading = USAGE_UNKNOWN
      let isSettled = false
      const emit = (end: AttemptEnd & { endedAt?: string }): void => {
        const { modelResolved, tokenUsageKnown: _, knownUnits, ...consumption } = reading
        try {
          onUsage({
            ...shared,
            ...consumption,
            knownUnits: [...knownUnits],
            modelResolved: modelResolved ?? identity.modelRequested,
            modelSource: modelResolved ? 'response' : 'request',
            ...end,
          })
        } catch {
          // Counting never makes a call fail.
        }
      }
      emit({ outcome: 'unknown' })
      return {
        observe(body) {
          reading = parse(body)
        },
        settle(end) {
          if (isSettled) return
          isSettled = true
          emit({ ...end, endedAt: new Date().toISOString() })
        },
      }
    },
  }
}
