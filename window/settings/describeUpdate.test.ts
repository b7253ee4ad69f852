/*
 * Checks which sentence updateLine picks for a given update state, in English. Each row lists only
 * the fields that matter and is laid over an idle state. The rows also fix the precedence: a
 * downloaded version outranks an error, and a running check outranks an available version.
 */
import { expect, test } from 'vitest'
import type { UpdateState } from '../../bridge/bridgeRecords.ts'
import { translator } from '../../locales/text.ts'
import { updateLine } from './describeUpdate.ts'

const idle = {
  current: '1.0.0',
  channel: 'latest',
  available: null,
  downloaded: null,
  checkedAt: null,
  message: null,
} as const

test.each<[Partial<UpdateState>, string]>([
  [{ outcome: 'error', downloaded: '1.1.0' }, 'Version 1.1.0 is ready'],
  [{ outcome: 'available', available: '1.1.0' }, 'Version 1.1.0 is downloading'],
  [{ outcome: 'checking', available: '1.1.0' }, 'Checking…'],
  [{ outcome: 'error', available: '1.1.0', message: 'fetch failed' }, 'for now — the update server cannot be reached.'],
  [{ outcome: 'error', message: 'EROFS: read-only file system' }, 'for now — Quillbeam cannot write'],
  [{ outcome: 'error', message: 'something new' }, 'for now — something new'],
  [{ outcome: 'error', message: 'update_configuration_missing' }, 'Updates are not configured'],
  [{ outcome: 'up-to-date' }, 'You have the latest version.'],
  [{}, 'Updates are checked at launch'],
])('%j reads "%s"', (state, line) => {
  // The row is spread last so that its outcome replaces "unknown". Only a part of the sentence is
  // compared.
  expect(updateLine({ ...idle, outcome: 'unknown', ...state }, translator('en'))).toContain(line)
})
