import type { Closing } from '../../bridge/operations.ts'
import { failureOf, refuse } from '../../core/failureCodes.ts'

/** The requests that the closing of the application has to wait for. */
export class ShutdownWork {
  #closing = false
  #pending = new Set<Promise<unknown>>()
  #waits = new AbortController()

  /** Aborts when closing ends what only waits for the user, as a sign-in in the browser does. */
  get signal(): AbortSignal {
    return this.#waits.signal
  }

  begin(): void {
    this.#closing = true
  }

  cancel(): void {
    this.#closing = false
    if (this.#waits.signal.aborted) this.#waits = new AbortController()
  }

  endWaits(): void {
    this.#waits.abort()
  }

  /** Runs a request, which closing may refuse, and has to wait for. */
  run<T>(closing: Closing, task: () => T | Promise<T>): Promise<T> {
    if (this.#closing && closing !== 'admits') return Promise.reject(failureOf('app_closing'))
    const work = Promise.resolve().then(task)
    if (closing === 'leaves') return work
    this.#pending.add(work)
    const settled = (): boolean => this.#pending.delete(work)
    work.then(settled, settled)
    return work
  }

  /** Runs work that closing does not wait for: it fails with "app_closing" at once, and its signal aborts. */
  async untilClosing<T>(task: (signal: AbortSignal) => Promise<T>): Promise<T> {
    const { signal } = this
    if (signal.aborted) refuse('app_closing')
    const closed = Promise.withResolvers<never>()
    const end = (): void => closed.reject(failureOf('app_closing'))
    // A signal of its own, since any number of these may run at once.
    const own = AbortSignal.any([signal])
    own.addEventListener('abort', end)
    try {
      return await Promise.race([closed.promise, task(own)])
    } finally {
      own.removeEventListener('abort', end)
    }
  }

  /** Waits until nothing runs any more, whatever starts in the meantime. */
  async settle(): Promise<void> {
    while (this.#pending.size > 0) await Promise.allSettled(this.#pending)
  }
}
