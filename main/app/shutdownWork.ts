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

  /** Runs a request and holds it until it settles. While closing, only a request that `drain` marks is let in. */
  run<T>(drain: boolean, task: () => T | Promise<T>): Promise<T> {
    if (this.#closing && !drain) return Promise.reject(new Error('app_closing'))
    const work = Promise.resolve().then(task)
    this.#pending.add(work)
    const settled = (): boolean => this.#pending.delete(work)
    work.then(settled, settled)
    return work
  }

  /** Waits until nothing runs any more, whatever starts in the meantime. */
  async settle(): Promise<void> {
    while (this.#pending.size > 0) await Promise.allSettled(this.#pending)
  }
}
