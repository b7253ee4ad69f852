/*
 * Runs three measures in turn, each with its own temporary home: writing usage records, connecting
 * a provider and sending it thousands of attempts, and working off a backlog of pieces. The first
 * works in this process and is compared with bare database writes. The other two drive the real
 * application against scripted providers and judge it by fixed limits. Each cleans up in a finally
 * block, so a failure leaves nothing running for the next.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { setTimeout as sleep } from 'node:timers/promises'
import { localDay } from '../core/dates.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import type { Piece } from '../core/siteRecords.ts'
import { anAttempt } from '../main/models/testing/sampleAttempt.ts'
import type { UsageRecord } from '../main/models/usage/usageRecord.ts'
import { startUsage, stopUsage, usage } from '../main/models/usage/usage.ts'
import { rowOf } from '../main/models/usage/recordedUsageAndCosts.ts'
import {
  addSite,
  endApplications,
  newHome,
  startApplication,
  type Application,
} from '../scenarios/scenarioApplication.ts'
import {
  connectAndActivate,
  KEYS,
  Providers,
  Reply,
  startConnected,
  withProviders,
} from '../scenarios/startConnected.ts'
import { longestWait, median, report, reportWait } from './tools/measure.ts'

/**
 * Must be a multiple of 4, as the attempts are split over four lines. With 5001 each line would
 * run 1251 times, and the 5004 attempts recorded would fail the check on their number.
 */
const ATTEMPTS = 5000

export async function run(): Promise<void> {
  await recording()
  await connecting()
  await backlog()
}

const WAITING = 2000

/** A large site whose pieces all wait to be asked for promises, while the provider is away and when it is back. */
async function backlog(): Promise<void> {
  const providers = await Providers.start()
  const home = newHome()
  const site = largeSite({ pieces: WAITING, length: 20_000, actions: 600, journal: 0 })
  const day = localDay(new Date())
  const pieces = site.pieces.map((piece): Piece => {
    // Without the commitments field a piece counts as not yet asked; an empty list would mean that
    // it was asked and promised nothing.
    const { commitments: _, ...unread } = piece
    const href = join(home, site.site.name, `${piece.id}.txt`)
    return { ...unread, date: `${day}T08:00:00`, href, revision: `${href}|${day}|1|0` }
  })
  addSite(home, { ...site, pieces, lastRound: day })
  let isAway = true
  // The flag is read at each request, so clearing it later changes the answers without a new
  // provider.
  providers.script = () => (isAway ? new Reply(503) : { commitments: [] })
  try {
    const app = await startConnected(providers, 'ollama', { home })
    await app.page.locator('.feed-pieces .row').first().waitFor()
    await sleep(10_000)
    const away = await longestFreeze(app.page, 15_000)
    const asked = providers.work().length
    console.log(`${WAITING} pieces wait; a provider that is away was asked ${asked} times in 25 s`)
    reportFreeze(away)
    isAway = false
    // Clearing the flag tells the application nothing. This makes it send an attempt, which now
    // succeeds.
    await app.ask('testModel')
    const back = await longestFreeze(app.page, 15_000)
    console.log(`then ${providers.work().length - asked} were answered in 15 s`)
    reportFreeze(back)
    // Has to be read before the application quits, and needs the /proc of Linux. The figure is in
    // kB there: 512,000 is printed as 500 MB.
    const status = readFileSync(`/proc/${app.process.pid}/status`, 'utf8')
    console.log(`  the main part takes ${Math.round(Number(/VmRSS:\s*(\d+)/.exec(status)?.[1]) / 1024)} MB`)
    await app.quit()
  } finally {
    await endApplications()
    providers.stop()
  }
}

/**
 * The limit is checked before rounding, so 50.4 ms is printed as 50 and still as OVER.
 */
function reportFreeze(ms: number): void {
  console.log(`  longest freeze of the window ${ms.toFixed(0)} ms, ${ms <= 50 ? 'within' : 'OVER'} the aim of 50 ms`)
}

function longestFreeze(page: Application['page'], duringMs: number): Promise<number> {
  return page.evaluate(async (duration) => {
    let [longest, last] = [0, performance.now()]
    for (const end = last + duration; last < end;) {
      await new Promise((resolve) => setTimeout(resolve))
      longest = Math.max(longest, performance.now() - last)
      last = performance.now()
    }
    return longest
  }, duringMs)
}

/** From the window's request to its answer, on the real application. The provider answers at once, so all of it is ours. */
async function connecting(): Promise<void> {
  const providers = await Providers.start()
  try {
    const app = await startApplication(withProviders(providers))
    await app.page.getByRole('main').waitFor()
    // The times are thrown away. These calls only warm up the way between window and main part, so
    // that the first connection is not charged for it.
    await median(20, () => app.ask('loadSettings'))
    const connect = async (): Promise<void> => {
      const connected = await app.ask('connectModel', KEYS.openai)
      // A refusal may come back quickly, and without this check it would pass for a fast
      // connection.
      if (!connected.ok) throw new Error(connected.error)
    }
    const start = performance.now()
    await connect()
    report('a model connected for the first time', performance.now() - start, 'the allowance', 150, 1)
    report('a model connected again', await median(15, connect), 'the allowance', 150, 1)
    await connectAndActivate(app, providers, 'ollama')
    console.log(`${ATTEMPTS} attempts on the real application, four at a time, then their sum`)
    reportWait(await longestWait(app.page, () => attempting(app)), 100)
    await app.quit()
  } finally {
    await endApplications()
    providers.stop()
  }
}

async function attempting(app: Application): Promise<void> {
  const from = new Date().toISOString()
  await app.page.evaluate(async (each) => {
    const line = async (): Promise<void> => {
      for (let done = 0; done < each; done++) await window.quillbeam?.testModel()
    }
    // Each line waits for its answer before it asks again, so at most four attempts are under way
    // at once.
    await Promise.all([line(), line(), line(), line()])
  }, ATTEMPTS / 4)
  // The end lies a second ahead, so that the attempts that have just ended fall within the period.
  const { total } = await app.ask('usageMonthly', { from, to: new Date(Date.now() + 1000).toISOString() })
  if (total.byOutcome.ok !== ATTEMPTS) throw new Error(`${total.byOutcome.ok} attempts were recorded`)
}

/** Each attempt is written as it leaves and as it ends; the plain writes are the same rows, as safely, unchecked. */
async function recording(): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-bench-'))
  // Each attempt gives two records, first the open one, then the settled one, so 5000 attempts
  // make 10,000 writes. The order matters: the settled row has to be the one that replaces the
  // other.
  const records = Array.from({ length: ATTEMPTS }, () => anAttempt()).flatMap((settled): UsageRecord[] => [
    { ...settled, endedAt: undefined, outcome: 'unknown', usageKnown: false },
    settled,
  ])
  const rows = records.map((record) => Object.values(rowOf(record)!))
  let files = 0
  const newRegister = (): string => {
    const path = join(home, `${files++}.db`)
    startUsage(path)
    return path
  }
  const record = (one: UsageRecord): void => {
    if (!usage().record(one)) throw new Error('An attempt was not recorded')
  }
  try {
    const ours = await median(5, () => {
      newRegister()
      records.forEach(record)
      stopUsage()
    })
    const plain = await median(5, () => {
      // The register is started first and stopped again so that its file already holds the table.
      // Both sides thus pay for a new file in every run.
      const db = new DatabaseSync(newRegister())
      stopUsage()
      db.exec('PRAGMA synchronous = NORMAL; PRAGMA secure_delete = ON')
      // No columns are named, so the values of a row must stand in the order of the table's
      // columns.
      const write = db.prepare(`REPLACE INTO model_usage VALUES (${rows[0]!.map(() => '?').join()})`)
      for (const row of rows) write.run(...row)
      db.close()
    })
    report(`${ATTEMPTS} attempts recorded`, ours, 'plain SQLite writes of the same rows', plain, 2)
  } finally {
    stopUsage()
    rmSync(home, { recursive: true })
  }
}
