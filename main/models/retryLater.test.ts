/*
 * Pins which failure codes give a piece up, which let it be tried again and which are passed on as
 * no model's doing.
 */
import { expect, test } from 'vitest'
import { endOf } from './retryLater.ts'

// A 400 is unusable only when bare or followed by `context_length_exceeded`. With
// `credit_balance_exhausted` it misses that pattern and falls to the general `model_upstream_`
// prefix, hence "passing".
test.each([
  ['model_empty_response', 'unusable'],
  ['model_truncated', 'unusable'],
  ['judge_invalid_answer:*:not_json', 'unusable'],
  ['model_upstream_400', 'unusable'],
  ['model_upstream_400:context_length_exceeded', 'unusable'],
  ['model_upstream_400:credit_balance_exhausted', 'passing'],
  ['model_upstream_401:invalid_api_key', 'passing'],
  ['model_upstream_404:model_not_found', 'passing'],
  ['model_upstream_408', 'passing'],
  ['model_upstream_429', 'passing'],
  ['model_upstream_503', 'passing'],
  ['fetch failed: ECONNREFUSED', 'passing'],
  ['model_timeout', 'passing'],
  ['autorisation_perimee', 'passing'],
  ['indexer_stopped', 'other'],
  ['app_closing', 'other'],
])('%s is %s', (code, end) => expect(endOf(new Error(code))).toBe(end))
