import { indexer } from './index.ts'

// The folders that are being watched. A key is a site's id, or "demo" for the folder linked to the demonstration site.

export interface Watch {
  watcher: { close(): unknown }
  /** A changed file waits here until it has been quiet for a while. */
  timers: Map<string, NodeJS.Timeout>
}

export const watchers = new Map<string, Watch>()

/** Raised by every stop. A watch or an indexing pass of an older generation drops its results. */
export const folderGenerations = new Map<string, number>()

/** The demonstration site's linked folder while it is watched. */
export let demoFolder: string | null = null

export function setDemoFolder(folder: string | null): void {
  demoFolder = folder
}

export function stop(key: string): void {
  folderGenerations.set(key, (folderGenerations.get(key) ?? 0) + 1)
  const watch = watchers.get(key)
  if (!watch) return
  for (const timer of watch.timers.values()) clearTimeout(timer)
  watchers.delete(key)
  void watch.watcher.close()
  if (key === 'demo') demoFolder = null
}

/** Stops every watch and the process that reads files; the next request starts that one again. */
export function stopAll(): void {
  for (const key of [...watchers.keys()]) stop(key)
  indexer?.stop()
}
