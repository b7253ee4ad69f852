// Threads that do the work on foreign files. One that hangs or dies costs its own task; a fresh one takes its place.

import { Worker } from 'node:worker_threads'
import { room, MEMORY_MB } from './memoryLimit.ts'

/** What a thread can be asked, by name: each task takes one argument. */
export type Tasks = Record<string, (argument: never) => unknown>

export type ThreadReply = { ok: true; result: unknown } | { ok: false; error: string }

interface ThreadOptions {
  /** Tasks beyond this many wait for a thread. */
  most: number
  /** A task that takes longer is given up. */
  seconds: number
  /** A thread that holds more after its task makes way for a fresh one: the libraries' memory never shrinks. */
  keptMegabytes: number
  workerData?: unknown
}

const MEMORY_CHECK_MS = 200
const IDLE_MS = 10_000

interface Thread {
  worker: Worker
  /** Takes the answer to its task, or the reason why there will be none. */
  settle?: (reply: ThreadReply) => void
  idleTimer?: NodeJS.Timeout
}

const pools: { dismissIdle(): void }[] = []

export class Threads<T extends Tasks> {
  readonly #script: URL
  readonly #options: ThreadOptions
  readonly #idle: Thread[] = []
  readonly #waiting: (() => void)[] = []
  #busy = 0

  constructor(script: URL, options: ThreadOptions) {
    this.#script = script
    this.#options = options
    pools.push(this)
  }

  /** How many tasks would start at once. */
  get free(): number {
    return this.#options.most - this.#busy
  }

  async run<Name extends keyof T & string>(
    task: Name,
    argument: Parameters<T[Name]>[0],
  ): Promise<Awaited<ReturnType<T[Name]>>> {
    if (this.free > 0) this.#busy++
    else await new Promise<void>((resolve) => this.#waiting.push(resolve))
    try {
      const reply = await room.run(() => this.#ask(this.#idle.pop() ?? this.#start(), { task, argument }))
      if (!reply.ok) throw new Error(reply.error)
      return reply.result as Awaited<ReturnType<T[Name]>>
    } finally {
      const next = this.#waiting.shift()
      if (next) next()
      else this.#busy--
    }
  }

  dismissIdle(): void {
    for (const thread of [...this.#idle]) this.#end(thread, 'idle')
  }

  #start(): Thread {
    const worker = new Worker(this.#script, {
      workerData: this.#options.workerData,
      resourceLimits: { maxOldGenerationSizeMb: 2 * MEMORY_MB, maxYoungGenerationSizeMb: 24 },
    })
    const thread: Thread = { worker }
    worker.on('message', (reply: ThreadReply & { held: number }) => {
      // An answer may still come from a thread that was given up.
      if (!thread.settle) return
      thread.settle(reply)
      if (reply.held > this.#options.keptMegabytes * 1024 * 1024) this.#end(thread, 'full')
      else this.#rest(thread)
    })
    worker.on('error', (error) => this.#end(thread, error.message))
    worker.on('exit', () => this.#end(thread, 'reader_stopped'))
    return thread
  }

  #ask(thread: Thread, message: { task: string; argument: unknown }): Promise<ThreadReply> {
    clearTimeout(thread.idleTimer)
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.#end(thread, 'reading_timeout'), this.#options.seconds * 1000)
      const watch = setInterval(() => void this.#checkMemory(thread), MEMORY_CHECK_MS)
      thread.settle = (reply) => {
        clearTimeout(timer)
        clearInterval(watch)
        resolve(reply)
      }
      thread.worker.postMessage(message)
    })
  }

  async #checkMemory(thread: Thread): Promise<void> {
    const { settle } = thread
    if (room.isCrowded) for (const pool of pools) pool.dismissIdle()
    const used = await thread.worker.getHeapStatistics().then(
      (heap) => heap.used_heap_size,
      () => 0,
    )
    if (used > MEMORY_MB * 1024 * 1024 && thread.settle === settle) this.#end(thread, 'reading_memory')
  }

  /** Keeps a thread for the next task, though not for ever. */
  #rest(thread: Thread): void {
    thread.settle = undefined
    thread.idleTimer = setTimeout(() => this.#end(thread, 'idle'), IDLE_MS)
    this.#idle.push(thread)
  }

  #end(thread: Thread, reason: string): void {
    clearTimeout(thread.idleTimer)
    const place = this.#idle.indexOf(thread)
    if (place >= 0) this.#idle.splice(place, 1)
    thread.settle?.({ ok: false, error: reason })
    thread.settle = undefined
    void thread.worker.terminate()
  }
}
