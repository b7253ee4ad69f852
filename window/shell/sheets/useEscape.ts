/*
 * Keeps one stack for the whole module, onto which mounting pushes and from which unmounting
 * removes, so that Escape reaches the last entry alone.
 */
import { useEffect, useEffectEvent } from 'react'

const open: (() => void)[] = []

/** Escape, pressed anywhere in the window. Only what opened last takes it. */
export function useEscape(then: () => void): void {
  const close = useEffectEvent(then)
  useEffect(() => {
    const own = (): void => close()
    const onKey = (event: KeyboardEvent): void => {
      if (event.key !== 'Escape' || open.at(-1) !== own) return
      event.preventDefault()
      event.stopPropagation()
      own()
    }
    open.push(own)
    // Capturing lets this run before handlers further down, which then never get the key.
    addEventListener('keydown', onKey, true)
    return () => {
      open.splice(open.indexOf(own), 1)
      removeEventListener('keydown', onKey, true)
    }
  }, [])
}
