/*
 * Posts queued events in batches and decides what becomes of them. flush drops the rows that the
 * user no longer agrees to, sends the pending ones through sendBatch, and then either acknowledges
 * them or leaves them queued behind a growing delay. withdraw aborts a batch in flight, and
 * scheduleFlush gathers many requests under one timer.
 */
import type { Settings } from '../../core/settings.ts'
import { logEntry } from '../app/log.ts'
import { exchange } from '../app/network.ts'
import { consented } from './telemetryConsent.ts'
import type { EventQueue, EventRow } from './unsentEvents.ts'

export interface Destination {
  host: string
  key: string
}

type BatchEvent = Pick<EventRow, 'event' | 'uuid' | 'timestamp' | 'properties'> & { distinct_id: string }
type BatchResult = { ok: true } | { ok: false; retry: boolean; status?: number; reason: string }

/** Sends what waits in the queue, as far as the user still agrees to it. */
export class BatchSender {
  readonly configured: boolean
  lastSentAt: string | null = null
  lastError: string | null = null
  private readonly queue: EventQueue
  private readonly destination: Destination
  /**
   * Asked at each flush, so a changed setting or consent generation counts from the next batch on.
   */
  private readonly now: () => { settings: Settings; generation: number }
  private backoff = { attempt: 0, nextAt: 0 }
  /**
   * Set before the first await and cleared once the answer is in; a flush that finds it set
   * returns, so one sender has one batch under way.
   */
  private underWay: AbortController | null = null
  private timer: NodeJS.Timeout | undefined

  constructor(queue: EventQueue, destination: Destination, now: BatchSender['now']) {
    this.queue = queue
    this.destination = destination
    this.now = now
    this.configured = Boolean(destination.host && destination.key)
  }

  async flush(): Promise<void> {
    if (this.underWay || !this.configured || this.queue.size() === 0) return
    const { settings, generation } = this.now()
    // Comes before the backoff check, so events without consent leave the queue even while sending
    // has to wait. The predicate tells which rows stay.
    this.queue.purge((row) => row.consent === generation && consented(row.purpose, settings))
    const rows = this.queue.pending()
    const distinct_id = settings.telemetryInstallId
    if (Date.now() < this.backoff.nextAt || rows.length === 0 || !distinct_id) return
    const { signal } = (this.underWay = new AbortController())
    const batch = rows.map(({ event, uuid, timestamp, properties }) => {
      return { event, uuid, timestamp, distinct_id, properties }
    })
    const result = await sendBatch(this.destination.host, this.destination.key, batch, signal)
    this.underWay = null
    // A withdrawn batch is neither acknowledged nor counted as a failure; the rows still queued
    // get another flush two seconds later.
    if (signal.aborted) return this.scheduleFlush()
    this.lastError = result.ok ? null : result.reason
    if (!result.ok && result.retry) {
      const attempt = this.backoff.attempt + 1
      this.backoff = { attempt, nextAt: Date.now() + nextDelay(attempt) }
      return
    }
    // Reached after success and after a final refusal such as 400. Both take the rows off the
    // queue, so that a refused batch does not hold up the events behind it.
    this.queue.ack(rows.map(({ uuid }) => uuid))
    this.backoff = { attempt: 0, nextAt: 0 }
    if (result.ok) this.lastSentAt = new Date().toISOString()
    else logEntry('error', 'telemetry', `dropped ${rows.length} events: ${result.reason}`)
    if (this.queue.size() > 0) this.scheduleFlush(1000)
  }

  /** Ends the batch that is under way: the user no longer agrees to all that it holds. */
  withdraw(): void {
    this.underWay?.abort()
  }

  scheduleFlush(delay = 2000): void {
    // A timer already set stays, so many calls in a row lead to one flush. With unref it does not
    // keep the process alive.
    this.timer ??= setTimeout(() => {
      this.timer = undefined
      void this.flush()
    }, delay).unref()
  }

  cancelFlush(): void {
    clearTimeout(this.timer)
  }
}

/**
 * Turns a failed exchange into a result instead of a rejection, so that flush gets on to clearing
 * underWay.
 */
async function sendBatch(
  host: string,
  key: string,
  batch: BatchEvent[],
  withdrawn?: AbortSignal,
  timeout = 10_000,
): Promise<BatchResult> {
  if (batch.length === 0) return { ok: true }
  const late = AbortSignal.timeout(timeout)
  const signal = withdrawn ? AbortSignal.any([withdrawn, late]) : late
  try {
    const { status, discard } = await exchange(`${host.replace(/\/+$/, '')}/batch/`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ api_key: key, historical_migration: false, batch }),
      signal,
    })
    discard()
    if (status >= 200 && status < 300) return { ok: true }
    // 408, 429 and 5xx are worth another try; any other status outside 2xx, a redirect included,
    // is final.
    return { ok: false, retry: status === 408 || status === 429 || status >= 500, status, reason: `http_${status}` }
  } catch {
    return { ok: false, retry: true, reason: late.aborted ? 'timeout' : 'network' }
  }
}

/** A minute, doubled at each failure up to an hour; a quarter more or less, so that not all machines come back at once. */
export function nextDelay(attempt: number): number {
  // Attempt 3 gives 2 ** 2 = 4 minutes, which the next line spreads over 3 to 5. Attempt 7 gives
  // 64, cut to 60.
  const minutes = Math.min(2 ** Math.min(Math.max(attempt - 1, 0), 6), 60)
  return Math.round(minutes * 60_000 * (0.75 + Math.random() / 2))
}
