import type { Piece } from './siteRecords.ts'

/** Newest first. A moment comes before the bare day of the same date. */
export function sortFeed(pieces: readonly Piece[]): Piece[] {
  return [...pieces].sort((a, b) => (a.date === b.date ? 0 : a.date < b.date ? 1 : -1))
}
