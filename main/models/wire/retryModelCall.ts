import { setTimeout as sleep } from 'node:timers/promises'
import { refuse } from '../../../core/failureCodes.ts'
import { recordOf } from '../../../core/json.ts'
import type { Attempt, Recorder } from '../usage/countModelCalls.ts'
import type { AudioForm } from './audioBodies.ts'
import {
  aborted,
  bodyFailure,
  contentFailure,
  httpFailure,
  namedProviderCode,
  throwFailure,
  upstream,
} from './providerFailures.ts'
import { isRedirect, isSuccess, send, type Answer, type Request } from './sendToProvider.ts'

// The attempts of one call. Each is allowed by the guard just before it leaves, and settled once however it ends.

export interface Sending {
  headers: Record<string, string>
  /** For all attempts and the waits between them. */
  budgetMs: number
  recorder: Recorder
  guard?: () => void
  signal?: AbortSignal
}

/** The attempt is still open: whether it succeeded depends on what the answer holds. */
interface Answered {
  payload: unknown
  attempt: Attempt
}

const RETRIES_429 = 2
const SHORTEST_LIMIT_MS = 1000
const LONGEST_WAIT_MS = 20_000

/** Sends a value as JSON, or the pieces of a JSON text, and again when the provider is too busy and the budget allows the wait. */
export async function post(address: string, body: unknown, sending: Sending): Promise<Answered> {
  const started = performance.now()
  const left = (): number => sending.budgetMs - (performance.now() - started)
  const text = Array.isArray(body) ? (body as Uint8Array[]) : JSON.stringify(body)
  const request = { headers: { 'content-type': 'application/json', ...sending.headers }, body: text }
  for (let retry = 0; ; retry++) {
    const limitMs = Math.max(left(), SHORTEST_LIMIT_MS)
    const { answer, attempt } = await ask(address, { ...request, limitMs }, sending)
    if (isSuccess(answer)) return accepted(answer, attempt)
    const failure = refused(answer, attempt)
    const wait = retryWait(answer.retryAfter, retry)
    if (![429, 529].includes(answer.status) || retry === RETRIES_429 || wait > left()) throw failure
    await sleep(wait, null, { signal: sending.signal }).catch(() => Promise.reject(aborted()))
  }
}

/** Sends a recording, once. */
export async function postAudio(address: string, form: AudioForm, sending: Sending): Promise<Answered> {
  const [headers, body] = [{ 'content-type': form.type, ...sending.headers }, form.pieces]
  const { answer, attempt } = await ask(address, { headers, body, limitMs: sending.budgetMs }, sending)
  if (isSuccess(answer)) return accepted(answer, attempt)
  throw refused(answer, attempt)
}

/** Reads an answer's content, and settles its attempt either way. */
export function settled<Content>({ attempt, payload }: Answered, read: (payload: unknown) => Content): Content {
  attempt.observe(payload)
  try {
    const content = read(payload)
    attempt.settle({ outcome: 'ok' })
    return content
  } catch (failure) {
    attempt.settle(contentFailure(failure))
    throw failure
  }
}

export function retryWait(retryAfter: string | undefined, retry: number): number {
  const asked = Number(retryAfter)
  const seconds = Number.isFinite(asked) && asked > 0 ? asked : 3 * (retry + 1)
  return Math.min(seconds * 1000, LONGEST_WAIT_MS)
}

async function ask(
  address: string,
  request: Omit<Request, 'method'>,
  { guard, recorder, signal }: Sending,
): Promise<{ answer: Answer; attempt: Attempt }> {
  if (signal?.aborted) throw aborted()
  guard?.()
  const attempt = recorder.open()
  try {
    const answer = await send(address, { ...request, method: 'POST', signal })
    if (isRedirect(answer)) refuse('redirection_refusee')
    return { answer, attempt }
  } catch (failure) {
    attempt.settle(throwFailure(failure))
    throw failure
  }
}

function accepted(answer: Answer, attempt: Attempt): Answered {
  let payload: unknown
  try {
    payload = answer.json()
  } catch (failure) {
    attempt.settle(bodyFailure(failure))
    throw failure
  }
  // The router answers 200 before its host has; a later failure comes in the body, with the status it would have had.
  const { code } = recordOf(recordOf(payload).error)
  if (typeof code === 'number' && /^[45]\d\d$/.test(String(code))) throw refused({ ...answer, status: code }, attempt)
  return { payload, attempt }
}

function refused(answer: Answer, attempt: Attempt): Error {
  const code = observeFailure(answer, attempt)
  attempt.settle(httpFailure(answer.status))
  return upstream(answer.status, code)
}

/** A refusal may be billed too, and may name its reason. */
function observeFailure(answer: Answer, attempt: Attempt): string {
  try {
    const body = answer.json()
    attempt.observe(body)
    return namedProviderCode(body) ?? ''
  } catch {
    return ''
  }
}
