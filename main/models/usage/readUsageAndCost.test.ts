/*
 * Feeds sample answers to the four readers and compares each complete reading. The cases cover
 * missing, malformed and contradictory numbers as well as plain ones. Each expectation lists only
 * what differs from USAGE_UNKNOWN.
 */
import { expect, test } from 'vitest'
import {
  anthropicUsage,
  ollamaChatUsage,
  openAiChatUsage,
  transcriptionUsage,
  USAGE_UNKNOWN,
} from './readUsageAndCost.ts'

/**
 * For answers with both token counts and no further units; a case that measures more overrides
 * knownUnits.
 */
const KNOWN = { usageKnown: true, tokenUsageKnown: true, knownUnits: ['tokens'] }
const FREE = { amount: 0, currency: 'USD' }

// An empty expectation means that nothing was read. Two cases show the arithmetic: 1500 cached
// tokens out of 1200 are lowered to 1200 and the usage stays unknown, while 100 fresh, 50 read and
// 25 written tokens make an input of 175.
test.each<[typeof openAiChatUsage, unknown, object]>([
  [openAiChatUsage, null, {}],
  [openAiChatUsage, { model: 'x'.repeat(121), usage: [] }, {}],
  [openAiChatUsage, { model: ' gpt-4o ', usage: { cost: 0 } }, { modelResolved: 'gpt-4o', reportedCost: FREE }],
  [
    openAiChatUsage,
    { usage: { prompt_tokens: '12', input_tokens: 12, completion_tokens: 3 } },
    { ...KNOWN, inputTokens: 12, outputTokens: 3 },
  ],
  [openAiChatUsage, { usage: { prompt_tokens: 12, completion_tokens: 1.5 } }, { inputTokens: 12 }],
  [
    openAiChatUsage,
    { usage: { prompt_tokens: 1200, completion_tokens: 300, prompt_tokens_details: { cached_tokens: 1500 } } },
    { inputTokens: 1200, outputTokens: 300, cachedInputTokens: 1200 },
  ],
  [
    anthropicUsage,
    { usage: { input_tokens: 100, cache_read_input_tokens: 50, cache_creation_input_tokens: 25, output_tokens: 10 } },
    {
      ...KNOWN,
      inputTokens: 175,
      outputTokens: 10,
      cachedInputTokens: 50,
      cacheCreationInputTokens: 25,
      knownUnits: ['tokens', 'cached_input_tokens', 'cache_creation_input_tokens'],
    },
  ],
  [ollamaChatUsage, { prompt_eval_count: 9, eval_count: 0 }, { ...KNOWN, inputTokens: 9 }],
  [ollamaChatUsage, { eval_count: 4 }, { outputTokens: 4 }],
  [transcriptionUsage, { usage: { cost: 0.1 } }, {}],
  [
    transcriptionUsage,
    { duration: 61.5, usage: { seconds: -1 } },
    { audioSeconds: 61.5, audioSecondsSource: 'duration', usageKnown: true, knownUnits: ['audio_seconds'] },
  ],
  [
    transcriptionUsage,
    { usage: { input_tokens: 37, output_tokens: 12, input_token_details: { audio_tokens: 37 } } },
    { ...KNOWN, inputTokens: 37, outputTokens: 12, audioTokens: 37, knownUnits: ['tokens', 'audio_tokens'] },
  ],
])('answer %# is counted for what it vouches for', (read, body, reading) => {
  // The strict comparison tells a missing field from one that is undefined, so a reader must leave
  // out what it did not find.
  expect(read(body)).toStrictEqual({ ...USAGE_UNKNOWN, ...reading })
})
