import { refuse } from '../../../core/failureCodes.ts'
import type { SiteState } from '../../../core/siteState.ts'
import { bridge, failureText } from '../bridge.ts'
import { getState, set } from '../state.ts'

// What comes back after the user has gone to another site belongs to the one that it was asked for. The changes of a site
// are made in their order, each of them once, and one that cannot be stored is owed until it can.

export type SiteFields = Omit<SiteState, 'version' | 'localFolder'>

interface Owed {
  change: (site: SiteFields) => void
  ended(made: boolean): void
  failed(error: unknown): void
}

const owed = new Map<string, Owed[]>()
/** The write that is under way, by site. It tells whether it went through. */
const writes = new Map<string, Promise<boolean>>()
const holds = new Set<{ siteId: string; ended: Promise<void> }>()
let onFailure = (): void => {}

/** A site that takes no change any more, now or ever. */
const GONE = new Set(['site_unknown', 'site_archived', 'state_version_unsupported'])

/**
 * Changes a site by a saving write, whichever is open. Answers true once the change is made, false when the site takes none.
 * Of a site that is not open only the lists that `change` looks at are read, and it is begun again for each of them: it
 * must do nothing but change the site.
 */
export function changeSite(siteId: string, change: (site: SiteFields) => void): Promise<boolean> {
  return new Promise((ended, failed) => {
    owed.set(siteId, [...(owed.get(siteId) ?? []), { change, ended, failed }])
    makeOwedChanges(siteId)
  })
}

/** Goes on with what a site is owed: at once where it is open, else in its stored document. */
export function makeOwedChanges(siteId: string): void {
  for (let next = firstOf(siteId); next && !writes.has(siteId); next = firstOf(siteId)) {
    const { site, frozen } = getState()
    if (site.id !== siteId || frozen) {
      if (!holdOf(siteId)) writes.set(siteId, write(siteId, next))
      return
    }
    dropFirst(siteId)
    try {
      set(next.change)
      next.ended(true)
    } catch (error) {
      next.failed(error)
    }
  }
}

async function write(siteId: string, { change, ended, failed }: Owed): Promise<boolean> {
  const outcome = await bridge()
    .changeState(siteId, change)
    .catch((error: unknown) => (GONE.has(failureText(error)) ? { made: false } : null))
  writes.delete(siteId)
  if (!outcome) {
    onFailure()
    return false
  }
  dropFirst(siteId)
  if ('thrown' in outcome) failed(outcome.thrown)
  else ended(outcome.made)
  makeOwedChanges(siteId)
  return true
}

/** Keeps changes out of a site's stored document while `work` reads it, or has the main part change it. */
export async function holdChanges<Result>(siteId: string, work: () => Promise<Result>): Promise<Result> {
  let end = (): void => {}
  const hold = { siteId, ended: new Promise<void>((resolve) => (end = resolve)) }
  holds.add(hold)
  try {
    if (writes.has(siteId)) await writes.get(siteId)
    return await work()
  } finally {
    holds.delete(hold)
    makeOwedChanges(siteId)
    end()
  }
}

/** Tries again what is owed, and waits for it. Fails when some of it could not be stored. */
export async function settleChanges(): Promise<void> {
  const stored = await Promise.all([...owed.keys()].map(settle))
  if (stored.includes(false)) refuse('state_save_failed')
}

async function settle(siteId: string): Promise<boolean> {
  while (owed.has(siteId)) {
    makeOwedChanges(siteId)
    if ((await (writes.get(siteId) ?? holdOf(siteId))) === false) return false
  }
  return true
}

/** Called whenever a change could not be stored. */
export function whenChangeFails(tryLater: () => void): void {
  onFailure = tryLater
}

function holdOf(siteId: string): Promise<void> | undefined {
  return [...holds].find((hold) => hold.siteId === siteId)?.ended
}

function firstOf(siteId: string): Owed | undefined {
  return owed.get(siteId)?.[0]
}

function dropFirst(siteId: string): void {
  const rest = owed.get(siteId)?.slice(1) ?? []
  if (rest.length > 0) owed.set(siteId, rest)
  else owed.delete(siteId)
}
