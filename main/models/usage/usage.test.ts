import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startJournal } from '../../app/log.ts'
import { anAttempt } from '../testing/sampleAttempt.ts'
import { startUsage, stopUsage, usage } from './usage.ts'

const HOUR_MS = 3_600_000

let home: string
let journal: string
let other: DatabaseSync
beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2027-03-15') })
  home = mkdtempSync(join(tmpdir(), 'quillbeam-usage-'))
  journal = startJournal(join(home, 'logs'))
  startUsage(join(home, 'usage.db'))
  other = new DatabaseSync(join(home, 'usage.db'))
})
afterEach(() => {
  other.close()
  stopUsage()
  vi.useRealTimers()
  rmSync(home, { recursive: true })
})

test('an expired attempt is forgotten unasked, and leaves the disk once a backup has let go of the file', () => {
  const attempt = anAttempt()
  const isOnDisk = (): boolean =>
    readdirSync(home).some(
      (file) => /\.db(-wal)?$/.test(file) && readFileSync(join(home, file)).includes(attempt.attemptId),
    )
  usage().record(attempt)
  other.exec('BEGIN; SELECT * FROM model_usage')
  vi.setSystemTime('2027-06-15')
  vi.advanceTimersByTime(HOUR_MS)
  other.exec('COMMIT')
  expect([other.prepare('SELECT * FROM model_usage').all(), isOnDisk()]).toEqual([[], true])
  vi.advanceTimersByTime(HOUR_MS)
  expect(isOnDisk()).toBe(false)
})

test('while another program holds the file, attempts are only counted; afterwards they are written again', () => {
  other.exec('BEGIN IMMEDIATE')
  expect(usage().record(anAttempt())).toBe(false)
  vi.advanceTimersByTime(HOUR_MS)
  other.exec('COMMIT')
  expect(usage().record(anAttempt())).toBe(true)
  expect(usage().monthly({ from: '2027-03-01', to: '2027-04-01' })).toMatchObject({
    total: { attempts: 1 },
    unrecorded: 1,
  })
  expect(readFileSync(journal, 'utf8')).toMatch(/record_failed: Error\n.*retention_failed/)
})
