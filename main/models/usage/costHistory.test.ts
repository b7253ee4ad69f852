import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { anAttempt } from '../testing/sampleAttempt.ts'
import { wholeMonth } from './monthlyCosts.ts'
import type { UsageRecord } from './usageRecord.ts'
import { FIRST_COLUMNS } from './recordedUsageAndCosts.ts'
import { UsageStore } from './costHistory.ts'

let home: string
let path: string
let today: string
let store: UsageStore
const open = (): UsageStore => UsageStore.open(path, () => Date.parse(today))

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-usage-'))
  path = join(home, 'usage.db')
  today = '2027-03-15'
  store = open()
})
afterEach(() => {
  store.close()
  rmSync(home, { recursive: true })
})

const MARCH = wholeMonth('2027-03')
const on = (day: string, change: Partial<UsageRecord> = {}): UsageRecord =>
  anAttempt({ startedAt: `${day}T08:00:00Z`, ...change })
const USD = (amount: number) => ({ reportedCost: { amount, currency: 'USD' as const } })

test('an attempt is one row, however its two records arrive, and only what is confirmed is summed', () => {
  const settled = on('2027-03-02', { operationId: 'one', ...USD(0) })
  const opening = { ...settled, endedAt: undefined, outcome: 'unknown' as const, inputTokens: 0, usageKnown: false }
  store.record(opening)
  expect(store.monthly(MARCH).total).toMatchObject({ attempts: 1, pending: 1, reportedCostAttempts: 0 })
  expect([store.record(settled), store.record(opening)]).toEqual([true, true])
  store.record(on('2027-03-02', { operationId: 'one', usageKnown: false, outcome: 'invalid', ...USD(0.25) }))
  store.record(on('2027-03-03', { kind: 'connection_test' }))
  store.record(on('2027-03-04', { kind: 'worksheet', provider: 'mistral' }))
  store.record(on('2027-02-28'))

  const { total, byKind, byModel } = store.monthly(MARCH)
  expect(total).toMatchObject({ attempts: 4, operations: 3, pending: 0, incomplete: 1, inputTokens: 1200 })
  expect(total).toMatchObject({ byOutcome: { ok: 3, invalid: 1 }, reportedCostAmount: 0.25, reportedCostAttempts: 2 })
  expect(byKind.map(({ kind }) => kind)).toEqual(['worksheet', 'report', 'connection_test'])
  expect(byModel.at(-1)).toMatchObject({ provider: 'mistral', billingEndpoint: null, knownUnits: ['tokens'] })
  expect(store.monthly({ ...MARCH, kind: 'report' }).total).toMatchObject({ kind: 'all', attempts: 2, operations: 1 })
})

test.each<[unknown, string | null]>([
  [{ from: '2027-01-01', to: '2028-02-05' }, null],
  [{ from: '2027-01-01', to: '2028-02-05T00:00:00.001Z' }, 'requete_invalide'],
  [{ ...MARCH, to: MARCH.from }, 'requete_invalide'],
  [{ ...MARCH, kind: 'all' }, 'requete_invalide'],
  [{ ...MARCH, site: 'gqu' }, 'requete_invalide'],
  [null, 'requete_invalide'],
  [wholeMonth('2026-02'), 'usage_history_expired'],
  [wholeMonth('2026-03'), null],
  [{ from: '2026-03-01', to: '2026-03-15' }, 'usage_month_required'],
])('on 15 March 2027 the query %j is refused: %s', (query, code) => {
  if (code) expect(() => store.monthly(query)).toThrow(code)
  else expect(store.monthly(query).total.attempts).toBe(0)
})

test('a month is frozen whole as its first attempt expires, and forgotten after a year', () => {
  const first = on('2027-03-01')
  store.record(first)
  store.record(on('2027-03-14', { kind: 'worksheet' }))
  const { retention: _, ...before } = store.monthly(MARCH)

  today = '2027-05-31'
  expect(store.record(on('2027-03-20'))).toBe(false)
  expect(readdirSync(home).filter((file) => readFileSync(join(home, file)).includes(first.attemptId))).toEqual([])
  expect(store.monthly(MARCH)).toMatchObject({ ...before, retention: { monthlyOnly: true } })
  expect(store.monthly({ ...MARCH, kind: 'worksheet' })).toMatchObject({
    total: { attempts: 1 },
    byModel: { length: 1 },
  })
  expect(() => store.monthly({ from: '2027-03-10', to: '2027-04-10' })).toThrow('usage_month_required')

  // A clock that is set back brings nothing back, also after a restart.
  store.close()
  today = '2027-03-15'
  store = open()
  expect(store.record(on('2027-02-20'))).toBe(false)
  today = '2028-04-01'
  expect(() => store.monthly(MARCH)).toThrow('usage_history_expired')
  today = 'never'
  expect(() => store.record(on('2028-04-01'))).toThrow('usage_clock_invalid')
})

test('the file of an earlier version is taken over; that of a later one is left alone', () => {
  path = join(home, 'earlier.db')
  const db = new DatabaseSync(path)
  db.exec(`
    CREATE TABLE model_usage (${Object.entries(FIRST_COLUMNS).map((column) => column.join(' '))});
    INSERT INTO model_usage (attempt_id, operation_id, provider, model_requested, model_resolved, kind, started_at, outcome)
    VALUES ('a', 'o', 'openai', 'gpt-4o', 'gpt-4o', 'report', '2027-03-01T08:00:00.000Z', 'ok')`)
  store.close()
  store = open()
  store.record(on('2027-03-02'))
  expect(store.monthly(MARCH).byModel.map(({ knownUnits }) => knownUnits)).toEqual([null, ['tokens']])
  db.exec(`INSERT INTO usage_months VALUES ('2020-01', '{}', 4)`)
  expect(open).toThrow('usage_archive_version')
  expect(db.prepare('SELECT month FROM usage_months').all()).toHaveLength(1)
  db.close()
})
