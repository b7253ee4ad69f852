import type { Browser } from './startBrowser.ts'

interface ProcessEnd {
  type: string
  name?: string
  reason: string
  exitCode: number
}

const FIRST_MS = 1000
const PERIOD_MS = 3000

/** These live as long as the browser does. Its other helpers come and go as they are needed. */
const LASTING: Record<string, string> = {
  GPU: 'GPU',
  'network.mojom.NetworkService': 'Utility',
  'storage.mojom.StorageService': 'Utility',
}

/**
 * Tells when one of the browser's own processes has ended. The browser starts another without a word, and tells neither
 * why nor with which status: it shows only in the list of those that run.
 */
export function watchProcesses(browser: Browser, ended: (end: ProcessEnd) => void): void {
  let known = new Map<number, string>()
  async function look(): Promise<void> {
    const { processInfo } = (await browser.send('SystemInfo.getProcessInfo')) as {
      processInfo: { id: number; type: string }[]
    }
    const running = new Map(processInfo.map(({ id, type }) => [id, type]))
    for (const [id, name] of known) {
      const type = LASTING[name]
      if (type && !running.has(id)) ended({ type, name, reason: 'abnormal-exit', exitCode: -1 })
    }
    known = running
  }
  // It fails once the browser is gone, which ends the watch.
  const lookAfter = (ms: number): void => {
    setTimeout(
      () =>
        void look().then(
          () => lookAfter(PERIOD_MS),
          () => {},
        ),
      ms,
    ).unref()
  }
  lookAfter(FIRST_MS)
}
