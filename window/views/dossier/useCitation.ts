import { type RefObject, useCallback, useLayoutEffect, useState } from 'react'
import type { Worksheet } from '../../../core/worksheetRecords.ts'

/** The citation that is pointed at, and the very mark where it was one. */
export interface Cited {
  n: number
  mark: Element | null
}

/** Points at a citation, or with null at none. */
export type OnCite = (n: number | null, mark?: Element) => void

export function useCitation(): { cited: Cited | null; cite: OnCite } {
  const [cited, setCited] = useState<Cited | null>(null)
  const cite = useCallback<OnCite>((n, mark) => setCited(n === null ? null : { n, mark: mark ?? null }), [])
  return { cited, cite }
}

/** Marks the number that is pointed at, in the text and beside it, without drawing either again. */
export function useMarks(root: RefObject<HTMLElement | null>, n: number | null, worksheet: Worksheet | null): void {
  useLayoutEffect(() => {
    if (n === null) return
    const marked = root.current?.querySelectorAll(`[data-cite-mark="${n}"], [data-cite-item="${n}"]`) ?? []
    for (const element of marked) element.classList.add('is-cited')
    return () => {
      for (const element of marked) element.classList.remove('is-cited')
    }
  }, [root, n, worksheet])
}
