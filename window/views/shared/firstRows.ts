import { startTransition, useEffect, useState } from 'react'

/** A list of no more rows is drawn whole. */
const SHORT = 12
/** A longer one begins with so many: the first frame has all the rest of the page to lay out. */
const FIRST = 1
const ROWS_A_TURN = 5

/**
 * The rows of a list that may be long: the first come at once, and the others some at a time. All of them in one frame
 * would hold up a click while the browser lays them out.
 */
export function useFirstRows<Row>(rows: readonly Row[]): readonly Row[] {
  const [count, setCount] = useState(rows.length <= SHORT ? SHORT : FIRST)
  const isWhole = count >= rows.length
  useEffect(() => {
    if (!isWhole) return waitForTurn(() => startTransition(() => setCount(count + ROWS_A_TURN)))
  }, [count, isWhole])
  return rows.slice(0, count)
}

/** The lists that want to grow, in the order in which they said so. One does with each frame. */
const waiting = new Set<() => void>()
let frame: number | undefined

function waitForTurn(grow: () => void): () => void {
  waiting.add(grow)
  frame ??= requestAnimationFrame(nextTurn)
  return () => {
    waiting.delete(grow)
    if (waiting.size > 0 || frame === undefined) return
    cancelAnimationFrame(frame)
    frame = undefined
  }
}

function nextTurn(): void {
  const [grow] = waiting
  waiting.delete(grow!)
  frame = waiting.size > 0 ? requestAnimationFrame(nextTurn) : undefined
  grow!()
}
