import { useEffect, useState } from 'react'

/** Tells, after a wait, whether the screen that asked is still there. */
export function useShown(): () => boolean {
  const [screen] = useState({ shown: false })
  useEffect(() => {
    screen.shown = true
    return () => void (screen.shown = false)
  }, [screen])
  return () => screen.shown
}
