import { getState, set, type Toast } from './state.ts'

const SHOWN_MS = 5200
let lastId = 0

/** Says something in passing. */
export function toast(title: string, detail?: string, kind: Toast['kind'] = 'info'): void {
  const id = ++lastId
  set((state) => {
    state.toasts = [...state.toasts, { id, title, kind, ...(detail !== undefined && { detail }) }]
  }, false)
  setTimeout(() => remove((notice) => notice.id === id), SHOWN_MS)
}

/** Takes back a notice, by its title or its detail, that has turned out wrong or has had its time. */
export function withdrawToast(words: string): void {
  remove(({ title, detail }) => title === words || detail === words)
}

function remove(isMeant: (notice: Toast) => boolean): void {
  const meant = getState().toasts.find(isMeant)
  if (!meant) return
  set((state) => {
    state.toasts = state.toasts.filter((notice) => notice !== meant)
  }, false)
}
