/*
 * Checks that senderFilter trims, lowercases and merges addresses, doubles an apostrophe, and
 * gives null without senders or without a plain instant to start from.
 */
import { expect, test } from 'vitest'
import { senderFilter } from './senderFilter.ts'

test('the inbox is asked for each sender once, and only from a real instant on', () => {
  const since = '2026-03-12T08:15:00Z'
  expect(senderFilter([" O'Neil@x.fr", "o'neil@x.fr", ''], since)).toBe(
    `receivedDateTime ge ${since} and (from/emailAddress/address eq 'o''neil@x.fr')`,
  )
  expect(senderFilter([], since)).toBeNull()
  expect(senderFilter(['a@x.fr'], `${since} or true`)).toBeNull()
})
