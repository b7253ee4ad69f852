/*
 * Checks which days a letter may name as due, by running isTrueTo on one sentence per row against
 * two actions and the text that the model was given.
 */
import { expect, test } from 'vitest'
import { anAction, aSite } from '../../../core/worksheets/testSite.ts'
import { isTrueTo } from './reminderChecks.ts'

// The row with 5 February passes although nobody gave that day: "avant le" isn't among the words
// of DUE_DAY, so the day isn't compared.
test.each([
  ['Poser les garde-corps is overdue since 29 January.', true],
  ['It has been overdue since Friday, January 29th, 2027.', true],
  ['It was due on the 29th of January.', true],
  ['L’action est échue depuis le vendredi 29 janvier.', true],
  ['Elle était attendue pour le 29/01.', true],
  ['Échue depuis le 1er février.', true],
  ['Merci de poser avant le 5 février.', true],
  ['Nothing has moved since the meeting.', true],
  ['Poser les garde-corps is overdue since 26 January.', false],
  ['It was due on Tuesday, January 26.', false],
  ['Overdue since 26 Jan.', false],
  ['L’action est échue depuis le mardi 26 janvier 2027.', false],
  ['Elle était attendue pour le 26/01/2027.', false],
  ['Échue depuis le 2027-01-26.', false],
])('of an action of 29 January, and one of 1 February, a letter may say "%s": %s', (letter, isTrue) => {
  // 1 February stands in a deadline alone, not in the given text, and still counts as known.
  const actions = [anAction('A-001', { deadline: '2027-01-29' }), anAction('A-002', { deadline: '2027-02-01' })]
  const given = 'L’action A-001 est échue depuis le 29/01/2027 (3 jours).'
  expect(isTrueTo(aSite(), letter, given, actions)).toBe(isTrue)
})
