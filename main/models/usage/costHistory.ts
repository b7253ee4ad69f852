/*
 * Keeps the usage register in a SQLite file: recent attempts as rows, older months as frozen JSON
 * summaries. Opening lays out the tables and runs the maintenance; after that, records are
 * upserted by attempt and a monthly query is answered from a summary or from the rows. The
 * retention marks and the set of frozen months are copies in memory of what the last maintenance
 * committed, and both writing and reading check against them. Instants are compared as ISO text,
 * in the code as in SQL.
 */
import { DatabaseSync, type StatementSync } from 'node:sqlite'
import type { MonthlyUsage } from '../../../bridge/bridgeRecords.ts'
import { refuse } from '../../../core/failureCodes.ts'
import { logEntry } from '../../app/log.ts'
import { Statements } from '../../app/sqlStatements.ts'
import { DAY_MS, monthOf, parseMonthlyQuery, readDetails, readSummary, wholeMonth } from './monthlyCosts.ts'
import type { UsageRecord } from './usageRecord.ts'
import { FIRST_COLUMNS, LATER_COLUMNS, rowOf, type Column } from './recordedUsageAndCosts.ts'

const DETAIL_MS = 90 * DAY_MS
const HISTORY_MONTHS = 12
/**
 * Stored beside each new summary. The maintenance refuses a register with a version outside 1, 2
 * and 3, so a higher number here needs that list extended too.
 */
const SUMMARY_VERSION = 3

/**
 * This order serves both the column list of the INSERT and the values bound in record, so the two
 * cannot drift apart.
 */
const COLUMNS = Object.keys({ ...FIRST_COLUMNS, ...LATER_COLUMNS }) as Column[]
/**
 * Fixed by the first write of an attempt. A later write replaces the other columns and leaves
 * these as they were.
 */
const IDENTITY: Column[] = ['attempt_id', 'operation_id', 'provider', 'model_requested', 'kind', 'started_at']
const SETTLING = COLUMNS.filter((name) => !IDENTITY.includes(name)).map((name) => `${name} = excluded.${name}`)

/** The file of the usage register: a row for each attempt of the last 90 days, a summary for each month of a year. */
export class UsageStore {
  private readonly db: DatabaseSync
  private readonly sql: Statements
  private readonly upsert: StatementSync
  private readonly now: () => number
  /** Both only ever move forward: a clock that was set back brings nothing back. */
  private detailFrom = ''
  private historyFrom = ''
  private frozenMonths = new Set<string>()
  /** When the maintenance next has something to do. */
  private dueAt = 0
  /**
   * Starts as true so that the first maintenance also empties a write-ahead log left by an earlier
   * process.
   */
  private checkpointPending = true

  private constructor(db: DatabaseSync, now: () => number) {
    this.db = db
    this.sql = new Statements(db)
    this.now = now
    // An attempt is written once when it opens, without an end, and again under the same
    // attempt_id when it settles. The WHERE turns a repeated write without an end into a no-op, so
    // it cannot reopen a settled row.
    this.upsert = db.prepare(`
      INSERT INTO model_usage (${COLUMNS.join()}) VALUES (${COLUMNS.map(() => '?').join()})
      ON CONFLICT (attempt_id) DO UPDATE SET ${SETTLING.join()} WHERE excluded.ended_at IS NOT NULL`)
  }

  static open(path: string, now: () => number = Date.now): UsageStore {
    const db = new DatabaseSync(path)
    try {
      // A row outlives the process as soon as it is written; no request waits for the disk to confirm it.
      db.exec('PRAGMA journal_mode = WAL; PRAGMA secure_delete = ON; PRAGMA synchronous = NORMAL')
      transaction(db, () => layOut(db))
      // The constructor prepares a statement on model_usage, which fails unless the table and its
      // later columns exist already.
      const store = new UsageStore(db, now)
      store.maintain()
      return store
    } catch (error) {
      db.close()
      throw error
    }
  }

  /** Freezes each month whose first row expires, then forgets what is too old. */
  maintain(): void {
    const now = this.now()
    if (!Number.isFinite(now)) refuse('usage_clock_invalid')
    const { sql } = this
    const marks = transaction(this.db, () => {
      // Checked before anything is deleted: one summary in an unknown format stops the whole
      // maintenance, and with it open and monthly.
      if (sql.get`SELECT 1 FROM usage_months WHERE format_version NOT IN (1, 2, 3)`) {
        refuse('usage_archive_version')
      }
      const stored = sql.get`SELECT detail_from, history_from FROM usage_retention`
      const detailFrom = later(now - DETAIL_MS, stored?.detail_from)
      // The first day of the month twelve months back: in May 2025 this is 2024-05-01.
      const historyFrom = later(monthStart(now, -HISTORY_MONTHS), stored?.history_from)
      // Months with at least one expired row and no summary yet. Those already frozen are left
      // out, because some of their rows are gone and a second summary would count too little. Rows
      // older than the history get no summary and are simply deleted below.
      const expiring = sql.all`
        SELECT DISTINCT substr(started_at, 1, 7) AS month FROM model_usage
        WHERE started_at < ${detailFrom} AND started_at >= ${historyFrom}
        EXCEPT SELECT month FROM usage_months`
      for (const month of expiring.map((row) => row.month as string)) {
        // Reads the whole month, including rows that have not expired, so it must come before the
        // DELETE. On 15 June 2025 the limit falls on 17 March: all of March is summed although its
        // second half is still there in detail.
        const summary = JSON.stringify(readDetails(this.db, wholeMonth(month)))
        sql.run`INSERT INTO usage_months VALUES (${month}, ${summary}, ${SUMMARY_VERSION})`
      }
      const rows = sql.run`DELETE FROM model_usage WHERE started_at < ${detailFrom}`
      const months = sql.run`DELETE FROM usage_months WHERE month < ${monthOf(historyFrom)}`
      sql.run`INSERT OR REPLACE INTO usage_retention VALUES (1, ${detailFrom}, ${historyFrom})`
      return { detailFrom, historyFrom, forgot: rows.changes > 0 || months.changes > 0 }
    })
    // The fields change only after the commit, so a maintenance that fails leaves the earlier
    // marks in force.
    this.detailFrom = marks.detailFrom
    this.historyFrom = marks.historyFrom
    this.frozenMonths = new Set(sql.all`SELECT month FROM usage_months`.map((row) => row.month as string))
    const oldest = sql.get`SELECT min(started_at) AS at FROM model_usage`?.at as string | null
    // Work falls due when a new month moves the history on, or when the oldest row reaches 90
    // days, whichever is first. Without rows the second date is 90 days away, so the start of the
    // month decides.
    this.dueAt = Math.min(monthStart(now, 1), (oldest ? Date.parse(oldest) : now) + DETAIL_MS)
    if (marks.forgot || this.checkpointPending) this.checkpoint()
  }

  /** False for a record that is malformed, or belongs to days that are gone or frozen. */
  record(attempt: UsageRecord): boolean {
    const row = rowOf(attempt)
    if (!row) return false
    const now = this.now()
    const expiresAt = Date.parse(row.started_at) + DETAIL_MS
    // The maintenance is a transaction of its own: it runs only when something has expired, or the clock is none.
    if (!(now <= Math.min(this.dueAt, expiresAt))) this.maintain()
    // A frozen month takes no more attempts: its summary is not computed again, so a new row would
    // be missing from it.
    if (row.started_at < this.detailFrom || this.frozenMonths.has(monthOf(row.started_at))) return false
    this.upsert.run(...COLUMNS.map((name) => row[name]))
    // An attempt older than the rows already stored expires sooner and brings the maintenance
    // forward.
    this.dueAt = Math.min(this.dueAt, expiresAt)
    return true
  }

  monthly(input: unknown): MonthlyUsage {
    const query = parseMonthlyQuery(input)
    this.maintain()
    const { detailFrom, historyFrom } = this
    const { from, to, kind } = query
    if (from < historyFrom) refuse('usage_history_expired')
    // The end of a period is exclusive. One millisecond less turns 2025-04-01T00:00:00.000Z into
    // March, so April is not counted as touched.
    const [month, lastMonth] = [monthOf(from), monthOf(new Date(Date.parse(to) - 1).toISOString())]
    const monthlyOnly = from < detailFrom || [...this.frozenMonths].some((one) => one >= month && one <= lastMonth)
    const whole = wholeMonth(month)
    // Details are incomplete here and a summary cannot be cut, so the period must be exactly one
    // calendar month. Both sides are in the same ISO form, which lets a text comparison decide.
    if (monthlyOnly && (from !== whole.from || to !== whole.to)) refuse('usage_month_required')
    // Looking up the first month is enough: a period that touches a frozen month has just been
    // held to a single month, and any other finds no summary.
    const frozen = this.sql.get`SELECT summary FROM usage_months WHERE month = ${month}`
    const used = frozen ? readSummary(frozen.summary as string, kind) : readDetails(this.db, query)
    return { ...used, retention: { detailFrom, historyFrom, monthlyOnly } }
  }

  close(): void {
    this.db.close()
  }

  /** What was forgotten must not stay behind in the write-ahead log. */
  private checkpoint(): void {
    // Set before the attempt, so that a failure or a busy database leaves the work for the next
    // maintenance. A failure is logged and does not reach the caller.
    this.checkpointPending = true
    try {
      this.checkpointPending = this.sql.get`PRAGMA wal_checkpoint(TRUNCATE)`?.busy !== 0
    } catch {
      logEntry('error', 'usage', 'checkpoint_failed')
    }
  }
}

function layOut(db: DatabaseSync): void {
  const first = Object.entries(FIRST_COLUMNS).map(([name, type]) => `${name} ${type}`)
  db.exec(`
    CREATE TABLE IF NOT EXISTS model_usage (${first.join()});
    CREATE INDEX IF NOT EXISTS model_usage_started_at ON model_usage (started_at);
    CREATE TABLE IF NOT EXISTS usage_months (
      month TEXT PRIMARY KEY, summary TEXT NOT NULL, format_version INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS usage_retention (
      id INTEGER PRIMARY KEY CHECK (id = 1), detail_from TEXT NOT NULL, history_from TEXT NOT NULL)`)
  // SQLite has no "ADD COLUMN IF NOT EXISTS", so the existing columns are listed first. The added
  // ones accept NULL, which is what older rows then hold.
  const present = db.prepare('PRAGMA table_info(model_usage)').all()
  for (const [name, type] of Object.entries(LATER_COLUMNS)) {
    if (!present.some((column) => column.name === name)) db.exec(`ALTER TABLE model_usage ADD COLUMN ${name} ${type}`)
  }
}

function transaction<Result>(db: DatabaseSync, work: () => Result): Result {
  // Takes the write lock at once, so no other connection can write between the reads of the work
  // and its own changes.
  db.exec('BEGIN IMMEDIATE')
  try {
    const result = work()
    db.exec('COMMIT')
    return result
  } catch (error) {
    // SQLite ends the transaction itself after some errors. A ROLLBACK would then throw and hide
    // the first error.
    if (db.isTransaction) db.exec('ROLLBACK')
    throw error
  }
}

function later(time: number, stored: unknown): string {
  const mark = new Date(time).toISOString()
  return typeof stored === 'string' && stored > mark ? stored : mark
}

/**
 * Date.UTC carries months over the year: December plus 1 gives January of the next year, and minus
 * 12 gives the same month a year earlier.
 */
function monthStart(time: number, monthsLater: number): number {
  const day = new Date(time)
  return Date.UTC(day.getUTCFullYear(), day.getUTCMonth() + monthsLater)
}
