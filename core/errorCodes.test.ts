import { expect, test } from 'vitest'
import { errorCode, failureCode, OWN_CODES } from './errorCodes.ts'

test.each([
  // message                                                   code
  ['   ', 'unknown'],
  [' site_busy ', 'site_busy'],
  ['SITE_BUSY', 'unknown'],
  ['model_upstream_401', 'auth'],
  ['model_upstream_429', 'model_upstream_429'],
  ['model_upstream_429:rate_limit_exceeded', 'rate_limit'],
  ['model_upstream_500', 'unknown'],
  ['HTTP 401: the request timed out', 'auth'],
  ['error 4010', 'unknown'],
  ['This operation was aborted', 'timeout'],
  ['connect ECONNREFUSED 127.0.0.1:80', 'network'],
  ["ENOENT: no such file or directory, open '/x'", 'filesystem'],
  ['Modèle non configuré', 'configuration'],
])('"%s" is reduced to %s', (message, code) => {
  expect(errorCode(message)).toBe(code)
})

test('an own code has no failure class', () => {
  expect(failureCode('site_busy')).toBe('unknown')
  expect(new Set(OWN_CODES).size).toBe(78)
})
