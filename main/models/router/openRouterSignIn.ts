import { createHash, randomBytes, timingSafeEqual } from 'node:crypto'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { recordOf, textOf } from '../../../core/json.ts'
import { DEFAULT_BASE } from '../../../core/models/providers.ts'
import { refusal, type Refusal } from '../../../core/models/routeTreatments.ts'
import { isSuccess, send } from '../wire/sendToProvider.ts'
import { callbackPage, type CallbackPage } from './afterSignInPage.ts'

// The user signs in to the router in their browser, which comes back to this machine with a code. The code is worth a
// key only together with the verifier, which never left this process (RFC 7636).

const AUTH_URL = new URL('/auth', DEFAULT_BASE.openrouter).href
const EXCHANGE_URL = `${DEFAULT_BASE.openrouter}/v1/auth/keys`
const WINDOW_MS = 5 * 60 * 1000
const EXCHANGE_MS = 30_000
const HERE = '127.0.0.1'

type SignInResult = { ok: true; key: string } | Refusal

interface SignInPorts {
  openBrowser(address: string): Promise<void>
  /** Asked when the browser comes back. */
  allowed?(): boolean
}

interface SignIn {
  done: Promise<SignInResult>
  cancel: () => void
}

export function signInWithOpenRouter(ports: SignInPorts): SignIn {
  const verifier = randomBytes(32).toString('base64url')
  const state = randomBytes(16).toString('base64url')
  const { promise: done, resolve } = Promise.withResolvers<SignInResult>()
  const ended = new AbortController()
  let consumed = false
  let sawWrongState = false

  const server = createServer(answer)
  const timer = setTimeout(() => settle(refusal(sawWrongState ? 'etat_inattendu' : 'delai_depasse')), WINDOW_MS)
  const cancel = (): void => settle(refusal('annule'))

  function settle(result: SignInResult): void {
    clearTimeout(timer)
    ended.abort()
    server.closeAllConnections()
    resolve(result)
  }

  function answer(request: IncomingMessage, response: ServerResponse): void {
    if (request.method !== 'GET') return void response.writeHead(405, { allow: 'GET' }).end()
    const show = (status: number, page: CallbackPage): void =>
      void response.writeHead(status, { 'content-type': 'text/html; charset=utf-8' }).end(callbackPage(page))
    // Settling cuts every line, so the browser gets its page first.
    const shown = new Promise((end) => response.on('close', end))
    const callback = readCallback(request.url ?? '', state)
    if (consumed) return callback.ok ? show(200, 'already') : show(400, 'unknown')
    if (!callback.ok && callback.code !== 'sans_code') {
      sawWrongState ||= callback.code === 'etat_inattendu'
      return show(400, 'unknown')
    }
    consumed = true
    clearTimeout(timer)
    let result: SignInResult | Promise<SignInResult>
    if (!callback.ok) {
      show(400, 'noAuth')
      result = callback
    } else if (ports.allowed?.() === false) {
      show(200, 'localOnly')
      result = refusal('traitement_local_uniquement')
    } else {
      show(200, 'done')
      result = exchangeCode(callback.code, verifier, ended.signal)
    }
    void shown.then(() => result).then(settle)
  }

  server.on('error', cancel)
  server.listen({ host: HERE, port: 0, signal: ended.signal }, () => {
    if (ended.signal.aborted) return
    const callback = `http://${HERE}:${(server.address() as AddressInfo).port}/callback?state=${state}`
    Promise.resolve(authorizeUrl(callback, verifier))
      .then((address) => ports.openBrowser(address))
      // Some openers end only with the browser, and not always well: by then the user may be back.
      .catch(() => consumed || cancel())
  })
  return { done, cancel }
}

function authorizeUrl(callback: string, verifier: string): string {
  const query = new URLSearchParams({
    callback_url: callback,
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
    code_challenge_method: 'S256',
    // The key's name in the user's account.
    key_label: 'Quillbeam',
  })
  return `${AUTH_URL}?${query}`
}

function readCallback(target: string, state: string): { ok: true; code: string } | Refusal {
  const address = URL.parse(target, `http://${HERE}`)
  if (address?.pathname !== '/callback') return refusal('hors_sujet')
  if (!sameState(address.searchParams.get('state') ?? '', state)) return refusal('etat_inattendu')
  const code = address.searchParams.get('code')
  return code ? { ok: true, code } : refusal('sans_code')
}

function sameState(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)]
  return a.length === b.length && timingSafeEqual(a, b)
}

async function exchangeCode(code: string, verifier: string, signal: AbortSignal): Promise<SignInResult> {
  const body = JSON.stringify({ code, code_verifier: verifier, code_challenge_method: 'S256' })
  const headers = { 'content-type': 'application/json' }
  try {
    const answer = await send(EXCHANGE_URL, { method: 'POST', headers, body, limitMs: EXCHANGE_MS, signal })
    const key = isSuccess(answer) && textOf(recordOf(answer.json()).key)
    return key ? { ok: true, key } : refusal('echange_refuse')
  } catch {
    // The router may have made a key all the same.
    return refusal('echange_incertain')
  }
}
