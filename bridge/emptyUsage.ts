import type { UsageBucket } from './bridgeRecords.ts'

/** A count of model use in which nothing has happened; "all" names the total of every kind. */
export function emptyUsage(kind: string): UsageBucket {
  return {
    kind,
    attempts: 0,
    operations: 0,
    incomplete: 0,
    pending: 0,
    byOutcome: { ok: 0, refused: 0, interrupted: 0, invalid: 0, unknown: 0 },
    inputTokens: 0,
    outputTokens: 0,
    cachedInputTokens: 0,
    cacheCreationInputTokens: 0,
    reasoningTokens: 0,
    audioSeconds: 0,
    audioTokens: 0,
    reportedCostAmount: 0,
    reportedCostAttempts: 0,
  }
}
