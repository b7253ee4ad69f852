/*
 * Drives the closing handshake against a fake window and a fake shell, on fake timers. The
 * window's send records each message and hands the question's number to onAsked, through which a
 * test decides how the page reacts; answer then feeds a reply to the listener registered last. The
 * flags in quitApplication.ts live as long as the module, so the order of the tests counts: the
 * end of the session sets one that is not reset.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Desk, Page, Sender, Shell, Veto } from '../../desktop/shell.ts'
import { setShell } from './runningShell.ts'
import { requestShutdown, shutdownWork, startShutdown } from './quitApplication.ts'

let state: Page['state']
let ready: (from: Sender, payload: unknown) => void
let sent: [channel: string, payload: unknown][]
let warnings: number
let quits: number
const heard: Record<string, (veto: Veto) => void> = {}
/** What the page does when it is asked to get ready for closing. */
let onAsked: (id: number) => void

const window = {
  // A getter, so that a page can change its state in the middle of a question, as the hanging one
  // does.
  get state() {
    return state
  },
  on: () => () => {},
  send(channel: string, payload: unknown) {
    sent.push([channel, payload])
    if (channel !== 'onShutdownCancelled') onAsked(payload as number)
  },
} as Partial<Page> as Page

const answer = (id: number, ok: unknown, from: Partial<Sender> = {}): void =>
  ready({ page: window, mainFrame: true, ...from }, { id, ok })

beforeEach(() => {
  vi.useFakeTimers()
  state = 'ready'
  sent = []
  warnings = 0
  const desk: Partial<Desk> = { dismiss() {}, ask: async () => (warnings++, 0) }
  quits = 0
  setShell({
    desk,
    // prepareWindow listens anew for each question, so ready is the listener of the latest one.
    listen: (_channel, listener) => ((ready = listener), () => {}),
    on: (event: string, listener: (veto: Veto) => void) => ((heard[event] = listener), () => {}),
    quit: () => void quits++,
  } as Partial<Shell> as Shell)
})
afterEach(() => {
  // A handshake that succeeds leaves shutdownWork refusing work with app_closing, and the next
  // test needs it open.
  shutdownWork.cancel()
  vi.useRealTimers()
})

async function close(): Promise<boolean> {
  // Both calls are made before anything is awaited, so the second finds the first one's promise
  // still running.
  const closing = Promise.all([requestShutdown(window, () => {}), requestShutdown(window, () => {})])
  // A hanging page uses up the 15 s limit twice, once per question; 40 s outlast both.
  await vi.advanceTimersByTimeAsync(40_000)
  const [first, second] = await closing
  expect(second).toBe(first)
  return first
}

// False and 'yes' fail the handshake at once. An old number, a frame and another page are passed
// over, so it fails when the 15 s are up. The hanging page meets the same limit, but prepareWindow
// lets a hung window pass.
test.each([
  ['is ready', (id: number) => queueMicrotask(() => answer(id, true)), true],
  ['is busy', (id: number) => queueMicrotask(() => answer(id, false)), false],
  ['says something else', (id: number) => queueMicrotask(() => answer(id, 'yes')), false],
  ['answers an earlier question', (id: number) => queueMicrotask(() => answer(id - 1, true)), false],
  ['lets a frame answer', (id: number) => queueMicrotask(() => answer(id, true, { mainFrame: false })), false],
  ['lets another page answer', (id: number) => queueMicrotask(() => answer(id, true, { page: {} as Page })), false],
  ['hangs', () => void (state = 'hung'), true],
])('a window that %s is asked once for both who close it', async (_does, asked, closes) => {
  onAsked = asked
  expect(await close()).toBe(closes)
  expect(warnings).toBe(closes ? 0 : 1)
  const channels = sent.map(([channel]) => channel)
  // A window that agrees is asked twice, before and after the running work settles. A refusal ends
  // it at the first question.
  expect(channels).toEqual(closes ? ['onShutdown', 'onShutdown'] : ['onShutdown', 'onShutdownCancelled'])
  const served = shutdownWork.run('waits', () => true)
  await (closes ? expect(served).rejects.toThrow('app_closing') : expect(served).resolves.toBe(true))
})

test('a window that has gone is not waited for, whatever still runs', async () => {
  state = 'destroyed'
  // The window is skipped, but drain fails over work that never ends. The handshake then quits
  // through leave, which is why quits is 1 although both callers pass an empty finish.
  void shutdownWork.run('waits', () => new Promise(() => {}))
  expect(await close()).toBe(true)
  expect([quits, warnings]).toEqual([1, 0])
})

// The last one: it ends for good.
test('the end of the session asks nobody, and waits for a busy window no longer than the system does', async () => {
  onAsked = () => {}
  void shutdownWork.run('waits', () => new Promise(() => {}))
  startShutdown(() => window)
  const prevent = vi.fn()
  heard['shutdown']!({ prevent })
  // The second event is prevented too, but endWithSession returns early: two calls of prevent, one
  // onSessionEnd.
  heard['shutdown']!({ prevent })
  // 3900 ms stay just below the limit of 4000 ms, and the 200 ms that follow pass it.
  await vi.advanceTimersByTimeAsync(3900)
  expect([quits, sent.map(([channel]) => channel)]).toEqual([0, ['onSessionEnd']])
  await vi.advanceTimersByTimeAsync(200)
  expect([quits, warnings, prevent.mock.calls.length]).toEqual([1, 0, 2])
})
