/*
 * Gives a tag its next ref, above the highest number held.
 */
import type { DeskState } from '../state.ts'

/** PH-13 after PH-07 and PH-12. */
export function nextRef(state: Pick<DeskState, 'pieces'>, tag: string): string {
  const numbers = state.pieces
    .filter((piece) => piece.ref.startsWith(`${tag}-`))
    .map((piece) => Number.parseInt(piece.ref.slice(tag.length + 1), 10) || 0)
  // The 0 starts an empty tag at 01.
  return `${tag}-${String(Math.max(0, ...numbers) + 1).padStart(2, '0')}`
}
