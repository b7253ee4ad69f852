import { getState } from '../state.ts'
import { loadNumber } from './loadNumber.ts'

// How far the open site's folder has been read.

/** The requests for a pass that are not answered yet: the folder is being listed. */
let listing = 0
/** The load for which the folder is compared with the dossier. */
let catchingUp: number | undefined

/** Whether the open site's folder may hold something that the dossier lacks. */
export function isFolderBeingRead(): boolean {
  return listing > 0 || isCatchingUp() || getState().indexing !== null
}

/** Whether what has changed in it while nobody watched is still being told. */
export function isCatchingUp(): boolean {
  return catchingUp === loadNumber
}

export function noteListing(change: 1 | -1): void {
  listing += change
}

export function noteCatchingUp(): void {
  catchingUp = loadNumber
}

export function noteCaughtUp(): void {
  catchingUp = undefined
}
