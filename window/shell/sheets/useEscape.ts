import { useEffect, useEffectEvent } from 'react'

/** Escape, pressed anywhere in the window. */
export function useEscape(then: () => void): void {
  const pressed = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape') then()
  })
  useEffect(() => {
    addEventListener('keydown', pressed)
    return () => removeEventListener('keydown', pressed)
  }, [])
}
