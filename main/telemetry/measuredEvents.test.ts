/*
 * Runs a table of event names and properties through validate and checks each verdict. A row
 * without a reason must be accepted, and a row with one must be refused for exactly that reason.
 * The helpers build the nested parts of an error report, so that a row varies only what it is
 * about.
 */
import { expect, test } from 'vitest'
import { validate } from './measuredEvents.ts'

/**
 * A frame that passes; chunk_id may be left out, since it is the one optional member.
 */
const frame = { platform: 'web:javascript', filename: 'a.js', function: 'f', lineno: 1, colno: 0, in_app: true }
const exception = (frames: object[] = [frame], value = 'unknown') => ({
  type: 'Error',
  value,
  mechanism: { handled: true, type: 'generic', synthetic: false },
  stacktrace: { type: 'raw', frames },
})
const reported = (...list: object[]) => ({ $exception_list: list, $exception_level: 'error', process: 'main' })
const exit = (exit_code: number) => ({ process: 'gpu', reason: 'oom', exit_code })
const BAD_LIST = 'invalid_property:$exception_list'

// A key that is present but undefined is refused even where the property is optional. The count 3
// fails because the list holds texts such as '3'. Exit code 2 ** 31 = 2147483648 is the last that
// passes. Four errors or 31 frames are one more than the limits allow.
test.each<[string, Record<string, unknown>, string | undefined]>([
  ['model_guide_paused', { step: 'choice', reason: 'later' }, undefined],
  ['model_guide_paused', { provider: undefined, step: 'choice', reason: 'later' }, 'invalid_property:provider'],
  ['model_guide_step_viewed', { provider: 'mistral', step: 'key' }, 'missing_property:revision'],
  ['model_guide_resumed', { provider: 'openrouter', step: 'key' }, 'invalid_property:provider'],
  ['model_demo_result', { provider: 'openrouter', result: 'failed' }, undefined],
  ['model_treatments_activated', { count: 3 }, 'invalid_property:count'],
  ['app_active', { client: 'Habitat 35' }, 'unknown_property:client'],
  ['app_active', { constructor: 'Habitat 35' }, 'unknown_property:constructor'],
  ['toString', {}, 'unknown_event'],
  ['version_changed', { from_version: '0.5.0\n', to_version: '0.6.0' }, 'invalid_property:from_version'],
  ['process_exit', exit(2 ** 31), undefined],
  ['process_exit', exit(2 ** 31 + 1), 'invalid_property:exit_code'],
  ['process_exit', exit(1.5), 'invalid_property:exit_code'],
  ['$exception', reported(exception()), undefined],
  ['$exception', reported(), BAD_LIST],
  ['$exception', reported(exception(), exception(), exception(), exception()), BAD_LIST],
  ['$exception', reported(exception([], 'Habitat 35 doit 12 000 €')), BAD_LIST],
  ['$exception', reported(exception([{ ...frame, abs_path: '/home/claire' }])), BAD_LIST],
  ['$exception', reported(exception(Array.from({ length: 31 }, () => frame))), BAD_LIST],
])('%s with %j is refused for: %s', (event, properties, reason) => {
  expect(validate(event, properties)).toMatchObject(reason ? { ok: false, reason } : { ok: true })
})
