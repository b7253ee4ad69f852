import { useSyncExternalStore } from 'react'

// Work on a site's report outlives its screen, which is left and opened again. What is under way is kept here.

const working = new Set<string>()
const redraws = new Set<() => void>()

/** Issues, prints or sends. While one of these runs for a site, another click does nothing. */
export async function oneAtATime(siteId: string, work: () => Promise<void>): Promise<void> {
  if (working.has(siteId)) return
  working.add(siteId)
  redraw()
  try {
    await work()
  } finally {
    working.delete(siteId)
    redraw()
  }
}

export function isWorking(siteId: string): boolean {
  return working.has(siteId)
}

/** Follows a plain value of the work under way or of the recordings. */
export function useUnderWay<Value>(read: () => Value): Value {
  return useSyncExternalStore(subscribe, read)
}

export function redraw(): void {
  for (const listener of redraws) listener()
}

function subscribe(listener: () => void): () => void {
  redraws.add(listener)
  return () => redraws.delete(listener)
}
