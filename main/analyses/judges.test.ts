/*
 * Runs both kinds of judge against a local provider whose replies the tests script, and checks the
 * verdicts that come out. `decide` is the common path: it sets the script, builds a judge for the
 * chosen transport and puts the questions to it. The recorded calls are shared between tests and
 * emptied before each one, so the counts and bodies read back belong to the test at hand.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { materialOf, verdictsOn } from '../../scenarios/scriptedModel.ts'
import { type Models, startModels } from '../models/testing/startModels.ts'
import { KEYS } from '../models/testing/standInProviders.ts'
import { createTransport } from '../models/askProvider.ts'
import { decisionJudge, judgeFor, type Questions } from './judges.ts'
import { aboutEach, choice, noul } from './judgments/judgmentQuestions.ts'

let models: Models
beforeAll(async () => void (models = await startModels()))
beforeEach(() => void (models.providers.calls.length = 0))
afterAll(() => models.stop())

const chat = createTransport({ kind: 'openai', model: 'gpt-6-luna', key: KEYS.openai })
const deciding = createTransport({ kind: 'openrouter', model: 'typesafe/judge', key: KEYS.openrouter })

function decide(questions: Questions, answer?: unknown, transport = chat) {
  // Without an answer of its own a test gets scripted verdicts, built from the questions found in
  // the request itself.
  models.providers.script = (call) => answer ?? verdictsOn({}, materialOf(call).questions, () => 'a')
  return judgeFor(transport).decide({ text: 'matière' }, questions, { name: 'Jugement', timeoutMs: 10_000 })
}

/**
 * `c` and `d` have no description, `only` leaves a single option, and three criteria give the
 * levels 0, 1 and 2.
 */
const QUESTIONS: Questions = {
  pick: choice('Which?', { a: 'A', b: 'B', c: null, d: null }),
  only: choice('Which?', { none: 'None' }),
  holds: noul('True?'),
  level: { type: 'score', instructions: 'How much?', criteria: ['little', 'some', 'much'] },
}
const ANSWER = {
  pick: { choice: 'b', confidence: 0.7 },
  only: { choice: 'none', confidence: 0.4 },
  holds: { probability: 0 },
  level: { level: 2, confidence: 0.6 },
}

test('a chat model’s confidence is spread over the options', async () => {
  // (1 - 0.7) / 3 is not exactly 0.1 in floating point.
  const tenth = expect.closeTo(0.1)
  // The answer to `unasked` is dropped, since only the questions are walked. A lone option gets
  // probability 1 even though the confidence stays 0.4. The score is the mean level: 0 × 0.2 + 1 ×
  // 0.2 + 2 × 0.6 = 1.4.
  expect(await decide(QUESTIONS, { ...ANSWER, unasked: 1 })).toEqual({
    pick: { type: 'choice', choice: 'b', confidence: 0.7, probabilities: { a: tenth, b: 0.7, c: tenth, d: tenth } },
    only: { type: 'choice', choice: 'none', confidence: 0.4, probabilities: { none: 1 } },
    holds: { type: 'noul', noul: 0 },
    level: { type: 'score', score: 1.4, confidence: 0.6, probabilities: { 0: 0.2, 1: 0.2, 2: 0.6 } },
  })
  expect(judgeFor(chat)).toMatchObject({ id: 'openai:gpt-6-luna (chat)', calibrated: false })
})

// Each row breaks one rule of the reader. `constructor` is a property of any plain object but not
// an option, 97 is a percentage where a share is due, and level '3' lies past the last level, 2.
test.each([
  ['*:not_json', 'Voici ma réponse : {'],
  ['*:not_an_object', [ANSWER]],
  ['only:missing', { ...ANSWER, only: null }],
  ['pick:choice', { ...ANSWER, pick: { choice: 'constructor', confidence: 1 } }],
  ['pick:confidence', { ...ANSWER, pick: { choice: 'a', confidence: 97 } }],
  ['holds:probability', { ...ANSWER, holds: { probability: 1.2 } }],
  ['level:level', { ...ANSWER, level: { level: '3', confidence: 1 } }],
])('a malformed answer fails the whole call with %s', async (reason, answer) => {
  // An Error object has the whole message compared, where a string would match any part of it.
  await expect(decide(QUESTIONS, answer)).rejects.toThrow(new Error(`judge_invalid_answer:${reason}`))
})

test('questions go twelve at a time, and too many options for a strict schema are asked for as text', async () => {
  // No question means no request either: the three budgets below would otherwise be four.
  expect(await decide({})).toEqual({})
  const options = Object.fromEntries(['a', ...Array(83).keys()].map((key) => [key, null]))
  const verdicts = await decide(aboutEach([...Array(25)], () => ({ 'q{i}': choice('Which for {i}?', options) })))
  expect(Object.keys(verdicts)).toHaveLength(25)
  const asked = models.providers.work()
  // 25 questions make chunks of 12, 12 and 1: 2000 + 150 × 12 = 3800 tokens, and 2000 + 150 = 2150
  // for the last.
  expect(asked.map(({ body }) => body.max_completion_tokens)).toEqual([3800, 3800, 2150])
  // Twelve questions of 84 options list 1008, over the limit of 500, so the schema takes any
  // string. The last chunk lists only 84 and keeps its enum.
  expect(asked[0]!.schema.properties.q0.properties.choice).toEqual({ type: 'string' })
  expect(asked[2]!.schema.properties.q24.properties.choice.enum).toHaveLength(84)
  expect(materialOf(asked[2]!)).toMatchObject({ questions: { q24: { instructions: 'Which for 24?' } } })
})

test('a decision model answers all questions at once, with its own probabilities', async () => {
  // The two add up to 1.8 on purpose: a decision model's figures are passed on as they are,
  // without being scaled.
  const probabilities = { a: 0.9, b: 0.9 }
  const answers = {
    pick: { choice: 'a', probabilities, confidence: 0.9 },
    only: { choice: 'none', probabilities: {}, confidence: 1 },
    holds: { noul: 0.3 },
    level: { score: 1.7, probabilities: {}, confidence: 0.5 },
  }
  expect(await decide(QUESTIONS, answers, deciding)).toMatchObject(answers)
  // One recorded request holds all four questions, untouched.
  expect(models.providers.work()).toMatchObject([{ body: { state: { text: 'matière' }, questions: QUESTIONS } }])
  expect(judgeFor(deciding)).toMatchObject({ id: deciding.id, calibrated: true })
  expect(() => decisionJudge(chat)).toThrow('transport_sans_decisions')
  for (const [reason, fault] of [
    ['holds:noul', { holds: { noul: '0.3' } }],
    ['pick:distribution', { pick: { choice: 'a', confidence: 0.9 } }],
    ['pick:probability', { pick: { ...answers.pick, probabilities: { a: 2 } } }],
    ['pick:choice', { pick: { ...answers.pick, choice: 'z' } }],
    ['level:score', { level: { ...answers.level, score: null } }],
  ] as const) {
    // The reason is matched as a part of the message here, so the common prefix can be left out.
    await expect(decide(QUESTIONS, { ...answers, ...fault }, deciding)).rejects.toThrow(reason)
  }
})
