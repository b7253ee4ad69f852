import { refuse } from '../../core/failureCodes.ts'
import { bridge } from './bridge.ts'
import { t } from './interfaceLanguage.ts'
import { settleChanges, whenChangeFails } from './site/changeSite.ts'
import { serialize } from './site/serializeSite.ts'
import { type DeskState, getState, whenChanged } from './state.ts'
import { toast } from './showNotices.ts'

// The open site saves by itself, a moment after the first change that is not saved yet, and again every 5 s while it cannot.

/** With the time that a save takes, a cut costs a quarter of a second. What changes meanwhile goes with it. */
const PERSIST_MS = 150
const RETRY_MS = 5000
/** The user is reminded of a failure that lasts, but not at every attempt. */
const REMINDER_MS = 60_000

let timer: ReturnType<typeof setTimeout> | undefined
let isSaving = false
/** When the first change came that no save has taken yet, 0 when there is none. */
let firstUnsaved = 0
let toldAt = 0
/** Counts the changes of the open site, and up to which of them it is stored. */
let changes = 0
let stored = 0

whenChanged(() => {
  changes += 1
  persist()
})

whenChangeFails(() => {
  if (!timer) schedule(RETRY_MS)
})

/** Schedules a save of the open site. */
export function persist(): void {
  if (!isSavable(getState())) return
  const now = Date.now()
  // The clock may have been set back since.
  firstUnsaved = Math.min(firstUnsaved || now, now)
  schedule(Math.max(0, firstUnsaved + PERSIST_MS - now))
}

/**
 * Saves the open site now, and what is still to be written into other sites. Fails when any of it could not
 * be stored; it is then tried again by itself.
 */
export async function persistNow(): Promise<void> {
  const done = await Promise.allSettled([saveOpenSite(), settleChanges()])
  const failure = done.find((part) => part.status === 'rejected')
  if (failure) throw failure.reason
  toldAt = 0
}

/** Saves the open site alone. */
export async function saveOpenSite(): Promise<void> {
  clearTimeout(timer)
  timer = undefined
  firstUnsaved = 0
  const state = getState()
  if (!isSavable(state)) return
  const upTo = changes
  try {
    if (!(await bridge().saveState(state.site.id, serialize(state)))) refuse('state_save_failed')
    stored = Math.max(stored, upTo)
  } catch (error) {
    // Even where nothing has changed since the last save, what the site holds now is not known to be stored.
    stored = -1
    if (!timer) schedule(RETRY_MS)
    throw error
  }
}

/** Asked right before the state is replaced: what came during the last save would be lost. */
export function hasUnsavedChanges(): boolean {
  return isSavable(getState()) && changes > stored
}

function isSavable(state: DeskState): boolean {
  return bridge().native && state.ready && !state.frozen
}

function schedule(delay: number): void {
  clearTimeout(timer)
  timer = setTimeout(() => {
    timer = undefined
    void persistInTurn()
  }, delay)
}

/** A slow disk must not gather saves: the next one takes all that came meanwhile. */
async function persistInTurn(): Promise<void> {
  if (isSaving) return
  isSaving = true
  await persistNow().catch(tellFailure)
  isSaving = false
  if (firstUnsaved && !timer) persist()
}

function tellFailure(): void {
  const now = Date.now()
  if (now - toldAt < REMINDER_MS) return
  toldAt = now
  toast(t('store.saveFailed.title'), t('store.saveFailed.detail'))
}
