/*
 * Adds a notice to the state and takes it out by its id after 5200 ms, both as unsaved writes, so
 * that it also shows on a read-only site.
 */
import { getState, set, type Toast } from './state.ts'

const SHOWN_MS = 5200
let lastId = 0

/** Says something in passing. */
export function toast(title: string, detail?: string, kind: Toast['kind'] = 'info'): void {
  const id = ++lastId
  set((state) => {
    state.toasts = [...state.toasts, { id, title, kind, ...(detail !== undefined && { detail }) }]
  }, false)
  setTimeout(() => {
    // Another state may have been shown since; without the notice there is nothing to write or
    // draw.
    if (!getState().toasts.some((notice) => notice.id === id)) return
    set((state) => {
      state.toasts = state.toasts.filter((notice) => notice.id !== id)
    }, false)
  }, SHOWN_MS)
}
