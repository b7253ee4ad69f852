import type { ErrorReport } from '../../bridge/bridgeRecords.ts'
import { bridge } from '../store/bridge.ts'

const MOST_WAITING = 10_000
const waiting: ErrorReport[] = []

/** Tells the main part about an error of the window. `handled` means that the error screen caught it. */
export function reportWindowError(error: unknown, handled: boolean): void {
  const { name, message, stack } = error instanceof Error ? error : new Error(String(error))
  const report = { name, message, ...(stack && { stack }), handled }
  if (waiting.length < MOST_WAITING && waiting.push(report) === 1) void tellWaiting()
}

/** One after the other, so that in a storm of errors no save stands in line behind them all. */
async function tellWaiting(): Promise<void> {
  for (let report = waiting[0]; report; report = waiting[0]) {
    await bridge()
      .reportError(report)
      .catch(() => {})
    waiting.shift()
  }
}

export function reportUncaughtErrors(): void {
  addEventListener('error', ({ error, message }) => {
    // The browser says so when it draws a measured list one frame later; nothing went wrong.
    if (!error && message.startsWith('ResizeObserver loop')) return
    reportWindowError(error ?? message, false)
  })
  addEventListener('unhandledrejection', (event) => reportWindowError(event.reason, false))
}
