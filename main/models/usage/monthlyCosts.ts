/*
 * Checks a query for a period and sums the usage rows that fall in it, in total, by kind and by
 * model. The same result shape comes from two places: readDetails groups the rows in SQL, and
 * readSummary restores a month that was stored as JSON. Both start from empty buckets, so a period
 * without usage yields zeros rather than missing fields. Periods include their start and exclude
 * their end.
 */
import type { DatabaseSync } from 'node:sqlite'
import type { MonthlyQuery, MonthlyUsage, UsageBucket } from '../../../bridge/bridgeRecords.ts'
import { emptyUsage } from '../../../bridge/emptyUsage.ts'
import { refuse } from '../../../core/failureCodes.ts'
import { isRecord, oneOf } from '../../../core/json.ts'
import { BILLING_ENDPOINTS } from '../../../core/models/providers.ts'
import { AUDIO_SECONDS_SOURCES, MODEL_SOURCES, USAGE_KINDS, USAGE_OUTCOMES } from './usageRecord.ts'
import { decodeUnits, instant } from './recordedUsageAndCosts.ts'

// What was consumed over a period, summed in the database.

export const DAY_MS = 24 * 60 * 60 * 1000
const MAX_RANGE_DAYS = 400

/**
 * Returns both instants in canonical ISO form, so that later steps can compare them as text. An
 * empty or reversed period, one longer than 400 days and any unexpected key are refused.
 */
export function parseMonthlyQuery(input: unknown): MonthlyQuery {
  if (!isRecord(input)) refuse('requete_invalide')
  const { from: first, to: last, kind: asked, ...rest } = input
  const [from, to, kind] = [instant(first), instant(last), oneOf(USAGE_KINDS, asked)]
  const isPeriod = from && to && from < to && Date.parse(to) - Date.parse(from) <= MAX_RANGE_DAYS * DAY_MS
  // A kind that was given but is not listed is refused; dropping it would silently widen the query
  // to all kinds. Null and undefined both mean no kind.
  if (!isPeriod || Object.keys(rest).length > 0 || (asked != null && !kind)) refuse('requete_invalide')
  return kind ? { from, to, kind } : { from, to }
}

export function monthOf(at: string): string {
  return at.slice(0, 7)
}

/**
 * For "2024-12" this gives 2024-12-01 to 2025-01-01, as setUTCMonth carries into the next year.
 * The text has the form that parseMonthlyQuery produces, so the two can be compared directly.
 */
export function wholeMonth(month: string): MonthlyQuery {
  const from = `${month}-01T00:00:00.000Z`
  const next = new Date(from)
  next.setUTCMonth(next.getUTCMonth() + 1)
  return { from, to: next.toISOString() }
}

export function nothingUsed({ from, to, kind = null }: MonthlyQuery): MonthlyUsage {
  return { from, to, kind, total: emptyUsage('all'), byKind: [], byModel: [], unrecorded: 0 }
}

/**
 * Each distinct combination becomes one entry of byModel. GROUP BY treats NULLs as equal, so rows
 * without a value in a later column share a group.
 */
const DIMENSIONS = [
  'kind',
  'provider',
  'model_requested',
  'model_resolved',
  'model_source',
  'audio_seconds_source',
  'known_units',
  'billing_endpoint',
]

/** What nobody confirmed is counted apart and never summed. A cost that was reported is a cost all the same. */
const confirmed = (column: string): string => `total(${column}) FILTER (WHERE ended_at NOT NULL AND usage_known = 1)`
/**
 * The keys are both the aliases in SQL and the fields that bucketOf copies into a bucket, so they
 * must match the names in emptyUsage. The SQLite function total gives 0 where sum would give NULL
 * for no rows. An operation is counted once per group: one that used two models appears in both
 * entries, so these counts do not add up to the total.
 */
const SUMS = {
  attempts: 'count(*)',
  pending: 'count(*) FILTER (WHERE ended_at IS NULL)',
  incomplete: 'count(*) FILTER (WHERE ended_at NOT NULL AND usage_known = 0)',
  inputTokens: confirmed('input_tokens'),
  outputTokens: confirmed('output_tokens'),
  cachedInputTokens: confirmed('cached_input_tokens'),
  cacheCreationInputTokens: confirmed('cache_creation_input_tokens'),
  reasoningTokens: confirmed('reasoning_tokens'),
  audioSeconds: confirmed('audio_seconds'),
  audioTokens: confirmed('audio_tokens'),
  reportedCostAmount: 'total(reported_cost) FILTER (WHERE ended_at NOT NULL)',
  reportedCostAttempts: 'count(reported_cost) FILTER (WHERE ended_at NOT NULL)',
  operations: 'count(DISTINCT operation_id)',
}

/**
 * Outcome names are also used as bare aliases here, so a new one must be a valid SQL identifier.
 */
const MEASURES = [
  ...Object.entries(SUMS).map(([name, sum]) => `${sum} AS ${name}`),
  ...USAGE_OUTCOMES.map((outcome) => `count(*) FILTER (WHERE outcome = '${outcome}') AS ${outcome}`),
]

/**
 * Nothing is escaped, so this is for the constant lists of names only; values of a query are bound
 * as parameters.
 */
const listed = (names: readonly string[]): string => names.map((name) => `'${name}'`).join()

type Group = Record<string, unknown>

/**
 * Runs one query for each grouping. The total needs its own because distinct operations cannot be
 * added up from the groups. Rows with a kind or outcome outside the lists are left out of all
 * three.
 */
export function readDetails(db: DatabaseSync, query: MonthlyQuery): MonthlyUsage {
  const groupedBy = (columns: string[]): Group[] =>
    db
      .prepare(
        `SELECT ${[...columns, ...MEASURES].join()} FROM model_usage
         WHERE started_at >= :from AND started_at < :to AND (:kind IS NULL OR kind = :kind)
           AND kind IN (${listed(USAGE_KINDS)}) AND outcome IN (${listed(USAGE_OUTCOMES)})
         ${columns.length > 0 ? `GROUP BY ${columns.join()} ORDER BY ${columns.join()}` : ''}`,
      )
      .all({ from: query.from, to: query.to, kind: query.kind ?? null })
  const kinds = groupedBy(['kind'])
  // Without GROUP BY the aggregate returns one row even when nothing matches, so index 0 exists.
  // The kinds follow the order of USAGE_KINDS, and a kind without rows gets no bucket.
  return {
    ...nothingUsed(query),
    total: bucketOf({ ...groupedBy([])[0], kind: 'all' }),
    byKind: USAGE_KINDS.flatMap((kind) => kinds.filter((group) => group.kind === kind)).map(bucketOf),
    byModel: groupedBy(DIMENSIONS).map((group) => ({
      ...bucketOf(group),
      provider: String(group.provider),
      modelRequested: String(group.model_requested),
      modelResolved: String(group.model_resolved),
      modelSource: oneOf(MODEL_SOURCES, group.model_source),
      knownUnits: decodeUnits(group.known_units),
      billingEndpoint: oneOf(BILLING_ENDPOINTS, group.billing_endpoint),
      audioSecondsSource: oneOf(AUDIO_SECONDS_SOURCES, group.audio_seconds_source),
    })),
  }
}

/** A month that was frozen, whole or for one kind. Older summaries do not know units and priced services. */
export function readSummary(json: string, kind: MonthlyQuery['kind']): MonthlyUsage {
  const summary = JSON.parse(json) as MonthlyUsage
  // Spread before each bucket, so these nulls fill only fields that the summary lacks.
  const unknown = { knownUnits: null, billingEndpoint: null }
  const byModel = summary.byModel.map((bucket) => ({ ...unknown, ...bucket }))
  if (!kind) return { ...summary, byModel }
  const byKind = summary.byKind.filter((bucket) => bucket.kind === kind)
  // The bucket of the one kind is relabelled as the total. A kind that was not used that month has
  // no bucket and gives zeros.
  const total = { ...(byKind[0] ?? emptyUsage(kind)), kind: 'all' }
  return { ...summary, kind, total, byKind, byModel: byModel.filter((bucket) => bucket.kind === kind) }
}

/**
 * Copies only the measures and outcomes by name, so the grouping columns under their SQL names do
 * not reach the result.
 */
function bucketOf(group: Group): UsageBucket {
  const taken = (names: readonly string[]): object => Object.fromEntries(names.map((name) => [name, group[name]]))
  const bucket = emptyUsage(String(group.kind))
  return { ...bucket, ...taken(Object.keys(SUMS)), byOutcome: { ...bucket.byOutcome, ...taken(USAGE_OUTCOMES) } }
}
