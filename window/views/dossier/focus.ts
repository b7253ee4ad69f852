import { type RefObject, useEffect, useRef } from 'react'
import type { WorkbenchView } from './dossierNavigation.ts'

/** Of many cited pieces the later ones are drawn a moment after the first. */
const FRAMES_TO_WAIT = 60

/**
 * What was pressed to change the centre often goes with it. The focus then moves on to the title of what is shown, and
 * on the way back from a piece to the citation that led there.
 */
export function useKeptFocus(root: RefObject<HTMLElement | null>, view: WorkbenchView): void {
  const before = useRef(view)
  useEffect(() => {
    const from = before.current
    before.current = view
    if (from === view) return
    const leftPiece = from.type === 'piece' && view.type === 'worksheet' ? from.id : null
    let frame = 0
    const look = (waited: number): void => {
      const workbench = root.current
      if (!workbench || !isLost(document.activeElement)) return
      const citations = [...workbench.querySelectorAll<HTMLElement>('.citation-piece')]
      const citation = citations.find(({ dataset }) => dataset.piece === leftPiece)
      if (citation) return citation.focus()
      if (leftPiece && waited < FRAMES_TO_WAIT) frame = requestAnimationFrame(() => look(waited + 1))
      else focusTitle(workbench)
    }
    look(0)
    return () => cancelAnimationFrame(frame)
  }, [root, view])
}

function isLost(focused: Element | null): boolean {
  return !focused || focused === document.body || focused.closest('.table-waiting') !== null
}

function focusTitle(workbench: HTMLElement): void {
  const title = [...workbench.querySelectorAll<HTMLElement>('.table-body h1')].find((heading) => !isLost(heading))
  if (!title) return
  title.tabIndex = -1
  title.focus({ preventScroll: true })
}
