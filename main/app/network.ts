import http, { type IncomingMessage } from 'node:http'
import https from 'node:https'
import { Readable } from 'node:stream'
import tls from 'node:tls'
import { isLoopback } from '../../core/models/modelsOnThisMachine.ts'

// The one way out to the network. It never follows a redirection, sets no time limit of its own, goes through the
// office's proxy and trusts its certificates; what is meant for this machine reaches no proxy and no name server.

interface Outgoing {
  method?: string
  headers?: Record<string, string>
  /** Pieces leave one after the other, as the line takes them. */
  body?: string | Uint8Array | Uint8Array[]
  /** Ends the request, and the reading of its answer, with the signal's reason. */
  signal: AbortSignal
  /** Hears that the last byte has left: from then on the other side may have done what it was asked. */
  onLeft?: () => void
}

export interface Incoming {
  status: number
  headers: IncomingMessage['headers']
  /** Reads the body to its end; `onBytes` hears of each piece. */
  bytes(onBytes?: () => void): Promise<Buffer>
  /** For a body that may be too large to hold. */
  pieces(): AsyncIterable<Buffer>
  /** For a body that nobody will read. */
  discard(): void
}

/** Ends when the head of the answer has come. Without an answer it fails with "fetch failed" and the system's cause. */
export async function exchange(address: string | URL, outgoing: Outgoing): Promise<Incoming> {
  try {
    return await ask(address, outgoing)
  } catch (failure) {
    if (!UNKNOWN_ISSUER.test(String((failure as { code?: unknown } | null)?.code))) throw failure
    // The handshake failed, so nothing has left yet.
    trustSystemCertificates()
    return ask(address, outgoing)
  }
}

const UNKNOWN_ISSUER = /SELF_SIGNED_CERT|UNABLE_TO_GET_ISSUER_CERT|UNABLE_TO_VERIFY_LEAF_SIGNATURE/

async function ask(address: string | URL, outgoing: Outgoing): Promise<Incoming> {
  const { method = 'GET', headers, body, signal, onLeft } = outgoing
  const url = new URL(address)
  signal.throwIfAborted()
  const request = (url.protocol === 'https:' ? https : http).request(url, { method, headers, agent: agentFor(url) })
  // Behind a mute proxy a destroyed request reports nothing for seconds: the signal itself ends every wait.
  const failed = Promise.withResolvers<never>()
  const abort = (): void => {
    failed.reject(signal.reason)
    request.destroy()
  }
  failed.promise.catch(() => {})
  signal.addEventListener('abort', abort)
  request.on('close', () => signal.removeEventListener('abort', abort))
  request.on('error', (cause) => failed.reject(unanswered(cause)))
  if (onLeft) request.on('finish', onLeft)
  const head = new Promise<IncomingMessage>((resolve) => request.on('response', resolve))
  if (Array.isArray(body)) {
    request.setHeader(
      'content-length',
      body.reduce((sum, piece) => sum + piece.length, 0),
    )
    Readable.from(body).pipe(request)
  } else request.end(body)
  const response = await Promise.race([failed.promise, head])
  return {
    status: response.statusCode ?? 0,
    headers: response.headers,
    bytes: (onBytes) => Promise.race([failed.promise, readBody(response, onBytes)]),
    async *pieces() {
      try {
        yield* response
      } catch (cause) {
        throw signal.aborted ? signal.reason : unanswered(cause)
      }
    },
    discard: () => void request.destroy(),
  }
}

async function readBody(response: IncomingMessage, onBytes?: () => void): Promise<Buffer> {
  const pieces: Buffer[] = []
  try {
    for await (const piece of response) {
      pieces.push(piece as Buffer)
      onBytes?.()
    }
  } catch (cause) {
    throw unanswered(cause)
  }
  return Buffer.concat(pieces)
}

function unanswered(cause: unknown): Error {
  return Object.assign(new Error('fetch failed', { cause }), { code: (cause as { code?: string }).code })
}

const LOOPBACK = [
  { address: '127.0.0.1', family: 4 },
  { address: '::1', family: 6 },
]

const agents = new Map<string, http.Agent>()

function agentFor({ protocol, href }: URL): http.Agent {
  const secure = protocol === 'https:'
  const here = isLoopback(href, href)
  const key = `${secure} ${here}`
  const known = agents.get(key)
  if (known) return known
  const agent = new (secure ? https : http).Agent({
    keepAlive: true,
    // Of idle connections, and of the way through a proxy. An answer may take as long as it needs.
    timeout: 30_000,
    // Each address of a host but the last gets this long to answer. The usual 250 ms fail on a site's mobile line.
    autoSelectFamilyAttemptTimeout: 2500,
    ...(here
      ? { autoSelectFamily: true, lookup: (_name, _options, found) => found(null, LOOPBACK) }
      : secure && { proxyEnv: process.env }),
  })
  agents.set(key, agent)
  return agent
}

let trusted = false

/** Reading them stops everything for 0.1 s, so it waits until a certificate shows that this office needs them. */
function trustSystemCertificates(): void {
  if (trusted) return
  trusted = true
  tls.setDefaultCACertificates([...tls.getCACertificates('default'), ...tls.getCACertificates('system')])
}
