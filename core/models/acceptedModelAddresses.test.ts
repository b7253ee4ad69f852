/*
 * Checks how an address, as typed, is cut down to the base to which request paths are appended.
 */
import { expect, test } from 'vitest'
import { serverBase } from './acceptedModelAddresses.ts'

test.each([
  // provider, as typed, where the paths of our requests begin
  ['openai', '', ''],
  ['openai', ' https://api.openai.com/v1/ ', 'https://api.openai.com'],
  ['openai', 'api.openai.com//v1/chat/completions', 'https://api.openai.com'],
  ['openai', 'localhost:1234/v1', 'http://localhost:1234'],
  ['openai', '[::1]:1234', 'http://[::1]:1234'],
  ['openai', 'https://passerelle.example/ia/v1', 'https://passerelle.example/ia'],
  ['openai', 'https://passerelle.example/api', 'https://passerelle.example/api'],
  ['openai', 'https://passerelle.example/v1beta', 'https://passerelle.example/v1beta'],
  ['ollama', 'localhost:11434', 'http://localhost:11434'],
  ['ollama', '192.168.1.20:11434/v1', 'http://192.168.1.20:11434'],
  ['ollama', 'https://ia.example/ollama/api/chat', 'https://ia.example/ollama'],
  ['ollama', 'http://localhost:11434/api/', 'http://localhost:11434'],
  ['azure', 'cabinet.openai.azure.com/openai/v1?api-version=1', 'https://cabinet.openai.azure.com'],
])('for %s, "%s" is the server at "%s"', (kind, typed, base) => {
  expect(serverBase(kind, typed)).toBe(base)
  // A base has to come out unchanged, because `seatOf` and `isAzureEndpoint` put whatever address
  // they get through `serverBase` again.
  expect(serverBase(kind, base)).toBe(base)
})
