import { bridge } from '../store/bridge.ts'

/** Tells the main part about an error of the window. `handled` means that the error screen caught it. */
export function reportWindowError(error: unknown, handled: boolean): void {
  const { name, message, stack } = error instanceof Error ? error : new Error(String(error))
  void bridge()
    .reportError({ name, message, ...(stack && { stack }), handled })
    .catch(() => {})
}

export function reportUncaughtErrors(): void {
  addEventListener('error', ({ error, message }) => {
    // The browser says so when it draws a measured list one frame later; nothing went wrong.
    if (!error && message.startsWith('ResizeObserver loop')) return
    reportWindowError(error ?? message, false)
  })
  addEventListener('unhandledrejection', (event) => reportWindowError(event.reason, false))
}
