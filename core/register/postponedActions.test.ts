/*
 * Checks that only a move to a later day counts as a delay, over rows of successive deadlines.
 */
import { expect, test } from 'vitest'
import { delaysOf } from './postponedActions.ts'

test.each([
  // the days that it had, '' for none                        how often it was put off
  [['2026-07-01', '2026-07-08', '2026-07-20'], 2],
  [['2026-07-01', '2026-07-01', '2026-06-20'], 0],
  [['', '2026-07-08'], 0],
  [['2026-07-01', '2026-07-08', ''], 1],
  [['2026-07-01', '2026-07-08', '', '2026-07-20'], 2],
])('an action that was due on %j was put off %i times', (days, times) => {
  // The last day is the current deadline, those before it become postponements, oldest first; ''
  // leaves its key out.
  const [deadline, ...before] = days.toReversed()
  const postponements = before.toReversed().map((day) => ({ report: 5, ...(day && { previousDeadline: day }) }))
  expect(delaysOf({ postponements, ...(deadline && { deadline }) })).toHaveLength(times)
})
