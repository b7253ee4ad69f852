/*
 * Drives `Turns` on a fake clock, with work that fails with a chosen code, answers at once, or
 * hangs on a promise the test holds. The tests follow the growing waits, the single trial call
 * after a wait, the precedence of what the user asks, the gap after a 429 and the count that gives
 * a piece up.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Turns } from './modelTurns.ts'

// `Turns` uses both `Date.now` and `setTimeout`; in real time the first test would take hours.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const failing = (code: string) => () => Promise.reject(new Error(code))
const answering = async () => 'answer'
const SECOND = 1000

test('a connection that fails waits some seconds, then longer each time, up to an hour', async () => {
  const turns = new Turns()
  const waits: number[] = []
  for (let time = 0; time < 12; time++) {
    expect(await turns.ask(`${time}`, failing('model_upstream_503'))).toBe('pending')
    expect(await turns.ask('another', answering)).toBe('pending')
    const from = Date.now()
    // Each wait is a whole number of seconds, so steps of one second measure it exactly. Doubling
    // from 5 reaches 2560; the next would be 5120 and is cut to 3600.
    while (turns.isWaiting) await vi.advanceTimersByTimeAsync(SECOND)
    waits.push((Date.now() - from) / SECOND)
  }
  expect(waits).toEqual([5, 10, 20, 40, 80, 160, 320, 640, 1280, 2560, 3600, 3600])
  expect(await turns.ask('another', answering)).toBe('answer')
})

test('after a wait a single call goes first, and what the user gets answered ends one', async () => {
  const turns = new Turns()
  await turns.ask('a', failing('model_upstream_503'))
  // The first wait ends here. One call may now try the connection, so `b` runs and `c` queues
  // behind it.
  await vi.advanceTimersByTimeAsync(5 * SECOND)
  const first = Promise.withResolvers<string>()
  const asked = vi.fn(answering)
  const answers = [turns.ask('b', () => first.promise), turns.ask('c', asked)]
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(asked).not.toHaveBeenCalled()
  // The failed trial starts a new wait and wakes `c`, which finds the connection waiting and
  // returns without running its work.
  first.reject(new Error('fetch failed'))
  expect(await Promise.all(answers)).toEqual(['pending', 'pending'])
  expect(asked).not.toHaveBeenCalled()

  // The user's call goes out even during a wait. Its failure reaches the caller and leaves the
  // wait as it was; only success ends it.
  await expect(turns.first(failing('model_upstream_503'))).rejects.toThrow()
  expect(turns.isWaiting).toBe(true)
  await turns.first(answering)
  expect(await turns.ask('b', answering)).toBe('answer')
})

test('nothing begins while the user waits for an answer; after a 429 one piece follows the other', async () => {
  const turns = new Turns()
  const question = Promise.withResolvers<string>()
  const awaited = turns.first(() => question.promise)
  const pieces = [Promise.withResolvers<string>(), Promise.withResolvers<string>()]
  const begun: number[] = []
  const answers = pieces.map(({ promise }, at) => turns.ask(`${at}`, () => (begun.push(at), promise)))
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(begun).toEqual([])
  // Both pieces are woken when the question is answered. The first takes the turn, and the second
  // finds it taken and queues again.
  turns.note({ endedAt: 'now', errorCode: 'rate_limit' })
  question.resolve('answer')
  await awaited
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(begun).toEqual([0])
  for (const { resolve } of pieces) resolve('answer')
  expect(await Promise.all(answers)).toEqual(['answer', 'answer'])
})

test('a provider that takes few requests gets the user’s a second after ours', async () => {
  const turns = new Turns()
  const asked = vi.fn(answering)
  // A note without `endedAt` marks a request leaving. The next call still goes at once, as no 429
  // has come yet.
  turns.note({})
  await turns.first(asked)
  expect(asked).toHaveBeenCalledOnce()
  // This note has an end, so the time of sending stays. The clock has not moved, so the gap is the
  // full 1000 ms.
  turns.note({ endedAt: 'now', errorCode: 'rate_limit' })
  const second = turns.first(asked)
  await vi.advanceTimersByTimeAsync(SECOND - 1)
  expect(asked).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1)
  expect(await second).toBe('answer')
})

test('a piece that fails three times while others are answered is given up, and one that meets an outage is not', async () => {
  const turns = new Turns()
  const ends: unknown[] = []
  const fail = async () => {
    ends.push(await turns.ask('heavy', failing('model_timeout')))
    // Ends the wait, or the next `ask` would return "pending" without reaching the work.
    turns.goOn()
  }
  // Five failures with no answer between them count as one. Each answer to `light` lets the next
  // failure count, so the sixth makes two and the seventh makes three, which gives null.
  for (let time = 0; time < 5; time++) await fail()
  for (let time = 0; time < 2; time++) {
    await turns.ask('light', answering)
    await fail()
  }
  expect(ends).toEqual([...Array(6).fill('pending'), null])
})
