/*
 * Runs the update schedule and its states on a fake platform, with fake timers and a temporary
 * folder. The start function gathers what the code asks for and sends, and hands back the listener
 * so that a test can play the update client's events itself. Time passes only when a test advances
 * it, and Date.now moves along, which the one-hour rule depends on.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { UpdateState } from '../../bridge/bridgeRecords.ts'
import { Emitter } from '../../desktop/emitter.ts'
import type { Channel, Page, Sender, Shell, UpdateEvent } from '../../desktop/shell.ts'
import { setWindow } from '../app/engine.ts'
import { setShell } from '../app/runningShell.ts'
import { startUpdates } from './checkForUpdates.ts'
import { stageOf } from './updateState.ts'

const MINUTE = 60_000

let home: string
// Fake timers come before startUpdates, or its timers would be real ones.
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-updates-'))
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  // The window is held outside the test, so it is reset for the next one.
  setWindow(() => null)
  rmSync(home, { recursive: true })
})

/** On a platform whose update client only notes when it is asked. */
function start({ packaged = true } = {}) {
  const checks: Channel[] = []
  const sent: UpdateState[] = []
  const handlers = new Map<string, (from: Sender) => unknown>()
  const page = Object.assign(new Emitter(), { send: (_name: string, state: UpdateState) => sent.push(state) })
  let tell: (event: UpdateEvent) => void
  const platform = Object.assign(new Emitter(), {
    version: '1.0.0',
    folder: () => home,
    answer: handlers.set.bind(handlers),
    // Keeps the listener for the test. Null stands for a run from the sources.
    startUpdater(_feed: unknown, listener: typeof tell) {
      tell = listener
      return packaged ? { check: async (channel: Channel) => void checks.push(channel) } : null
    },
  })
  const window = (): Page => page as unknown as Page
  setShell(platform as unknown as Shell)
  setWindow(window)
  startUpdates(window)
  // Comes after startUpdates, which by then listens for pages and can follow this one's focus.
  platform.emit('page', page)
  const ask = (name: string): unknown => handlers.get(name)!({ page: window(), mainFrame: true })
  return { checks, sent, page, platform, ask, tell: tell! }
}

test('it looks after five seconds, every six hours, and on a return after more than an hour', () => {
  const { checks, page, platform } = start()
  // Advances first, then fires the event, then counts. A check reaches the client before its first
  // wait, so the count is already right.
  const after = (ms: number, event?: () => void): number => {
    vi.advanceTimersByTime(ms)
    event?.()
    return checks.length
  }
  expect([after(4999), after(1)]).toEqual([0, 1])
  writeFileSync(join(home, 'update-channel'), ' Beta\n')
  // The last check was at five seconds. A focus 59 minutes later does nothing; two minutes more
  // make 61, and it checks.
  expect([59, 2].map((minutes) => after(minutes * MINUTE, () => page.emit('focus')))).toEqual([1, 2])
  // Close to the beta word but not equal to it, so the channel falls back to latest.
  writeFileSync(join(home, 'update-channel'), 'beta-2')
  expect([59, 2].map((minutes) => after(minutes * MINUTE, () => platform.emit('resume')))).toEqual([2, 3])
  // 122 minutes and five seconds have passed. Adding 237 stops 55 seconds short of six hours, and
  // one minute more crosses it.
  expect([after(237 * MINUTE), after(MINUTE)]).toEqual([3, 4])
  expect(checks).toEqual(['latest', 'beta', 'latest', 'latest'])
})

test('the window follows each step, and a downloaded version outlasts later checks', () => {
  const { sent, tell, ask } = start()
  expect(ask('installUpdate')).toBe(false)
  tell({ type: 'available', version: '1.1.0' })
  tell({ type: 'error', message: 'fetch failed' })
  tell({ type: 'checking' })
  // Logged but not sent to the window: six events give five states.
  tell({ type: 'warning', message: 'EBUSY' })
  tell({ type: 'downloaded', version: '1.1.0' })
  tell({ type: 'not-available' })
  // The failed check keeps the available version; the download moves it to the other field, where
  // a later check that finds nothing leaves it.
  expect(
    sent.map((state) => [state.outcome, state.available, state.downloaded, state.message, stageOf(state)]),
  ).toEqual([
    ['available', '1.1.0', null, null, 'download'],
    ['error', '1.1.0', null, 'fetch failed', 'download'],
    ['checking', '1.1.0', null, null, 'download'],
    ['available', null, '1.1.0', null, 'install'],
    ['up-to-date', null, '1.1.0', null, 'install'],
  ])
})

test('a run from the sources sets no timer, and answers that it is current', async () => {
  const { ask } = start({ packaged: false })
  expect([vi.getTimerCount(), ask('updateState')]).toEqual([0, expect.objectContaining({ outcome: 'unknown' })])
  // Without an update client the check answers by itself, moving the outcome from unknown to up to
  // date.
  expect(await ask('checkForUpdate')).toMatchObject({ outcome: 'up-to-date', current: '1.0.0', channel: 'latest' })
})
