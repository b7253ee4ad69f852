import { randomUUID } from 'node:crypto'
import type { UsageRecord } from '../usage/usageRecord.ts'

/** An ordinary attempt that has just succeeded. */
export function anAttempt(change: Partial<UsageRecord> = {}): UsageRecord {
  const now = new Date().toISOString()
  return {
    attemptId: randomUUID(),
    operationId: randomUUID(),
    kind: 'report',
    provider: 'openai',
    billingEndpoint: 'openai-chat',
    modelRequested: 'gpt-4o',
    modelResolved: 'gpt-4o-2024-08-06',
    modelSource: 'response',
    startedAt: now,
    endedAt: now,
    inputTokens: 400,
    outputTokens: 20,
    usageKnown: true,
    knownUnits: ['tokens'],
    outcome: 'ok',
    ...change,
  }
}
