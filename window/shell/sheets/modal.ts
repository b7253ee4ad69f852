import { type RefObject, useEffect, useRef } from 'react'

const FOCUSABLE =
  'a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), [tabindex]:not([tabindex="-1"])'

/** Makes a sheet truly modal while `active`: all that is not in it takes no click, no key and no focus. */
export function useModalSheet(active = true): RefObject<HTMLDivElement | null> {
  const sheet = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (active && sheet.current) return makeModal(sheet.current)
  }, [active])
  return sheet
}

function makeModal(sheet: HTMLElement): () => void {
  const before = document.activeElement
  const still: HTMLElement[] = []
  const makeInert = (element: Node): void => {
    if (!(element instanceof HTMLElement) || element.inert || element.contains(sheet)) return
    element.inert = true
    still.push(element)
  }
  for (let part: HTMLElement = sheet; part !== document.body && part.parentElement; part = part.parentElement) {
    for (const sibling of part.parentElement.children) if (sibling !== part) makeInert(sibling)
  }
  sheet.focus({ preventScroll: true })

  const cycle = (event: KeyboardEvent): void => {
    if (event.key !== 'Tab') return
    const next = nextStop(sheet, event.shiftKey)
    if (!next) return
    event.preventDefault()
    next.focus()
  }
  document.addEventListener('keydown', cycle, true)

  // What appears beside the sheet meanwhile, such as a notice, is out of reach too.
  const observer = new MutationObserver((changes) => {
    for (const { target, addedNodes } of changes) {
      if (target.contains(sheet) && target !== sheet) for (const added of addedNodes) makeInert(added)
    }
  })
  observer.observe(document.documentElement, { childList: true, subtree: true })

  return () => {
    observer.disconnect()
    document.removeEventListener('keydown', cycle, true)
    for (const element of still) element.inert = false
    if (before instanceof HTMLElement) before.focus()
  }
}

/** Where Tab leads from the sheet's edge; nothing where the browser's own next stop is right. */
function nextStop(sheet: HTMLElement, backwards: boolean): HTMLElement | undefined {
  const focused = document.activeElement
  const stops = [...sheet.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (stop) => stop === focused || stop.getClientRects().length > 0,
  )
  const edge = backwards ? stops[0] : stops.at(-1)
  if (edge && focused !== sheet && focused !== edge && sheet.contains(focused)) return undefined
  return (backwards ? stops.at(-1) : stops[0]) ?? sheet
}
