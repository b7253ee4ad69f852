/*
 * Pins the bounds of deriveActionView against one fixed day, so that the results don't depend on
 * the clock.
 */
import { expect, test } from 'vitest'
import { anAction } from '../worksheets/testSite.ts'
import { deriveActionView } from './lateOrDueSoon.ts'

const today = '2026-07-15'

// Seven days ahead is still this week, eight isn't. A closed action keeps its -1, and an
// unreadable deadline gives null, not 0.
test.each([
  // deadline     status    urgency          days
  ['2026-07-14', 'open', 'late', -1],
  ['2026-07-15', 'open', 'due-this-week', 0],
  ['2026-07-22', 'open', 'due-this-week', 7],
  ['2026-07-23', 'open', 'open', 8],
  ['2026-07-14', 'closed', 'closed', -1],
  [undefined, 'open', 'open', null],
  ['', 'open', 'open', null],
  ['bientôt', 'open', 'open', null],
] as const)('on 15 July, deadline %s and status %s give %s', (deadline, status, urgency, daysRemaining) => {
  expect(deriveActionView(anAction('A-001', { deadline, status }), today)).toMatchObject({ urgency, daysRemaining })
})
