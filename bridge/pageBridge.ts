import { operations, type SliceCalls, slices, subscriptions } from './operations.ts'

/** The page's plain road to the main part, as the layer under the window offers it. */
export interface PageRoad {
  platform: string
  request(channel: string, ...args: unknown[]): Promise<unknown>
  send(channel: string, payload?: unknown): void
  listen(channel: string, listener: (payload: unknown) => void): () => void
  filePath(file: unknown): string
}

/** What the page finds besides `quillbeam`, once: whoever calls it first has the road that documents take. */
export interface PageGlobals {
  takeSliceCalls?: () => SliceCalls
}

/**
 * Builds the page's `quillbeam` object. It reaches the page as text, before the page's first script, so it uses nothing
 * but its arguments.
 */
function buildBridge(road: PageRoad, requests: string[], events: string[], slices: string[]): void {
  const callsOf = (names: string[]) =>
    Object.fromEntries(names.map((name) => [name, (...args: unknown[]) => road.request(name, ...args)]))
  const bridge: Record<string, unknown> = {
    platform: road.platform,
    filePath: (file: unknown) => road.filePath(file),
    shutdownReady: (id: number, ok: boolean) => road.send('shutdownReady', { id, ok }),
    ...callsOf(requests),
  }
  for (const name of events) bridge[name] = (listener: (payload: unknown) => void) => road.listen(name, listener)
  Object.defineProperty(globalThis, 'quillbeam', { value: Object.freeze(bridge), enumerable: true })

  const take = (): unknown => {
    delete (globalThis as PageGlobals).takeSliceCalls
    return callsOf(slices)
  }
  Object.defineProperty(globalThis, 'takeSliceCalls', { value: take, configurable: true })
}

const names = [operations, subscriptions, slices].map((list) => JSON.stringify(Object.keys(list)))

/** The text of a function that takes the page's road. */
export const bridgeScript = `(road) => (${buildBridge})(road, ${names.join(', ')})`
