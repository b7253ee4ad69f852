/*
 * Checks that `activity` puts the newest entry first and fills in its id and date.
 */
import { expect, test } from 'vitest'
import type { ActivityEntry } from '../../core/siteRecords.ts'
import { activity } from './writeJournal.ts'

test('the activity feed grows at its top', () => {
  const context = { siteId: 'kpr', today: '2026-07-15', activity: [] as ActivityEntry[] }
  activity(context, 'action-opened', 'first', '')
  activity(context, 'action-closed', 'second', 'meta')
  expect(context.activity).toMatchObject([
    { siteId: 'kpr', kind: 'action-closed', label: 'second', meta: 'meta' },
    { label: 'first' },
  ])
  // The id ends in the feed's length before the entry was added: one entry stood there, hence
  // `-1`.
  expect(context.activity[0]?.id).toMatch(/^act-[0-9a-z]+-1$/)
  expect(context.activity[0]?.date).toMatch(/^2026-07-15T\d\d:\d\d:\d\d$/)
})
