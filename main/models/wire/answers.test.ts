import { expect, test } from 'vitest'
import { OPTIONS } from '../testing/asking.ts'
import { anthropicContent, chatContent, ollamaContent, transcriptionOf } from './answers.ts'

const chat = (content: unknown, finish_reason: string) => () =>
  chatContent({ choices: [{ finish_reason, message: { content } }] })
const ollama = (content: string, done_reason: string) => () => ollamaContent({ message: { content }, done_reason })
const tool =
  (input: unknown, stop_reason = 'tool_use') =>
  () =>
    anthropicContent({ content: [{ type: 'thinking' }, { type: 'tool_use', input }], stop_reason }, OPTIONS.schema)

test.each([
  [
    chat(
      [
        { type: 'thinking', text: 'Hum' },
        { type: 'text', text: '{' },
        { type: 'text', text: '}' },
      ],
      'stop',
    ),
    '{}',
  ],
  [tool({ late: '["A-012"]', owner: '[GO]' }), '{"late":["A-012"],"owner":"[GO]"}'],
])('answer %# is read whole', (read, content) => {
  expect(read()).toBe(content)
})

test.each([
  ['model_truncated', chat('{"late"', 'length')],
  ['model_truncated', chat('{}', 'model_length')],
  ['model_truncated', chat('{}', 'content_filter')],
  ['model_truncated', chat('{}', 'error')],
  ['model_truncated', ollama('{"late"', 'length')],
  ['model_truncated', tool({ late: [] }, 'max_tokens')],
  ['model_budget_exceeded', chat('', 'length')],
  ['model_budget_exceeded', ollama('', 'length')],
  ['model_budget_exceeded', tool(undefined, 'max_tokens')],
  ['model_empty_response', chat(null, 'stop')],
  ['model_empty_response', () => chatContent(null)],
  ['model_empty_response', tool({ late: '["A-012"' })],
  ['model_empty_response', tool({ late: '12' })],
  ['model_empty_response', () => transcriptionOf({ text: '' })],
])('an answer that is none fails with %s (%#)', (code, read) => {
  expect(read).toThrow(code)
})

test('a transcript keeps what is told of its voices and times', () => {
  const segments = [{ speaker: 0, text: ' Bonjour ', start: 0, end: '2' }, { speaker: '' }]
  expect(transcriptionOf({ text: ' Bonjour ', duration: 2, segments })).toStrictEqual({
    text: 'Bonjour',
    duration: 2,
    segments: [{ speaker: '0', text: 'Bonjour', start: 0 }, { text: '' }],
  })
})
