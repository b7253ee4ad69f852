import { startTransition, useEffect, useState } from 'react'
import { afterNextFrame } from '../../store/afterNextFrame.ts'

/** A value that follows a frame late: where several parts of the screen change at once, all in one frame would be felt. */
export function useLagging<Value>(value: Value): Value {
  const [shown, setShown] = useState(value)
  useEffect(() => {
    if (shown === value) return
    let isWanted = true
    void afterNextFrame().then(() => isWanted && startTransition(() => setShown(value)))
    return () => void (isWanted = false)
  }, [value, shown])
  return shown
}
