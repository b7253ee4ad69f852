/*
 * Defines the columns of the register and turns a usage record into a row for them. A record
 * without a valid identity, listed names or a start is refused as a whole; other malformed values
 * are replaced by null, 0 or a fallback. The usage is then marked as known only if its counts
 * agree with each other. The instants and unit lists are written in one fixed form, because the
 * register compares and groups them as text.
 */
import { oneOf } from '../../../core/json.ts'
import { BILLING_ENDPOINTS, MODEL_KINDS } from '../../../core/models/providers.ts'
import {
  AUDIO_SECONDS_SOURCES,
  isAmount,
  isCount,
  isModelName,
  MODEL_SOURCES,
  USAGE_ERROR_CODES,
  USAGE_KINDS,
  USAGE_OUTCOMES,
  USAGE_UNITS,
  type UsageRecord,
  type UsageUnit,
} from './usageRecord.ts'

// An attempt as a row of the usage register: names from closed lists and checked numbers, so that no text of a site or of
// a provider can end up there.

export const FIRST_COLUMNS = {
  attempt_id: 'TEXT PRIMARY KEY',
  operation_id: 'TEXT NOT NULL',
  provider: 'TEXT NOT NULL',
  model_requested: 'TEXT NOT NULL',
  model_resolved: 'TEXT NOT NULL',
  kind: 'TEXT NOT NULL',
  started_at: 'TEXT NOT NULL',
  ended_at: 'TEXT',
  input_tokens: 'INTEGER NOT NULL DEFAULT 0',
  output_tokens: 'INTEGER NOT NULL DEFAULT 0',
  cached_input_tokens: 'INTEGER',
  reasoning_tokens: 'INTEGER',
  audio_seconds: 'REAL',
  audio_tokens: 'INTEGER',
  usage_known: 'INTEGER NOT NULL DEFAULT 0',
  outcome: 'TEXT NOT NULL',
  error_code: 'TEXT',
}

/** The file of an earlier version lacks some of these. */
export const LATER_COLUMNS = {
  model_source: 'TEXT',
  audio_seconds_source: 'TEXT',
  cache_creation_input_tokens: 'INTEGER',
  known_units: 'TEXT',
  billing_endpoint: 'TEXT',
  reported_cost: 'REAL',
  reported_cost_currency: 'TEXT',
}

export type Column = keyof typeof FIRST_COLUMNS | keyof typeof LATER_COLUMNS
type Row = Record<Column, string | number | null> & { started_at: string }

/**
 * The seconds of 366 days; a longer recording is treated as malformed.
 */
const AUDIO_SECONDS_MAX = 366 * 24 * 60 * 60

/** Null for a record that does not say whose attempt it was. */
export function rowOf(record: UsageRecord): Row | null {
  const { attemptId, operationId, provider, kind, outcome, modelRequested, modelResolved, reportedCost } = record
  const startedAt = instant(record.startedAt)
  const isNamed = isToken(attemptId) && isToken(operationId) && isModelName(modelRequested)
  const isListed = oneOf(MODEL_KINDS, provider) && oneOf(USAGE_KINDS, kind) && oneOf(USAGE_OUTCOMES, outcome)
  if (!isNamed || !isListed || !startedAt) return null

  // A missing input or output is turned into null like a malformed one, since usage cannot be
  // known without both. For the counts below, undefined stays apart from null and does no harm.
  const [input, output] = [optionalCount(record.inputTokens) ?? null, optionalCount(record.outputTokens) ?? null]
  const [cached, written] = [optionalCount(record.cachedInputTokens), optionalCount(record.cacheCreationInputTokens)]
  const [reasoning, audio] = [optionalCount(record.reasoningTokens), optionalCount(record.audioTokens)]
  const heard = seconds(record.audioSeconds)
  // Null marks a malformed value, and one of them is enough to make the usage unknown. Counts that
  // contradict each other are stored as they came: 500 cached tokens above the input stay 500,
  // with usage_known 0.
  const usageKnown =
    record.usageKnown === true &&
    input !== null &&
    output !== null &&
    ![cached, written, reasoning, audio, heard].includes(null) &&
    (cached ?? 0) + (written ?? 0) <= input &&
    (reasoning ?? 0) <= output
  // Says which units have a usable value; encodeUnits also requires usageKnown, hence the plain
  // true for tokens. Audio tokens above the input lose only their own unit and leave the usage
  // known. The -1 lets not even 0 audio tokens pass when the input is null.
  const available = {
    tokens: true,
    cached_input_tokens: cached != null,
    cache_creation_input_tokens: written != null,
    audio_seconds: heard != null,
    audio_tokens: audio != null && audio <= (input ?? -1),
  }
  // A name that is not valid gives way to the requested model, and the source then becomes
  // "request" whatever the record says.
  const isResolved = isModelName(modelResolved)
  const isPriced = isAmount(reportedCost?.amount) && reportedCost.currency === 'USD'
  return {
    attempt_id: attemptId,
    operation_id: operationId,
    provider,
    model_requested: modelRequested,
    model_resolved: isResolved ? modelResolved : modelRequested,
    kind,
    started_at: startedAt,
    ended_at: instant(record.endedAt),
    input_tokens: input ?? 0,
    output_tokens: output ?? 0,
    cached_input_tokens: cached ?? null,
    reasoning_tokens: reasoning ?? null,
    audio_seconds: heard ?? null,
    audio_tokens: audio ?? null,
    usage_known: usageKnown ? 1 : 0,
    outcome,
    error_code: oneOf(USAGE_ERROR_CODES, record.errorCode),
    model_source: isResolved ? oneOf(MODEL_SOURCES, record.modelSource) : 'request',
    audio_seconds_source: heard == null ? null : oneOf(AUDIO_SECONDS_SOURCES, record.audioSecondsSource),
    cache_creation_input_tokens: written ?? null,
    known_units: encodeUnits(record.knownUnits, (unit) => usageKnown && available[unit]),
    billing_endpoint: billedAt(record),
    reported_cost: isPriced ? reportedCost.amount : null,
    reported_cost_currency: isPriced ? 'USD' : null,
  }
}

/**
 * Null means that the units are not known, as for an empty column, broken JSON or an unlisted
 * unit. An empty list means that no unit was vouched for.
 */
export function decodeUnits(text: unknown): UsageUnit[] | null {
  try {
    return typeof text === 'string' ? unitsOf(JSON.parse(text)) : null
  } catch {
    return null
  }
}

/** An instant in the one form whose order as a text is its order in time. */
export function instant(value: unknown): string | null {
  // The pattern requires a leading year, month and day, as Date.parse alone also accepts looser
  // texts. Offsets are converted to UTC, which can change the month: 2025-03-01T00:30:00+02:00
  // becomes 2025-02-28T22:30:00.000Z.
  const time = typeof value === 'string' && /^\d{4}-\d{2}-\d{2}/.test(value) ? Date.parse(value) : NaN
  return Number.isNaN(time) ? null : new Date(time).toISOString()
}

/**
 * Keeps only units that the record claims and that were also measured. A malformed list gives
 * null, not "[]".
 */
function encodeUnits(value: unknown, isMeasured: (unit: UsageUnit) => boolean): string | null {
  const units = unitsOf(value)
  return units && JSON.stringify(units.filter(isMeasured))
}

/**
 * One unlisted unit rejects the whole list. The result follows the order of USAGE_UNITS without
 * duplicates, so equal sets give the same text and fall into one group of the monthly sums.
 */
function unitsOf(value: unknown): UsageUnit[] | null {
  if (!Array.isArray(value) || !value.every((unit) => oneOf(USAGE_UNITS, unit))) return null
  return USAGE_UNITS.filter((unit) => value.includes(unit))
}

/**
 * A service is stored only if it is "custom" or its name begins with that of the provider. A
 * mismatch gives null and the row is still kept.
 */
function billedAt({ provider, billingEndpoint }: UsageRecord): string | null {
  const service = oneOf(BILLING_ENDPOINTS, billingEndpoint)
  return service === 'custom' || service?.startsWith(provider) ? service : null
}

/**
 * From 1 to 64 characters out of letters, digits, underscore, dot, colon and hyphen; 65 are
 * refused.
 */
function isToken(value: unknown): boolean {
  return typeof value === 'string' && /^[\w.:-]{1,64}$/.test(value)
}

/** Here and below, what is absent stays so and what is malformed is null. */
function optionalCount(value: unknown): number | null | undefined {
  // An explicit null counts as malformed here, so a caller must leave out a count that does not
  // apply.
  return value === undefined || isCount(value) ? value : null
}

function seconds(value: unknown): number | null | undefined {
  return value === undefined || (isAmount(value) && value <= AUDIO_SECONDS_MAX) ? value : null
}
