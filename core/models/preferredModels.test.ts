import { expect, test } from 'vitest'
import type { ModelKind } from './providers.ts'
import { isSafeModelName, pickAudioModel, pickModel } from './preferredModels.ts'

test.each<[ModelKind, string, string | null, string | null]>([
  // provider, offered, text model, audio model
  ['openai', 'whisper-1 gpt-4o gpt-5.6-luna gpt-transcribe', 'gpt-5.6-luna', 'gpt-transcribe'],
  ['openai', 'gpt-4o-2024-08-06 whisper-1', 'gpt-4o', 'whisper-1'],
  ['openai', 'gpt-7-nova davinci-002', null, null],
  ['anthropic', 'claude-sonnet-5-5 claude-haiku-4-5-20251001', 'claude-haiku-4-5', null],
  ['mistral', 'magistral-small-latest voxtral-small-2507', null, null],
  ['openrouter', 'openai/gpt-5-mini:free openai/gpt-5-mini', 'openai/gpt-5-mini', null],
  ['azure', 'gpt-4o gpt-4o-mini-transcribe gpt-4o-mini whisper', 'gpt-4o-mini', 'gpt-4o-mini-transcribe'],
  ['ollama', 'llama3.2:3b qwen3-embedding:4b qwen3:8b', 'qwen3:8b', null],
  ['ollama', 'nomic-embed-text hf.co/unsloth/phi:q4 phi4', 'phi4', null],
  ['ollama', 'hf.co/unsloth/phi:q4', null, null],
])('of what %s offers (%s), %s writes and %s hears', (kind, offered, text, audio) => {
  const ids = offered.split(' ')
  expect([pickModel(kind, ids), pickAudioModel(kind, ids)]).toEqual([text, audio])
})

test.each([
  // name, alone, after a vendor
  [' qwen3:8b ', true, true],
  ['a..b', true, true],
  ['openai/gpt-5', false, true],
  [' ', false, false],
  ['..', false, false],
  ['a/../b', false, false],
  ['a//b', false, false],
  ['a?api-version=1', false, false],
  ['x'.repeat(201), false, false],
])('"%s" may be sent: %s, and with a vendor: %s', (name, alone, vendorPrefix) => {
  expect([isSafeModelName(name), isSafeModelName(name, { vendorPrefix: true })]).toEqual([alone, vendorPrefix])
})
