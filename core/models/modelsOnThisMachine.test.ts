/*
 * Checks which addresses count as this machine, and when a model may be said to run on it.
 */
import { expect, test } from 'vitest'
import { isLoopback, OLLAMA_BASE, placeOf } from './modelsOnThisMachine.ts'

// The whole 127 block is loopback, and URL parsing turns 0x7f000001 into 127.0.0.1. An empty
// address falls back to `OLLAMA_BASE`.
test.each([
  ['http://localhost:11434', true],
  ['http://ollama.localhost', true],
  ['http://127.9.0.1:80', true],
  ['http://0x7f000001', true],
  ['http://[::1]:11434', true],
  ['http://[::ffff:127.0.0.1]', true],
  ['http://[::ffff:10.0.0.1]', false],
  ['http://192.168.1.4', false],
  ['http://127.0.0.1.example.org', false],
  ['not an address', false],
  ['', true],
])('%s leads to this machine: %s', (address, expected) => {
  expect(isLoopback(address, OLLAMA_BASE)).toBe(expected)
})

// "cloud" counts at the end of the tag, whatever its case or trailing space, but not inside the
// model's name. A local address alone does not establish the place for "openai".
test.each([
  ['ollama', '', 'mistral', 'this-device'],
  ['ollama', '', 'gpt-oss:120B-CLOUD ', 'not-established'],
  ['ollama', '', 'qwen3.5:cloud', 'not-established'],
  ['ollama', '', 'my-cloud-notes:7b', 'this-device'],
  ['ollama', 'http://192.168.1.4:11434', 'mistral', 'not-established'],
  ['openai', 'http://localhost:8000', 'mistral', 'not-established'],
])('%s at "%s" with %s works at: %s', (profile, endpoint, model, kind) => {
  const connection = { profile: { id: profile, revision: 1 }, endpoint }
  expect(placeOf({ destination: { kind: 'not-established' } }, connection, model)).toEqual({ kind })
})
