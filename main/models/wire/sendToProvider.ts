import { exchange } from '../../app/network.ts'
import { aborted, networkFailure, timedOut, unreadable } from './providerFailures.ts'

// One request to a provider, within its time limit, and with failures that quote nothing.

export interface Request {
  method: 'GET' | 'POST'
  headers: Record<string, string>
  body?: string | Uint8Array[]
  limitMs: number
  signal?: AbortSignal
}

export interface Answer {
  status: number
  retryAfter?: string
  /** Throws what kept the body from being read. */
  json(): unknown
}

// Every request has a line of its own: one that was kept may be cut just as a paid request goes out on it.
const HEADERS = { accept: 'application/json', 'user-agent': 'Quillbeam', connection: 'close' }

/** Rejects when no answer came. */
export async function send(address: string, { limitMs, signal: wanted, ...request }: Request): Promise<Answer> {
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(), limitMs)
  const signal = wanted ? AbortSignal.any([wanted, limit.signal]) : limit.signal
  const ours = (cause: unknown): Error =>
    wanted?.aborted ? aborted() : limit.signal.aborted ? timedOut() : networkFailure(cause)
  try {
    const incoming = await exchange(address, { ...request, headers: { ...HEADERS, ...request.headers }, signal })
    const head = { status: incoming.status, retryAfter: incoming.headers['retry-after'] }
    const body = await incoming.bytes().catch(ours)
    return { ...head, json: () => parse(body) }
  } catch (cause) {
    throw ours(cause)
  } finally {
    clearTimeout(timer)
  }
}

export function isSuccess({ status }: Answer): boolean {
  return status >= 200 && status < 300
}

export function isRedirect({ status }: Answer): boolean {
  return status >= 300 && status < 400
}

function parse(body: Buffer | Error): unknown {
  if (body instanceof Error) throw body
  try {
    return JSON.parse(new TextDecoder().decode(body))
  } catch {
    // The parser's own message quotes the body, and a body may quote the key.
    throw unreadable()
  }
}
