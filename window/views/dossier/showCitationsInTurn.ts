import type { Worksheet } from '../../../core/worksheetRecords.ts'

interface Step {
  /** Milliseconds after the worksheet appeared. */
  at: number
  /** The citation to show; null after the last. */
  n: number | null
}

/** How the citations of a fresh worksheet are shown one after the other, once its parts have arrived. */
export function citationWalk({ sections, citations }: Pick<Worksheet, 'sections' | 'citations'>): Step[] {
  if (citations.length === 0) return []
  const start = 700 + 140 * Math.min(sections.length, 6)
  const shown = citations.slice(0, 8)
  return [...shown.map(({ n }, i) => ({ at: start + i * 380, n })), { at: start + shown.length * 380 + 200, n: null }]
}
