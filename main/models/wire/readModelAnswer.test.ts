/*
 * Feeds hand-made provider bodies to the readers and checks the text, the object or the failure
 * code that comes out. The helpers chat, ollama and tool wrap a content and an end reason in one
 * provider's shape. They return a function instead of the result, so that a refusal is thrown
 * inside the test, where toThrow can catch it.
 */
import { expect, test } from 'vitest'
import { OPTIONS } from '../testing/sampleQuestion.ts'
import { anthropicContent, chatContent, ollamaContent, structuredAnswer, transcriptionOf } from './readModelAnswer.ts'

const chat = (content: unknown, finish_reason: string) => () =>
  chatContent({ choices: [{ finish_reason, message: { content } }] })
const ollama = (content: string, done_reason: string) => () => ollamaContent({ message: { content }, done_reason })
/**
 * The thinking block stands first, so the reader has to look for the tool_use block and cannot
 * take the first one.
 */
const tool =
  (input: unknown, stop_reason = 'tool_use') =>
  () =>
    anthropicContent({ content: [{ type: 'thinking' }, { type: 'tool_use', input }], stop_reason }, OPTIONS.schema)

// In the first case the thinking part is dropped and the two text parts are joined into "{}". In
// the second the text under late is parsed because the schema wants a list there, while "[GO]"
// stays the text it was.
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

// The same end reason gives two codes: with some content the answer was truncated, with none the
// budget went before it began. The text '12' does parse, but to a number, which the schema does
// not allow for late.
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

/**
 * The title holds braces and an escaped quote, so a count of braces that did not skip over texts
 * would end the object in the wrong place.
 */
const OBJECT = { title: 'Voir « {A} » et "}"', sections: [{ n: 1 }, {}] }
const JSON_TEXT = JSON.stringify(OBJECT, null, 2)

test.each([
  ['alone', JSON_TEXT],
  ['in a fence', `\`\`\`json\n${JSON_TEXT}\n\`\`\``],
  ['between sentences', `Voici l’objet {title, sections} demandé :\n${JSON_TEXT}\nDites-moi s’il manque un "point.`],
  ['after thoughts', `<think>Peut-être {"title": "non"} ?</think>\n\n${JSON_TEXT}`],
  ['after thoughts that the server began', `D’abord {"title": "non"}.\n</think>\`\`\`\n${JSON_TEXT}\`\`\``],
])('an object %s is read', (_, text) => {
  expect(structuredAnswer(text)).toEqual(OBJECT)
})

// A cut object runs to the end of the text as one candidate and fails to parse, so the whole {"n":
// 1} inside it is not taken in its place. Two whole objects give nothing either, since neither can
// be preferred.
test.each([
  ['none', 'Bien sûr !'],
  ['one that was cut after a whole part', '```json\n{"sections": [{"n": 1}, {"n": 2'],
  ['one that was cut within a text', 'Voici : {"title": "a } b'],
  ['a broken one', 'Voici : {"sections": [{"n": 1}],}'],
  ['two', '{"n": 1}\n{"n": 2}'],
  ['one within thoughts that never end', '<think>Disons {"n": 1}'],
  ['a cut one after thoughts that hold a whole one', '<think>{"n": 1}</think>{"n": '],
])('of a text that holds %s nothing is read', (_, text) => {
  expect(structuredAnswer(text)).toBeUndefined()
})

test('a transcript keeps what is told of its voices and times', () => {
  const segments = [{ speaker: 0, text: ' Bonjour ', start: 0, end: '2' }, { speaker: '' }]
  // Strict equality also fails on keys that are present but undefined. Speaker 0 must survive as
  // "0" although it is falsy, while the end "2" is a text and the speaker "" is empty, so both are
  // left out.
  expect(transcriptionOf({ text: ' Bonjour ', duration: 2, segments })).toStrictEqual({
    text: 'Bonjour',
    duration: 2,
    segments: [{ speaker: '0', text: 'Bonjour', start: 0 }, { text: '' }],
  })
})
