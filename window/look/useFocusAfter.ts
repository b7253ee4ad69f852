import { type RefObject, useEffect, useRef } from 'react'

/**
 * When a change has taken away the button that had the focus, the keyboard goes on at the first control of what stands
 * in its place, or at that itself if it can take the focus.
 */
export function useFocusAfter<Place extends HTMLElement>(change: unknown): RefObject<Place | null> {
  const place = useRef<Place>(null)
  const before = useRef(change)
  useEffect(() => {
    if (before.current !== change && isFocusLost()) firstControl(place.current)?.focus({ preventScroll: true })
    before.current = change
  }, [change])
  return place
}

export function isFocusLost(): boolean {
  return document.activeElement === document.body || !document.activeElement
}

export function firstControl(place: Element | null): HTMLElement | null | undefined {
  const controls = 'button:not(:disabled), input:not(:disabled), textarea:not(:disabled), summary'
  return place?.matches(`${controls}, [tabindex]`)
    ? (place as HTMLElement)
    : place?.querySelector<HTMLElement>(controls)
}
