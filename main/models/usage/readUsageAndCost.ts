/*
 * Turns the body of an answer into a reading: token counts, audio length, model name and cost.
 * Each reader picks the fields of its own format, and assembled then checks the numbers against
 * each other and decides what is vouched for. Numbers can be kept while usageKnown is false, so a
 * reader of the result must look at that flag before summing. Missing input or output becomes 0
 * and makes the token usage unknown.
 */
import { given, recordOf, textOf } from '../../../core/json.ts'
import { AUDIO_SECONDS_SOURCES, isAmount, isCount, isModelName, USAGE_UNITS, type Consumption } from './usageRecord.ts'

// What each provider's answer says of its consumption. A number is checked, never coerced, and no reader fails.

export interface UsageReading extends Consumption {
  /**
   * Left out when the answer names no model or the name is not a valid one.
   */
  modelResolved?: string
  /** False for a recording that was counted in seconds alone. */
  tokenUsageKnown: boolean
}

/**
 * Shared by every unknown reading. Copies made by spreading still hold the same knownUnits array,
 * so it must not be changed in place.
 */
export const USAGE_UNKNOWN: UsageReading = {
  inputTokens: 0,
  outputTokens: 0,
  usageKnown: false,
  tokenUsageKnown: false,
  knownUnits: [],
}

export function openAiChatUsage(body: unknown): UsageReading {
  const usage = recordOf(recordOf(body).usage)
  // The model and the cost hold without token counts, so they are kept in the early return too.
  const told = { modelResolved: modelOf(body), reportedCost: reportedCost(usage) }
  // The first name with a valid count wins: with prompt_tokens "12" and input_tokens 12, the text
  // is passed over and 12 is taken from the second.
  const input = count(usage.prompt_tokens) ?? count(usage.input_tokens)
  const output = count(usage.completion_tokens) ?? count(usage.output_tokens)
  if (input === undefined && output === undefined) return given({ ...USAGE_UNKNOWN, ...told })
  const { cached_tokens, audio_tokens } = recordOf(usage.prompt_tokens_details)
  const { reasoning_tokens } = recordOf(usage.completion_tokens_details)
  // The raw details are checked here because count turns a malformed value into undefined, which
  // would then look like one that was never given.
  return assembled(bothGiven(input, output) && areCounts(cached_tokens, audio_tokens, reasoning_tokens), {
    ...told,
    inputTokens: input ?? 0,
    outputTokens: output ?? 0,
    cachedInputTokens: count(cached_tokens),
    reasoningTokens: count(reasoning_tokens),
    audioTokens: count(audio_tokens),
  })
}

export function anthropicUsage(body: unknown): UsageReading {
  const usage = recordOf(recordOf(body).usage)
  const modelResolved = modelOf(body)
  const [input, output] = [count(usage.input_tokens), count(usage.output_tokens)]
  if (input === undefined && output === undefined) return given({ ...USAGE_UNKNOWN, modelResolved })
  const { cache_read_input_tokens: read, cache_creation_input_tokens: written } = usage
  // The input count of this format excludes the cache, so both cache counts are added: 100 + 50 +
  // 25 = 175. This makes inputTokens cover its cached part, as assembled requires.
  return assembled(bothGiven(input, output) && areCounts(read, written), {
    modelResolved,
    inputTokens: (input ?? 0) + (count(read) ?? 0) + (count(written) ?? 0),
    outputTokens: output ?? 0,
    cachedInputTokens: count(read),
    cacheCreationInputTokens: count(written),
  })
}

/**
 * The counts stand at the top of the body, not under usage. With neither present, both become 0
 * and the usage stays unknown, so no early return is needed.
 */
export function ollamaChatUsage(body: unknown): UsageReading {
  const [input, output] = [count(recordOf(body).prompt_eval_count), count(recordOf(body).eval_count)]
  const read = { modelResolved: modelOf(body), inputTokens: input ?? 0, outputTokens: output ?? 0 }
  return assembled(bothGiven(input, output), read)
}

export function transcriptionUsage(body: unknown): UsageReading {
  const usage = recordOf(recordOf(body).usage)
  const modelResolved = modelOf(body)
  // Must keep the order of AUDIO_SECONDS_SOURCES: the position of the first valid length also
  // selects its source below.
  const lengths = [usage.seconds, usage.prompt_audio_seconds, recordOf(body).duration]
  const audioSeconds = lengths.find(isAmount)
  const input = count(usage.input_tokens) ?? count(usage.prompt_tokens)
  const output = count(usage.output_tokens) ?? count(usage.completion_tokens)
  // A length or count of 0 passes as given. When all three are missing, a reported cost is dropped
  // as well.
  if ((audioSeconds ?? input ?? output) === undefined) return given({ ...USAGE_UNKNOWN, modelResolved })
  const { audio_tokens } = recordOf(usage.input_token_details)
  const tokenUsageKnown = bothGiven(input, output)
  // Both spellings are checked, so a malformed count under one name makes the usage unknown even
  // if the other name holds a valid one.
  const counts = [usage.input_tokens, usage.prompt_tokens, usage.output_tokens, usage.completion_tokens, audio_tokens]
  // A length alone is enough. A duration of 61.5 without tokens gives known usage with
  // audio_seconds as its only unit, and tokenUsageKnown is false.
  return assembled((audioSeconds !== undefined || tokenUsageKnown) && areCounts(...counts), {
    modelResolved,
    reportedCost: reportedCost(usage),
    inputTokens: input ?? 0,
    outputTokens: output ?? 0,
    audioTokens: count(audio_tokens),
    audioSeconds,
    audioSecondsSource: AUDIO_SECONDS_SOURCES[lengths.findIndex(isAmount)],
    tokenUsageKnown,
  })
}

/**
 * A cost of 0 is a reported cost; undefined means that none was given.
 */
function reportedCost({ cost }: Record<string, unknown>): Consumption['reportedCost'] {
  return isAmount(cost) ? { amount: cost, currency: 'USD' } : undefined
}

/**
 * The omitted fields are worked out by assembled. A reader passes tokenUsageKnown only where
 * tokens may be missing from known usage; otherwise it defaults to true.
 */
type Read = Omit<UsageReading, 'usageKnown' | 'knownUnits' | 'tokenUsageKnown'> & { tokenUsageKnown?: boolean }

/** Counts that contradict each other are kept, lowered, and vouched for by nobody. */
function assembled(known: boolean, read: Read): UsageReading {
  const { inputTokens, outputTokens, cachedInputTokens, reasoningTokens, audioTokens, tokenUsageKnown = true } = read
  // A part may not exceed its whole: 1500 cached tokens in an input of 1200 make the usage
  // unknown. Audio tokens are compared only when the token counts are known, as the input may
  // otherwise be a mere 0 for "not given".
  const usageKnown =
    known &&
    areCounts(inputTokens, outputTokens) &&
    (cachedInputTokens ?? 0) <= inputTokens &&
    (reasoningTokens ?? 0) <= outputTokens &&
    (!tokenUsageKnown || (audioTokens ?? 0) <= inputTokens)
  const measured = {
    tokens: tokenUsageKnown,
    cached_input_tokens: cachedInputTokens !== undefined,
    cache_creation_input_tokens: read.cacheCreationInputTokens !== undefined,
    audio_seconds: read.audioSeconds !== undefined,
    audio_tokens: audioTokens !== undefined && tokenUsageKnown,
  }
  // The && passes undefined and 0 through unchanged, so an absent count does not become a number.
  // When usageKnown is false, tokenUsageKnown is false too and knownUnits is empty.
  return given({
    ...read,
    cachedInputTokens: cachedInputTokens && Math.min(cachedInputTokens, inputTokens),
    reasoningTokens: reasoningTokens && Math.min(reasoningTokens, outputTokens),
    usageKnown,
    tokenUsageKnown: usageKnown && tokenUsageKnown,
    knownUnits: USAGE_UNITS.filter((unit) => usageKnown && measured[unit]),
  })
}

/**
 * Surrounding spaces are removed before the check, so " gpt-4o " is read as "gpt-4o".
 */
function modelOf(body: unknown): string | undefined {
  const name = textOf(recordOf(body).model).trim()
  return isModelName(name) ? name : undefined
}

function count(value: unknown): number | undefined {
  return isCount(value) ? value : undefined
}

/**
 * Compares with undefined because 0 is a valid count: an answer without output still has known
 * usage.
 */
function bothGiven(input: number | undefined, output: number | undefined): boolean {
  return input !== undefined && output !== undefined
}

/** Providers write null for a count that does not apply. */
function areCounts(...values: unknown[]): boolean {
  return values.every((value) => value == null || isCount(value))
}
