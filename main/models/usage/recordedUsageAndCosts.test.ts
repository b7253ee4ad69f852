/*
 * Changes one sample attempt at a time and checks the row that rowOf makes of it, or that it makes
 * none.
 */
import { expect, test } from 'vitest'
import { anAttempt } from '../testing/sampleAttempt.ts'
import { rowOf } from './recordedUsageAndCosts.ts'

// Null means that the whole record is refused. In the other cases the row is kept and only the
// doubtful part is reset, such as a cost in EUR.
test.each<[object, object | null]>([
  [{ attemptId: 'x'.repeat(65) }, null],
  [{ provider: 'unknown' }, null],
  [{ startedAt: 'hier' }, null],
  [{ modelRequested: 'Le lot GO est en retard' }, null],
  [{ cachedInputTokens: 500 }, { usage_known: 0, cached_input_tokens: 500, known_units: '[]' }],
  [{ inputTokens: '400' }, { usage_known: 0, input_tokens: 0 }],
  [
    { audioTokens: 450, knownUnits: ['audio_tokens', 'tokens'] },
    { usage_known: 1, known_units: '["tokens"]' },
  ],
  [{ reportedCost: { amount: 1, currency: 'EUR' } }, { reported_cost: null }],
  [
    { modelResolved: '<b>', errorCode: 'sk-123' },
    { model_resolved: 'gpt-4o', model_source: 'request', error_code: null },
  ],
])('a record with %j is stored as %j', (change, row) => {
  // A row is compared only in the columns named, while a null expectation must be matched exactly.
  expect(rowOf(anAttempt(change))).toEqual(row && expect.objectContaining(row))
})
