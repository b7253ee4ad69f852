import { type RefObject, useEffect, useRef } from 'react'

/**
 * When a change has taken away the button that had the focus, the keyboard goes on at the first control of what stands
 * in its place, or at that itself if it can take the focus.
 */
export function useFocusAfter<Place extends HTMLElement>(change: unknown): RefObject<Place | null> {
  const place = useRef<Place>(null)
  const before = useRef(change)
  useEffect(() => {
    const isLost = document.activeElement === document.body || !document.activeElement
    if (before.current !== change && isLost) firstControl(place.current)?.focus({ preventScroll: true })
    before.current = change
  }, [change])
  return place
}

function firstControl(place: HTMLElement | null): HTMLElement | null | undefined {
  const controls = 'button:not(:disabled), input:not(:disabled)'
  return place?.matches(`${controls}, [tabindex]`) ? place : place?.querySelector<HTMLElement>(controls)
}
