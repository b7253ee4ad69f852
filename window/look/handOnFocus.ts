import { firstControl, isFocusLost } from './useFocusAfter.ts'

/**
 * The `ref` of what goes away with the button that was pressed in it: the keyboard goes on at what takes its place, or
 * else at what stands nearest.
 */
export function handOnFocus(gone: HTMLElement | null): () => void {
  return () => {
    if (!gone?.contains(document.activeElement)) return
    // What holds it may go with it. If more goes, the user has left the screen.
    const places = [gone, gone.parentElement].flatMap((one) => placeOf(one) ?? [])
    // By then the page is as it will be.
    queueMicrotask(() => {
      if (isFocusLost()) places.map(controlNear).find(Boolean)?.focus({ preventScroll: true })
    })
  }
}

interface Place {
  parent: Element
  at: number
}

function placeOf(element: Element | null): Place | undefined {
  const parent = element?.parentElement
  return parent ? { parent, at: [...parent.children].indexOf(element) } : undefined
}

function controlNear({ parent, at }: Place): HTMLElement | null | undefined {
  if (!parent.isConnected) return null
  const around = [...parent.children]
  const shown = [...around.slice(at), ...around.slice(0, at).toReversed()].filter((one) => !one.matches('[hidden]'))
  return shown.map(firstControl).find(Boolean)
}
