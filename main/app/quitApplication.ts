import { failureOf } from '../../core/failureCodes.ts'
import type { Page } from '../../desktop/shell.ts'
import { logEntry } from './log.ts'
import { shell } from './runningShell.ts'
import { ShutdownWork } from './workBeforeQuit.ts'
import { tm } from './lookUpText.ts'

// Every road to quitting passes here: the door closes to new work, the window saves, running requests settle, the
// window saves once more what they changed, and only then does the application end. A failure on the way calls the
// whole off and brings the window back to life. Where the user's session ends, nothing can be called off and nobody is
// asked: the window stores what is there, whatever runs.

const LIMIT_MS = 15_000
/** The system gives a program five seconds when it shuts down. */
const LAST_LIMIT_MS = 4000

export const shutdownWork = new ShutdownWork()

let allowed = false
let isSessionOver = false
let running: Promise<boolean> | null = null
let sequence = 0

/** At start: whoever asks the application to quit begins a handshake, which the end of the user's session cuts short. */
export function startShutdown(window: () => Page | null): void {
  const intercept = (veto: { prevent(): void }): void => {
    if (allowed) return
    veto.prevent()
    void requestShutdown(window(), quit)
  }
  shell().on('quit', intercept)
  shell().on('shutdown', (veto) => {
    veto.prevent()
    void endWithSession(window())
  })
}

async function endWithSession(window: Page | null): Promise<void> {
  if (isSessionOver) return
  isSessionOver = true
  shutdownWork.begin()
  await prepareWindow(window, 'onSessionEnd', LAST_LIMIT_MS).catch((error: Error) =>
    logEntry('error', 'session', `fin de session : ${error.message}`),
  )
  shell().desk.dismiss()
  leave()
}

function leave(): true {
  allowed = true
  quit()
  return true
}

/** The close button quits the application, through the same handshake. */
export function guardWindowClose(window: Page): void {
  window.on('close', (veto) => {
    if (allowed) return
    veto.prevent()
    void requestShutdown(window, quit)
  })
}

const quit = (): void => shell().quit()

/** Whether the application goes on to quit. A second caller shares the first one's handshake. */
export function requestShutdown(window: Page | null, finish: () => void | Promise<void>): Promise<boolean> {
  running ??= handshake(window, finish).finally(() => {
    running = null
  })
  return running
}

async function handshake(window: Page | null, finish: () => void | Promise<void>): Promise<boolean> {
  shutdownWork.begin()
  try {
    await prepareWindow(window)
    await drain()
    await prepareWindow(window)
    allowed = true
    await finish()
    return true
  } catch {
    if (isSessionOver) return true
    // Nobody can go back to a window that is no more, and the next start would find this one still running.
    if (window?.state === 'destroyed') return leave()
    allowed = false
    shutdownWork.cancel()
    if (isAlive(window)) window.send('onShutdownCancelled')
    await shell().desk.ask({
      kind: 'warning',
      message: tm('main.shutdown.title'),
      detail: tm('main.shutdown.detail'),
      buttons: [tm('main.shutdown.back')],
      defaultId: 0,
      cancelId: 0,
    })
    return false
  }
}

/** A page whose process is gone has nothing left to save: it counts as no window. */
function isAlive(window: Page | null): window is Page {
  return window !== null && window.state !== 'gone' && window.state !== 'destroyed'
}

async function drain(): Promise<void> {
  // What only waits for the user must not hold the closing up.
  shutdownWork.endWaits()
  shell().desk.dismiss()
  const limit = timeLimit()
  await Promise.race([shutdownWork.settle(), limit.passed]).finally(limit.clear)
}

/**
 * Asks the window to save and to stand still. Fails when it is busy, could not save or does not answer. A page that hangs
 * never will, and must not keep the user from quitting.
 */
export async function prepareWindow(
  window: Page | null,
  channel: 'onShutdown' | 'onSessionEnd' = 'onShutdown',
  limitMs = LIMIT_MS,
): Promise<void> {
  if (!isAlive(window)) return
  const id = ++sequence
  const limit = timeLimit(limitMs)
  const offs: (() => void)[] = []
  const answer = new Promise<void>((resolve, reject) => {
    offs.push(
      shell().listen('shutdownReady', (from, payload) => {
        const { id: answered, ok } = (payload ?? {}) as { id?: unknown; ok?: unknown }
        if (from.page !== window || !from.mainFrame || answered !== id) return
        if (ok === true) resolve()
        else reject(failureOf('shutdown_busy'))
      }),
      window.on('gone', resolve),
      window.on('destroyed', resolve),
    )
  })
  window.send(channel, id)
  try {
    await Promise.race([answer, limit.passed])
  } catch (error) {
    if (window.state !== 'hung') throw error
  } finally {
    limit.clear()
    for (const off of offs) off()
  }
}

function timeLimit(ms = LIMIT_MS): { passed: Promise<never>; clear: () => void } {
  let timer: NodeJS.Timeout
  const passed = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(failureOf('shutdown_timeout')), ms)
  })
  return { passed, clear: () => clearTimeout(timer) }
}
