import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, vi } from 'vitest'

interface Drawn {
  /** Where on the page it stands. */
  host: HTMLElement
  /** Draws another screen in its place, or the same one with other properties. */
  show: (screen: ReactNode) => void
  close: () => void
}

const open = new Set<Drawn>()

/**
 * Puts a screen on the page until the test ends. It changes when the test lets it, by `act`; a `live` one changes by
 * itself, as in the window, and the test waits for what it should show.
 */
export function render(screen: ReactNode, { live = false } = {}): Drawn {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', !live)
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  const step = (change: () => void): void => (live ? change() : act(change))
  const drawn: Drawn = {
    host,
    show: (next) => step(() => root.render(next)),
    close() {
      if (!open.delete(drawn)) return
      step(() => root.unmount())
      host.remove()
    },
  }
  open.add(drawn)
  drawn.show(screen)
  return drawn
}

afterEach(() => {
  for (const drawn of open) drawn.close()
})
