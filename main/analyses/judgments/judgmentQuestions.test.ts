/*
 * Checks the order in which sentences are offered and how a long text is cut.
 */
import { expect, test } from 'vitest'
import { candidateSentences, passagesOf } from './judgmentQuestions.ts'

test('the sentences on a subject are offered first, and a long contract in passages', () => {
  const text = 'Il pleut. La dalle est coulée. Le vent tombe. Les dalles sèchent.'
  expect(candidateSentences(text, 'Couler la dalle', 3)).toEqual([
    'La dalle est coulée.',
    'Les dalles sèchent.',
    'Il pleut.',
  ])
  expect(candidateSentences(text, 'le la', 2)).toEqual(['Il pleut.', 'La dalle est coulée.'])
  // 800 sentences would need 17 passages of 48; the cap of 16 keeps the first 768.
  const lengths = (count: number) => passagesOf('Une clause. '.repeat(count)).map(({ length }) => length)
  expect([lengths(0), lengths(50), lengths(800)]).toEqual([[], [48, 2], Array(16).fill(48)])
})
