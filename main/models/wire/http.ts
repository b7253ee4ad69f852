import type { LookupAddress } from 'node:dns'
import http from 'node:http'
import https from 'node:https'
import type { LookupFunction } from 'node:net'
import tls from 'node:tls'
import { isLoopback } from '../../../core/places.ts'
import { aborted, networkFailure, notJson, timedOut } from './failures.ts'

// One request to a provider. It is not the runtime's `fetch`, which gives up after 300 s, when an office computer is
// still writing, and quotes a malformed key in its error. No redirection is ever followed.

export interface Request {
  method: 'GET' | 'POST'
  headers: Record<string, string>
  body?: string | Uint8Array
  limitMs: number
  signal?: AbortSignal
}

export interface Answer {
  status: number
  retryAfter?: string
  /** Throws what kept the body from being read. */
  json(): unknown
}

/** Far more than any model writes; a server that never stops must not fill the memory. */
const LARGEST_ANSWER = 64 * 1024 * 1024

const UNKNOWN_ISSUER = /SELF_SIGNED_CERT|UNABLE_TO_GET_ISSUER_CERT|UNABLE_TO_VERIFY_LEAF_SIGNATURE/

/** Rejects when no answer came. */
export async function send(address: string, request: Request): Promise<Answer> {
  const started = performance.now()
  try {
    return await sendOnce(address, request)
  } catch (failure) {
    if (!UNKNOWN_ISSUER.test((failure as Error).message)) throw failure
    // The handshake failed, so nothing has left yet.
    trustSystemCertificates()
    return sendOnce(address, { ...request, limitMs: request.limitMs - (performance.now() - started) })
  }
}

export function isSuccess({ status }: Answer): boolean {
  return status >= 200 && status < 300
}

export function isRedirect({ status }: Answer): boolean {
  return status >= 300 && status < 400
}

function sendOnce(address: string, { method, headers, body, limitMs, signal }: Request): Promise<Answer> {
  if (signal?.aborted) return Promise.reject(aborted())
  const { promise, resolve, reject } = Promise.withResolvers<Answer>()
  let outgoing: http.ClientRequest | undefined
  let head: Omit<Answer, 'json'> | undefined
  // The limit ends the wait by itself: behind a mute proxy a destroyed request reports nothing for a long time.
  const fail = (failure: Error): void => {
    if (head) resolve({ ...head, json: () => raise(failure) })
    else reject(failure)
  }
  const timer = setTimeout(() => fail(timedOut()), limitMs)
  const abort = (): void => fail(aborted())
  signal?.addEventListener('abort', abort)

  function read(incoming: http.IncomingMessage): void {
    const answered = { status: incoming.statusCode ?? 0, retryAfter: incoming.headers['retry-after'] }
    head = answered
    const chunks: Buffer[] = []
    let size = 0
    incoming.on('error', (error) => fail(networkFailure(error)))
    incoming.on('end', () => resolve({ ...answered, json: () => parse(Buffer.concat(chunks)) }))
    incoming.on('data', (chunk: Buffer) => {
      size += chunk.length
      if (size > LARGEST_ANSWER) fail(notJson())
      else chunks.push(chunk)
    })
  }

  try {
    const url = new URL(address)
    const options = { method, headers: { accept: 'application/json', 'user-agent': 'Quillbeam', ...headers } }
    outgoing = (url.protocol === 'https:' ? https : http).request(url, { ...options, agent: agentFor(url) }, read)
    // An office's router forgets a line that stays silent for minutes.
    outgoing.setSocketKeepAlive(true, 30_000)
    outgoing.on('error', (error) => fail(networkFailure(error))).end(body)
  } catch (error) {
    fail(networkFailure(error))
  }
  return promise.finally(() => {
    clearTimeout(timer)
    signal?.removeEventListener('abort', abort)
    outgoing?.destroy()
  })
}

/** Every request has a line of its own: one that was kept may be cut just as a paid request goes out on it. */
function agentFor(url: URL): http.Agent {
  const local = isLoopback(url.href, url.href) && { lookup: thisMachine, autoSelectFamily: true }
  if (url.protocol !== 'https:') return new http.Agent(local || {})
  return new https.Agent(local || { proxyEnv: process.env })
}

const LOOPBACK: LookupAddress[] = [
  { address: '127.0.0.1', family: 4 },
  { address: '::1', family: 6 },
]

/** No name server gets to say where "something.localhost" is. */
const thisMachine: LookupFunction = (_name, _options, answer) => process.nextTick(answer, null, LOOPBACK)

let trustsSystem = false

/** An office may sign its traffic with a certificate of its own. Reading them all takes 0.1 s, which others are spared. */
function trustSystemCertificates(): void {
  if (trustsSystem) return
  trustsSystem = true
  tls.setDefaultCACertificates([...tls.getCACertificates('default'), ...tls.getCACertificates('system')])
}

function parse(bytes: Buffer): unknown {
  try {
    return JSON.parse(new TextDecoder().decode(bytes))
  } catch {
    // The parser's own message quotes the body, and a body may quote the key.
    throw notJson()
  }
}

function raise(failure: Error): never {
  throw failure
}
