/*
 * Makes calls through createTransport to scripted providers, and checks the failure, whether it
 * may have been billed, the number of attempts and what the usage register was told. The providers
 * and the records are shared by the helpers and made anew before each test. An attempt leaves one
 * record when it opens and another, with endedAt, when it is settled. The end of each attempt can
 * therefore be read from the records once the call is over.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { OPTIONS, QUESTION } from '../testing/sampleQuestion.ts'
import { reachProviders } from '../testing/startModels.ts'
import { HANG_UP, KEYS, Reply, type Providers } from '../testing/standInProviders.ts'
import { createTransport, type CallOptions, type ModelConfig } from '../askProvider.ts'
import { usageOptionsFor } from '../usage/countModelCalls.ts'
import type { UsageRecord } from '../usage/usageRecord.ts'
import { retryWait } from './retryModelCall.ts'
import { isUncertainFailure } from './providerFailures.ts'

let providers: Providers
let stop: () => void
let records: UsageRecord[]
beforeEach(async () => {
  ;({ providers, stop } = await reachProviders())
  records = []
})
afterEach(() => stop())

const OPENAI: ModelConfig = { kind: 'openai', model: 'gpt-4o', audioModel: 'whisper-1', key: KEYS.openai }
/**
 * Ten milliseconds. Without this header the two retries would wait 3 and 6 seconds.
 */
const SOON = { 'retry-after': '0.01' }

const counted = () => usageOptionsFor('report', { onUsage: (record) => void records.push(record) })
/**
 * The test's own options are spread last, so an onUsage given there replaces the one that fills
 * the records.
 */
const call = (options?: Partial<CallOptions>, config = OPENAI): Promise<string> =>
  createTransport(config).complete(QUESTION, { ...OPTIONS, ...counted(), ...options })
/**
 * Both handlers go to one then: the error of expect.unreachable passes by the second handler and
 * fails the test. With a catch behind it, that error would come back as if it were the call's
 * failure.
 */
const failureOf = (work: Promise<unknown>): Promise<Error> =>
  work.then(
    () => expect.unreachable(),
    (error) => error,
  )

/** How each attempt ended; every one that was opened must have been settled once. */
function ends(): string[] {
  const settled = records.filter(({ endedAt }) => endedAt)
  // The two records of an attempt must follow each other, so two attempts read a, a, b, b. One
  // left open, or settled twice, breaks the equality.
  expect(records.map(({ attemptId }) => attemptId)).toEqual(settled.flatMap(({ attemptId }) => [attemptId, attemptId]))
  return settled.map(({ outcome, errorCode = '' }) => `${outcome} ${errorCode}`.trim())
}

// Three attempts are the first and two retries, which post makes for 429 and 529 alone. A
// retry-after of 30 is capped at 20 seconds, still more than the budget has left, so that call
// fails at once. An error code inside a 200 answer takes over as the status, but is thrown before
// the retry is considered. A code that holds the key must not show up in the message.
test.each<[Reply, string, string, number, boolean]>([
  // the provider's answer, the failure, each attempt's end, attempts, may be billed
  [
    new Reply(401, { error: { code: ' INVALID_API_KEY ' } }),
    'model_upstream_401:invalid_api_key',
    'refused auth',
    1,
    false,
  ],
  [new Reply(400, { error: { code: KEYS.openai } }), 'model_upstream_400', 'refused invalid_request', 1, false],
  [new Reply(408), 'model_upstream_408', 'unknown timeout', 1, true],
  [new Reply(503, '<html>'), 'model_upstream_503', 'interrupted server', 1, true],
  [
    new Reply(429, { type: 'rate_limit_exceeded' }, SOON),
    'model_upstream_429:rate_limit_exceeded',
    'refused rate_limit',
    3,
    false,
  ],
  [new Reply(529, {}, SOON), 'model_upstream_529', 'interrupted server', 3, true],
  [new Reply(429, {}, { 'retry-after': '30' }), 'model_upstream_429', 'refused rate_limit', 1, false],
  [new Reply(200, { error: { code: 429 } }), 'model_upstream_429', 'refused rate_limit', 1, false],
  [
    new Reply(307, {}, { location: 'https://api.mistral.ai/v1/models' }),
    'redirection_refusee',
    'refused redirect_refused',
    1,
    false,
  ],
  [new Reply(200, `${KEYS.openai} <html>`), 'model_empty_response', 'invalid model_empty_response', 1, false],
  [
    new Reply(200, { choices: [{ finish_reason: 'length' }] }),
    'model_budget_exceeded',
    'invalid model_budget_exceeded',
    1,
    false,
  ],
  [HANG_UP, 'fetch failed: ECONNRESET', 'unknown network', 1, true],
])('answer %# fails the call and settles its attempts', async (reply, message, end, attempts, uncertain) => {
  providers.script = () => reply
  const failure = await failureOf(call())
  expect([failure.message, isUncertainFailure(failure)]).toEqual([message, uncertain])
  expect(ends()).toEqual(Array(attempts).fill(end))
  expect(providers.calls).toHaveLength(attempts)
})

// A date is no number, so the wait falls back to 3 seconds times the retry counted from 1: retry 1
// gives 3 * 2 = 6 seconds. Zero falls back too, and 30 seconds are cut to 20.
test.each([
  [undefined, 0, 3000],
  ['Sat, 26 Dec 2026 12:00:00 GMT', 1, 6000],
  ['0', 0, 3000],
  ['1.5', 1, 1500],
  ['30', 0, 20_000],
])('with "retry-after" %s, retry %i waits %i ms', (asked, retry, wait) => {
  expect(retryWait(asked, retry)).toBe(wait)
})

test('a refusal that was billed is counted, and a register that fails stops no call', async () => {
  // There is one scripted reply; after it the script returns undefined, and the second attempt is
  // expected to succeed.
  const replies = [new Reply(429, { usage: { prompt_tokens: 12, completion_tokens: 0 } }, SOON)]
  providers.script = () => replies.shift()
  await call()
  expect(ends()).toEqual(['refused rate_limit', 'ok'])
  // Record 0 opens the refused attempt and record 1 settles it, so the 12 tokens were read from
  // the body of the refusal.
  expect(records[1]).toMatchObject({ inputTokens: 12, usageKnown: true, billingEndpoint: 'openai-chat' })
  expect(new Set(records.map(({ operationId }) => operationId)).size).toBe(1)
  // This register throws each time it is told something, and the call must still resolve.
  await call({ onUsage: () => expect.unreachable() })
})

test('a recording is sent once', async () => {
  providers.script = () => new Reply(429, {}, SOON)
  // The same reply would make post try again, but postAudio has no loop. The list matched below
  // has one entry, which also checks the number of calls.
  const heard = createTransport(OPENAI).transcribe!({ mime: 'audio/flac', bytes: Buffer.alloc(3) }, OPTIONS)
  await expect(heard).rejects.toThrow('model_upstream_429')
  expect(providers.calls).toMatchObject([{ body: { file: 'reunion.mp3' } }])
})

test('the time limit ends an answer that stops halfway; a server that is not there was never reached', async () => {
  // The head and half a body are sent and the response is never ended, so nothing but the time
  // limit can finish this call. However small the budget, post grants an attempt 1000 ms, which
  // leaves time for that half to arrive.
  const server = createServer((_request, response) => void response.writeHead(200).write('{"choices":'))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const config = { ...OPENAI, endpoint: `http://localhost:${(server.address() as AddressInfo).port}` }
  const late = await failureOf(call({ timeoutMs: 1 }, config))
  // The halted response would keep its connection open after close, so the connections are cut as
  // well. The port then refuses the next call.
  server.close().closeAllConnections()
  const absent = await failureOf(call({}, config))
  expect([late, absent].map((failure) => [failure.message, isUncertainFailure(failure)])).toEqual([
    ['model_timeout', true],
    ['fetch failed: ECONNREFUSED', false],
  ])
  expect(ends()).toEqual(['unknown timeout', 'unknown network'])
})

test('the caller can end a call while it waits for its answer, for its retry, or before it began', async () => {
  const [answering, retrying] = [new AbortController(), new AbortController()]
  // The abort comes from inside the script, when the request has already reached the provider, and
  // the promise never gives an answer.
  providers.script = () => new Promise(() => answering.abort())
  await expect(call({ signal: answering.signal })).rejects.toThrow('model_aborted')
  providers.script = () => new Reply(429, {}, { 'retry-after': '20' })
  // The abort is put off to a later turn of the event loop, so that post can reach its sleep and
  // it is the wait that gets ended. The time limit of 60 seconds below leaves room for the wait of
  // 20; with too little left, post would throw the 429 instead.
  const onUsage = ({ endedAt }: UsageRecord): void => void (endedAt && setImmediate(() => retrying.abort()))
  await expect(call({ signal: retrying.signal, timeoutMs: 60_000, onUsage })).rejects.toThrow('model_aborted')
  // This signal is already aborted, so ask throws before it opens an attempt, and no request
  // leaves.
  await expect(call({ signal: retrying.signal })).rejects.toThrow('model_aborted')
  // The second call reported to its own onUsage, so the one end listed is that of the first call.
  // The two requests are one for each of the first two calls.
  expect([ends(), providers.calls.length]).toEqual([['unknown timeout'], 2])
})
