import { expect, test } from 'vitest'
import { normalizeQuestion } from './questionLength.ts'

test.each([
  ['  Quels points\n\n traînent ?\t', 'Quels points traînent ?'],
  ['a  '.repeat(300), 'a '.repeat(200)],
])('a question is one line of at most 400 characters', (typed, asked) => {
  expect(normalizeQuestion(typed)).toBe(asked)
})
