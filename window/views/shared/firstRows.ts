import { startTransition, useEffect, useState } from 'react'

/** More than a window shows at once. */
const ROWS_AT_ONCE = 12

/**
 * The rows of a list that may be long: the first come at once, and some more with each frame. All of them in one frame
 * would hold up a click while the browser lays them out.
 */
export function useFirstRows<Row>(rows: readonly Row[]): readonly Row[] {
  const [count, setCount] = useState(ROWS_AT_ONCE)
  const isWhole = count >= rows.length
  useEffect(() => {
    if (isWhole) return
    const frame = requestAnimationFrame(() => startTransition(() => setCount(count + ROWS_AT_ONCE)))
    return () => cancelAnimationFrame(frame)
  }, [count, isWhole])
  return rows.slice(0, count)
}
