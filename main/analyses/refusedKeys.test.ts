/*
 * Checks which failure codes pause a treatment, for which key and for how long, with explicit
 * times in place of the clock.
 */
import { expect, test } from 'vitest'
import type { Treatment } from '../../core/models/routing.ts'
import type { ModelConfig } from '../models/transport.ts'
import { noteFailure, recentRefusal } from './refusedKeys.ts'

/**
 * The rows share the module's memory of refusals. Using the code as key gives each row its own
 * configuration, so the `document_reading` pauses of earlier rows do not match later ones.
 */
const withKey = (apiKey: string) => ({ kind: 'openai', model: 'm', apiKey }) as ModelConfig

test.each<[Treatment, string, boolean]>([
  ['commitment_extraction', 'model_upstream_401:invalid_api_key', true],
  ['document_reading', 'model_upstream_402', true],
  ['document_reading', 'model_upstream_429:insufficient_quota', true],
  ['document_reading', 'model_upstream_429', false],
  ['document_reading', 'model_upstream_403', false],
  ['worksheet', 'model_upstream_401', false],
])('%s after %s pauses: %s; never with another key, nor for more than a minute', (treatment, code, pauses) => {
  // Noted at time 0, a pause still holds at 59,999 ms and has ended at exactly 60,000.
  noteFailure(treatment, withKey(code), code, 0)
  expect(recentRefusal(treatment, withKey(code), 59_999)).toBe(pauses ? code : undefined)
  expect(recentRefusal(treatment, withKey('another'), 1)).toBeUndefined()
  expect(recentRefusal(treatment, withKey(code), 60_000)).toBeUndefined()
})
