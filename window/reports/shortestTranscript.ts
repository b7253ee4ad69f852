import type { DraftSource } from '../../core/siteState.ts'

const SHORTEST_TEXT = 21

export function textSource(text: string): DraftSource | null {
  return text.trim().length >= SHORTEST_TEXT ? { kind: 'text', text } : null
}
