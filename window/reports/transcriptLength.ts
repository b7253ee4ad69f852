import type { DraftSource } from '../../core/siteState.ts'

// In characters.
const SHORTEST_TRANSCRIPT = 21
/** The model is given no more of it. */
export const LONGEST_TRANSCRIPT = 120_000

/** A pasted text as the source of a report; null while it is too short to tell of a meeting. */
export function textSource(text: string): DraftSource | null {
  return text.trim().length >= SHORTEST_TRANSCRIPT ? { kind: 'text', text } : null
}

/** They show the user how far the model has read. */
export function lastWords(text: string): string {
  return text.slice(-120).trim().split(/\s+/).slice(-12).join(' ')
}
