import type { ChildProcess } from 'node:child_process'
import { join } from 'node:path'
import { failureOf } from '../../core/failureCodes.ts'
import type { PageImage } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/siteRecords.ts'
import type { IndexerDiagnostic, IndexerReply, IndexerResults, IndexerTask } from '../../indexer/indexerTasks.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { telemetry } from '../telemetry/startTelemetry.ts'

const PROGRAM = join(import.meta.dirname, '../../indexer/indexer.ts')

const MAX_IN_FLIGHT = 4
/** Well over what the process allows its own readers. One that is silent for so long hangs itself. */
const SILENT_MS = 5 * 60_000
/** Only by its end does a process give back all the memory that it took. */
const IDLE_MS = 45_000

interface Asked {
  resolve(result: unknown): void
  reject(error: Error): void
}

/** The main part's client of the process that reads files. It starts with the first request, and anew when it has ended. */
class Index {
  private proc: ChildProcess | null = null
  private seq = 0
  private inFlight = 0
  private idle: NodeJS.Timeout | undefined
  private readonly pending = new Map<number, Asked>()
  /** Requests that wait for one of the places in flight. */
  private readonly waiting: (() => void)[] = []

  read(path: string, language: Language): Promise<IndexerResults['read']> {
    return this.ask({ type: 'read', path, language })
  }

  list(dir: string): Promise<IndexerResults['list']> {
    return this.ask({ type: 'list', dir })
  }

  pages(path: string, maxPages?: number): Promise<IndexerResults['pages']> {
    return this.ask({ type: 'pages', path, ...(maxPages && { maxPages }) })
  }

  pagesForModel(path: string): Promise<IndexerResults['pages']> {
    return this.ask({ type: 'pages', path, forModel: true })
  }

  ocr(images: PageImage[], cache: string, language: Language, langPath?: string): Promise<IndexerResults['ocr']> {
    return this.ask({ type: 'ocr', images, cache, language, ...(langPath && { langPath }) })
  }

  /** Ends the process; what it was asked fails with "indexer_stopped". */
  stop(): void {
    const { proc } = this
    if (proc) this.forget(proc)
    proc?.kill('SIGKILL')
  }

  private async ask<Task extends IndexerTask>(task: Task): Promise<IndexerResults[Task['type']]> {
    clearTimeout(this.idle)
    if (this.inFlight < MAX_IN_FLIGHT) this.inFlight++
    else await new Promise<void>((resolve) => this.waiting.push(resolve))
    try {
      return (await this.post(task)) as IndexerResults[Task['type']]
    } finally {
      const next = this.waiting.shift()
      if (next) next()
      else if (--this.inFlight === 0) this.idle = setTimeout(() => this.stop(), IDLE_MS).unref()
    }
  }

  private async post(task: IndexerTask): Promise<unknown> {
    const id = ++this.seq
    const proc = (this.proc ??= this.start())
    const silent = task.type === 'read' ? setTimeout(() => this.giveUp(id), SILENT_MS) : undefined
    try {
      return await new Promise((resolve, reject) => {
        this.pending.set(id, { resolve, reject })
        proc.send({ id, ...task }, (error) => error && this.forget(proc))
      })
    } finally {
      clearTimeout(silent)
    }
  }

  private start(): ChildProcess {
    const proc = shell().service('quillbeam-indexer', PROGRAM)
    proc.on('message', (message: IndexerReply | IndexerDiagnostic) => {
      if ('type' in message) tell(message)
      else if (message.ok) this.take(message.id)?.resolve(message.result)
      else this.take(message.id)?.reject(new Error(message.error))
    })
    // All that the process still said has been heard by then.
    proc.on('disconnect', () => this.forget(proc))
    proc.on('error', () => this.forget(proc))
    return proc
  }

  private take(id: number): Asked | undefined {
    const asked = this.pending.get(id)
    this.pending.delete(id)
    return asked
  }

  private giveUp(id: number): void {
    this.take(id)?.reject(failureOf('reading_timeout'))
    this.stop()
  }

  /** The end of an earlier process changes nothing for the one that runs by now. */
  private forget(proc: ChildProcess): void {
    if (this.proc !== proc) return
    this.proc = null
    const lost = [...this.pending.values()]
    this.pending.clear()
    for (const { reject } of lost) reject(failureOf('indexer_stopped'))
  }
}

export const indexer = new Index()

function tell({ name, message, stack, handled }: IndexerDiagnostic): void {
  logEntry('error', 'indexer', stack ?? message)
  const type = handled ? 'generic' : 'onuncaughtexception'
  telemetry().captureError('utility', { name, message, ...(stack && { stack }) }, { handled, type })
}
