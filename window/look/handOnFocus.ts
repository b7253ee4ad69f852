import { firstControl, isFocusLost } from './useFocusAfter.ts'

/**
 * The `ref` of what goes away with the button that was pressed in it: the keyboard goes on at what takes its place, or
 * else at what stands nearest.
 */
export function handOnFocus(gone: HTMLElement | null): () => void {
  return () => {
    if (!gone?.contains(document.activeElement)) return
    const places = placesAround(gone)
    // By then the page is as it will be.
    queueMicrotask(() => {
      if (!isFocusLost()) return
      for (const { parent, at } of places) {
        const around = [...parent.children]
        const nearest = [...around.slice(at), ...around.slice(0, at).toReversed()]
        const next = parent.isConnected && nearest.map((one) => firstControl(one)).find(Boolean)
        if (next) return next.focus({ preventScroll: true })
      }
    })
  }
}

/** Where it stands in what holds it, and where that stands. */
function placesAround(element: Element): { parent: Element; at: number }[] {
  const { parentElement: parent } = element
  return parent ? [{ parent, at: [...parent.children].indexOf(element) }, ...placesAround(parent)] : []
}
