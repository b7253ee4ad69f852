import type { BillingEndpoint, ModelKind } from '../../../core/models/providers.ts'
import { TREATMENTS } from '../../../core/models/treatments.ts'

// What is told of each attempt to reach a model: once as it leaves, once as it ends.

export const USAGE_KINDS = [...TREATMENTS, 'connection_test'] as const
export type UsageKind = (typeof USAGE_KINDS)[number]

export const USAGE_OUTCOMES = ['ok', 'refused', 'interrupted', 'invalid', 'unknown'] as const
type UsageOutcome = (typeof USAGE_OUTCOMES)[number]

export const USAGE_ERROR_CODES = [
  'auth',
  'rate_limit',
  'invalid_request',
  'server',
  'timeout',
  'network',
  'redirect_refused',
  'model_empty_response',
  'model_truncated',
  'model_budget_exceeded',
  'unknown',
] as const

export const USAGE_UNITS = [
  'tokens',
  'cached_input_tokens',
  'cache_creation_input_tokens',
  'audio_seconds',
  'audio_tokens',
] as const
export type UsageUnit = (typeof USAGE_UNITS)[number]

export const MODEL_SOURCES = ['request', 'response'] as const
export const AUDIO_SECONDS_SOURCES = ['usage_seconds', 'prompt_audio_seconds', 'duration'] as const

export interface AttemptEnd {
  outcome: UsageOutcome
  errorCode?: (typeof USAGE_ERROR_CODES)[number]
}

/** What a provider says that an attempt consumed. */
export interface Consumption {
  /** Those read from and written to the provider's cache included; 0 when unknown. */
  inputTokens: number
  /** Reasoning included; 0 when unknown. */
  outputTokens: number
  cachedInputTokens?: number
  cacheCreationInputTokens?: number
  reasoningTokens?: number
  audioTokens?: number
  audioSeconds?: number
  audioSecondsSource?: (typeof AUDIO_SECONDS_SOURCES)[number]
  reportedCost?: { amount: number; currency: 'USD' }
  /** The counts were reported and agree with each other: this tells an unknown count from a zero. */
  usageKnown: boolean
  knownUnits: UsageUnit[]
}

export interface UsageRecord extends Consumption, AttemptEnd {
  attemptId: string
  operationId: string
  kind: UsageKind
  provider: ModelKind
  billingEndpoint?: BillingEndpoint
  modelRequested: string
  modelResolved: string
  modelSource: (typeof MODEL_SOURCES)[number]
  startedAt: string
  /** Absent from the opening record. */
  endedAt?: string
}

export function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0
}

export function isAmount(value: unknown): value is number {
  return Number.isFinite(value) && (value as number) >= 0
}

export function isModelName(value: unknown): value is string {
  return typeof value === 'string' && /^[a-z\d][\w.:/@-]{0,119}$/i.test(value)
}
