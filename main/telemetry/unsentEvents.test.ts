/*
 * Tests the bounds of the event queue and what it leaves on the disk. Each test has a temporary
 * folder of its own, and the clock stands still at NOW, so ages and sizes can be tested to the
 * exact unit.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { EventQueue, type EventRow } from './unsentEvents.ts'

let file: string
beforeEach(() => void (file = join(mkdtempSync(join(tmpdir(), 'quillbeam-queue-')), 'queue.json')))
afterEach(() => rmSync(join(file, '..'), { recursive: true }))

const NOW = Date.parse('2026-07-15T08:00:00Z')

/**
 * Pads the row until its JSON is exactly the bytes asked for; all of it is ASCII, so characters
 * and bytes agree.
 */
function row(uuid: string, bytes = 200, age = 0): EventRow {
  const timestamp = new Date(NOW - age).toISOString()
  const bare = { uuid, purpose: 'usage', consent: 1, event: 'app_active', timestamp, properties: { a: '' } } as const
  return { ...bare, properties: { a: 'x'.repeat(bytes - JSON.stringify(bare).length) } }
}

function loaded(maxBytes = 1024 * 1024): EventQueue {
  const queue = new EventQueue(file, { maxBytes, now: () => NOW })
  queue.load()
  return queue
}

// Two rows of 200 bytes take 1 + 2 × 201 = 403 with brackets and comma. One byte less leaves room
// for a single row.
test.each([
  [403, ['b', 'c']],
  [402, ['c']],
])('within %i bytes the oldest rows give way', (maxBytes, kept) => {
  const queue = loaded(maxBytes)
  for (const uuid of 'abc') queue.push(row(uuid))
  expect(JSON.parse(readFileSync(file, 'utf8')).map(({ uuid }: EventRow) => uuid)).toEqual(kept)
  expect(statSync(file).mode & 0o777).toBe(0o600)
})

// Both limits are inclusive: a row of exactly a week stays, one a millisecond older goes.
test('a row may be 16 KiB large and seven days old', () => {
  const week = 7 * 86_400_000
  writeFileSync(file, JSON.stringify([row('older', 200, week + 1), row('old', 200, week)]))
  const queue = loaded()
  expect([queue.push(row('large', 16_384)), queue.push(row('larger', 16_385))]).toEqual(['queued', 'too_large'])
  expect(queue.pending().map(({ uuid }) => uuid)).toEqual(['old', 'large'])
})

// The second text has one good row, which is lost with the bad one.
test.each(['[{"uu', JSON.stringify([row('a'), { ...row('b'), uuid: null }])])(
  'a spoilt file is deleted whole',
  (text) => {
    writeFileSync(file, text)
    expect([loaded().size(), existsSync(file)]).toEqual([0, false])
  },
)
