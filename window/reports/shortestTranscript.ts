import type { DraftSource } from '../../core/siteState.ts'

const SHORTEST_TEXT = 21

/** A pasted text as the source of a report; null while it is too short to tell of a meeting. */
export function textSource(text: string): DraftSource | null {
  return text.trim().length >= SHORTEST_TEXT ? { kind: 'text', text } : null
}
