import { globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { codeIn, errorCode, failureCode, failureOf, isFailureCode, OWN_CODES, refuse } from './failureCodes.ts'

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
  expect(new Set(OWN_CODES).size).toBe(80)
})

test.each([
  ["Error invoking remote method 'saveState': Error: site_busy", 'site_busy'],
  ['action_soldee:A-101', 'action_soldee'],
  ['heic_decode_failed: bad header', 'heic_decode_failed'],
  ['model_upstream_429', 'model_upstream_429'],
  ['model_upstream_503:overloaded_error', 'model_upstream'],
  ['m365_503', 'm365'],
  ['m365_401: m365_session_expiree', 'm365_session_expiree'],
  ['interrupted', 'interrupted'],
  ['The connection was interrupted', undefined],
  ["ENOENT: no such file or directory, open '/sites/source_changed/a.pdf'", undefined],
  [undefined, undefined],
])('"%s" carries the code %s', (message, code) => {
  expect(codeIn(message)).toBe(code)
})

test('a refusal is placed where it was made, for reports of errors are told apart by that', () => {
  const here = (failure: unknown) => (failure as Error).stack?.split('\n')[1]
  expect(here(failureOf('site_busy'))).toContain('failureCodes.test.ts')
  try {
    refuse('site_busy')
  } catch (failure) {
    expect(here(failure)).toContain('failureCodes.test.ts')
  }
  expect.assertions(2)
})

test('the shell, which uses nothing of ours, fails with codes that have their sentence', () => {
  const shell = globSync('desktop/**/*.ts', { exclude: ['**/*.test.ts'] }).map((file) => readFileSync(file, 'utf8'))
  // "dialog_unavailable" and the like: thrown, handed to a waiting call, or told as a message.
  const codes = shell.flatMap(
    (code) => code.match(/(?<=(?:Error\(|message: |'refusal', request, )')[a-z]+_[a-z_]+(?=')/g) ?? [],
  )
  expect(codes).toEqual(expect.arrayContaining(['window_gone', 'update_configuration_missing', 'bridge_unreadable']))
  expect(codes.filter((code) => !isFailureCode(code))).toEqual([])
})
