import type { Treatment } from '../../core/models/treatments.ts'
import { codeOf, logEntry } from '../app/log.ts'
import type { ModelConfig } from './askProvider.ts'
import { endOf, FIRST_WAIT_MS, LONGEST_WAIT_MS, MOST_FAILURES } from './retryLater.ts'
import type { UsageRecord } from './usage/usageRecord.ts'

// Whose turn it is on a connection. What the user waits for is asked at once. What is read in the background begins only
// while nothing of that runs, and when the connection fails, all of it waits: nothing is given up because a provider was
// away, and nobody's allowance is fought over.

/** What came of a piece: an answer, null for none that can be used, or "pending": it has to be asked about again. */
export type Asked<Answer> = Answer | null | 'pending'

/** Nobody waits for the work of these. */
const IN_THE_BACKGROUND: readonly Treatment[] = ['commitment_extraction', 'document_reading']

export function isBackground(treatment: Treatment): boolean {
  return IN_THE_BACKGROUND.includes(treatment)
}

/** Some accounts take one request a second, and a recording that is refused is not sent again. */
const GAP_MS = 1000

/** The turns on one connection. */
export class Turns {
  #awaited = 0
  #running = 0
  #queue: (() => void)[] = []
  #wait: NodeJS.Timeout | undefined
  #waitMs = 0
  /** After a wait a single call tells whether the others may follow. */
  #trying = false
  /** After a 429 one call follows the other. */
  #single = false
  /** When the last request left. */
  #sentAt = 0
  #answers = 0
  readonly #failures = new Map<string, { times: number; answers: number }>()
  readonly #told = new Map<string, number>()

  get isWaiting(): boolean {
    return this.#wait !== undefined
  }

  /** Runs what the user waits for. When it succeeds, the connection is in order. */
  async first<Result>(work: () => Promise<Result>): Promise<Result> {
    this.#awaited++
    try {
      const gap = this.#single ? this.#sentAt + GAP_MS - Date.now() : 0
      if (gap > 0) await new Promise((resolve) => setTimeout(resolve, gap))
      const result = await work()
      this.goOn()
      return result
    } finally {
      this.#awaited--
      this.#next()
    }
  }

  /** Asks about one piece when its turn comes, unless the connection waits. Fails with what is no model's doing. */
  async ask<Answer>(piece: string, work: () => Promise<Answer>): Promise<Asked<Answer>> {
    while (!this.isWaiting && !this.#isFree()) await new Promise<void>((resolve) => this.#queue.push(resolve))
    if (this.isWaiting) return 'pending'
    this.#running++
    try {
      const answer = await work()
      this.#answered(piece)
      return answer
    } catch (failure) {
      return this.#failed(piece, failure)
    } finally {
      this.#running--
      this.#next()
    }
  }

  /** Hears of each request as it leaves, and again with what it ended in. */
  note({ endedAt, errorCode }: Pick<UsageRecord, 'endedAt' | 'errorCode'>): void {
    if (!endedAt) this.#sentAt = Date.now()
    if (errorCode === 'rate_limit') this.#single = true
  }

  /** The connection, its key or its models are no longer what failed. */
  beginAgain(): void {
    this.#single = false
    this.#failures.clear()
    this.#told.clear()
    this.goOn()
  }

  /** Ends a wait. */
  goOn(): void {
    this.#waitMs = 0
    this.#trying = false
    if (this.#wait) this.#endWait()
  }

  /** Journals a failure, once an hour: it would be the same line for each of thousands of pieces. */
  tell(failure: unknown): void {
    const code = codeOf(failure)
    if (Date.now() - (this.#told.get(code) ?? 0) < LONGEST_WAIT_MS) return
    this.#told.set(code, Date.now())
    logEntry('error', 'modèle', code)
  }

  #isFree(): boolean {
    return this.#awaited === 0 && (this.#running === 0 || !(this.#single || this.#trying))
  }

  #next(): void {
    for (const resume of this.#queue.splice(0)) resume()
  }

  #answered(piece: string): void {
    this.#answers++
    this.#failures.delete(piece)
    this.#waitMs = 0
    this.#trying = false
  }

  #failed(piece: string, failure: unknown): null | 'pending' {
    const end = endOf(failure)
    if (end === 'other') throw failure
    if (end === 'unusable') this.#answered(piece)
    this.tell(failure)
    if (end === 'unusable') return null
    if (!this.isWaiting) this.#begin()
    return this.#isToBlame(piece) ? null : 'pending'
  }

  #isToBlame(piece: string): boolean {
    const { times, answers } = this.#failures.get(piece) ?? { times: 0, answers: -1 }
    if (answers === this.#answers) return false
    this.#failures.set(piece, { times: times + 1, answers: this.#answers })
    return times + 1 >= MOST_FAILURES && this.#failures.delete(piece)
  }

  #begin(): void {
    this.#waitMs = Math.min(this.#waitMs * 2 || FIRST_WAIT_MS, LONGEST_WAIT_MS)
    this.#wait = setTimeout(() => {
      this.#trying = true
      this.#endWait()
    }, this.#waitMs).unref()
    this.#next()
  }

  #endWait(): void {
    clearTimeout(this.#wait)
    this.#wait = undefined
    announce()
  }
}

const connections = new Map<string, Turns>()

export function turnsOn({ kind, endpoint = '', key = '' }: Omit<ModelConfig, 'model'>): Turns {
  const connection = JSON.stringify([kind, endpoint, key])
  const turns = connections.get(connection) ?? new Turns()
  connections.set(connection, turns)
  return turns
}

/** What had to wait is tried again with the connections as they are now. */
export function connectionsChanged(): void {
  for (const turns of connections.values()) turns.beginAgain()
  announce()
}

let change = Promise.withResolvers<void>()

function announce(): void {
  change.resolve()
  change = Promise.withResolvers()
}

/** Settles when a wait has ended or a connection has changed, and now and then without a reason. */
export async function somethingChanges(atMostMs: number): Promise<void> {
  let timer: NodeJS.Timeout | undefined
  const passed = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, atMostMs).unref()
  })
  await Promise.race([change.promise, passed]).finally(() => clearTimeout(timer))
}
