import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { format } from 'node:util'
import { failureCode, isOwnCode, isProviderCode, messageOf } from '../../core/failureCodes.ts'

// The log journal: what went wrong, a line each, in one file beside one older generation. Writing it never fails.

type Level = 'info' | 'error'
export type ErrorListener = (source: string, error: unknown, handled: boolean) => void

export const MAX_SIZE = 1024 * 1024

let path: string | null = null
const listeners: ErrorListener[] = []

/** From here on lines are kept. */
export function startJournal(folder: string): string {
  mkdirSync(folder, { recursive: true })
  path = join(folder, 'quillbeam.log')
  logEntry('info', 'main', 'Quillbeam démarre')
  return path
}

/** From here on a failure that nobody caught is a line instead of the end of the process. */
export function journalUncaught(): void {
  process.on('uncaughtException', (error) => uncaught('main', error))
  process.on('unhandledRejection', (error) => uncaught('main:promesse', error))
}

/** Null until the journal has started. */
export function journalPath(): string | null {
  return path
}

export function logEntry(level: Level, source: string, message: string): void {
  if (!path) return
  try {
    runRound(path)
    appendFileSync(path, journalRow(new Date(), level, source, message))
  } catch {
    // A full disk or a removed folder costs the line, not the work of the caller.
  }
}

/** A line that the window asks for. What it gives as its source is one short line, whatever it holds. */
export function logWindowEntry(source: string, message: string): void {
  logEntry('error', `renderer:${oneLine(source).slice(0, 100)}`, String(message))
}

export function journalRow(date: Date, level: Level, source: string, message: string): string {
  return `${date.toISOString()} ${level.padEnd(5)} ${source}: ${oneLine(message).slice(0, 2000)}\n`
}

/** Moves a file that has reached its size to the older generation, and tells whether it did. */
export function runRound(file: string, maxSize = MAX_SIZE): boolean {
  try {
    if (statSync(file).size < maxSize) return false
    renameSync(file, file.replace(/\.log$/, '.1.log'))
    return true
  } catch {
    return false
  }
}

/** The same function, its failures journalled and reported before they reach the caller unchanged. */
export function withJournal<Args extends unknown[], Result>(
  channel: string,
  fn: (...args: Args) => Result | Promise<Result>,
): (...args: Args) => Promise<Result> {
  return async (...args) => {
    try {
      return await fn(...args)
    } catch (error) {
      logEntry('error', channel, errorText(error))
      notify(channel, error, true)
      throw error
    }
  }
}

/** Returns the function that ends the subscription. */
export function onError(listener: ErrorListener): () => void {
  listeners.push(listener)
  let subscribed = true
  return () => {
    if (subscribed) listeners.splice(listeners.indexOf(listener), 1)
    subscribed = false
  }
}

export function notify(source: string, error: unknown, handled: boolean): void {
  for (const listener of [...listeners]) {
    try {
      listener(source, error, handled)
    } catch {
      // The next listener is still told.
    }
  }
}

/** What a journal line may say of a failure whose message could quote a provider or the user. */
export function journalCode(message?: string | null): string {
  const text = (message ?? '').trim()
  if (isOwnCode(text)) return text
  const refusal = /^(model_upstream_\d{3})(?::([a-z\d_]+))?$/.exec(text)
  if (!refusal) return failureCode(text)
  const [, status = '', name] = refusal
  return name && isProviderCode(name) ? `${status}:${name}` : status
}

/** Our own failures are codes. Of any other message only its class is kept. */
export function codeOf(error: unknown): string {
  const message = messageOf(error)
  return /^[a-z]+_[\w:*]+$/.test(message) ? message : journalCode(message)
}

function uncaught(source: string, error: unknown): void {
  logEntry('error', source, errorText(error))
  notify(source, error, false)
}

function errorText(error: unknown): string {
  return error instanceof Error ? error.stack || error.message : format('%s', error)
}

function oneLine(text: string): string {
  return String(text).replace(/\s+/g, ' ').trim()
}
