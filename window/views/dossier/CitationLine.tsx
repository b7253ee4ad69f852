/*
 * Draws a line from a citation's mark in the text to its item in the side column. Leaders measures
 * before the first paint and again at each scroll or resize, and lineOf turns the elements'
 * rectangles into a path, or null when there is nothing to draw. The listeners last only as long
 * as a citation is pointed at.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import type { Cited } from './useCitation.ts'
import './CitationLine.css'

interface Line {
  path: string
  start: [x: number, y: number]
  end: [x: number, y: number]
}

/** The line from the citation that is pointed at to its piece beside the page. */
export function Leaders({ root, cited }: { root: RefObject<HTMLElement | null>; cited: Cited | null }) {
  const [line, setLine] = useState<Line | null>(null)
  useLayoutEffect(() => {
    const workbench = root.current
    if (!workbench || !cited) return
    const draw = (): void => {
      const next = lineOf(workbench, cited)
      // An equal path keeps the old object, and React then has nothing to redraw.
      setLine((shown) => (shown?.path === next?.path ? shown : next))
    }
    // Before the screen is painted, or the line would trail behind what scrolls.
    const follow = (): void => flushSync(draw)
    draw()
    // Scroll events of inner elements do not bubble; capturing lets one listener here hear the
    // panes inside.
    workbench.addEventListener('scroll', follow, { capture: true, passive: true })
    addEventListener('resize', follow)
    return () => {
      workbench.removeEventListener('scroll', follow, { capture: true })
      removeEventListener('resize', follow)
    }
  }, [root, cited])
  // The last line stays in the state once the pointer has left, so `cited` is checked as well.
  if (!cited || !line) return null
  return (
    <svg className="leaders" aria-hidden>
      <g key={line.path}>
        <path d={line.path} pathLength={1} />
        {[line.start, line.end].map(([x, y]) => (
          <circle key={x} cx={x} cy={y} r={2.2} />
        ))}
      </g>
    </svg>
  )
}

/** In the workbench's own coordinates, which may be shown scaled. Null while either end is out of sight. */
function lineOf(workbench: HTMLElement, { n, mark: pointed }: Cited): Line | null {
  // The marked element may have been replaced by a render; the first mark with the same number
  // then stands in.
  const mark = pointed?.isConnected ? pointed : workbench.querySelector(`[data-cite-mark="${n}"]`)
  const item = workbench.querySelector(`[data-cite-item="${n}"]`)
  const table = workbench.querySelector('.table-body')
  const column = workbench.querySelector('.citations')
  if (!mark || !item || !table || !column || isTransparent(mark, workbench)) return null
  const [R, M, I, T, L] = [workbench, mark, item, table, column].map((element) => element.getBoundingClientRect()) as [
    DOMRect,
    DOMRect,
    DOMRect,
    DOMRect,
    DOMRect,
  ]
  if (isBeyond(M, T) || isBeyond(I, L)) return null
  // Rectangles are measured as shown, offsetWidth as laid out. A workbench 1000 wide shown at 500
  // gives 2, so a mark ending 100 from its left edge starts the line at 201. A width of 0 would
  // divide by zero.
  const scale = R.width === 0 ? 1 : workbench.offsetWidth / R.width
  const start: Line['start'] = [(M.right - R.left) * scale + 1, (M.top + M.height / 2 - R.top) * scale]
  const end: Line['end'] = [(I.left - R.left) * scale + 6, (I.top - R.top) * scale + 14]
  const turn = (T.right - R.left) * scale - 10
  // Across to `turn`, 10 inside the table's right edge, then up or down, then across to the item:
  // M201 40H590V90H640.
  return { path: `M${start.join(' ')}H${turn}V${end[1]}H${end[0]}`, start, end }
}

/**
 * Looks at the vertical alone; an element partly in view, or just touching the edge, is not
 * beyond.
 */
function isBeyond(inner: DOMRect, outer: DOMRect): boolean {
  return inner.bottom < outer.top || inner.top > outer.bottom
}

/** Its part of the worksheet has not arrived yet. */
function isTransparent(element: Element, workbench: Element): boolean {
  // Opacity is not inherited, so a faded-out ancestor shows only when each one is asked in turn.
  for (let at: Element | null = element; at && at !== workbench; at = at.parentElement) {
    if (getComputedStyle(at).opacity === '0') return true
  }
  return false
}
