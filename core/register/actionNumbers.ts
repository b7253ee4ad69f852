import type { ActionEntry } from '../siteRecords.ts'

/** One more than the highest reference: gaps are never filled, for a number that was given keeps its meaning. */
export function nextActionRef(actions: readonly Pick<ActionEntry, 'ref'>[]): string {
  const highest = actions.reduce((max, action) => Math.max(max, numberOf(action)), 0)
  return `A-${String(highest + 1).padStart(3, '0')}`
}

/** The number in an action's reference. A higher one was given later. */
export function numberOf({ ref }: Pick<ActionEntry, 'ref'>): number {
  return Number.parseInt(ref.replace(/^A-/, ''), 10) || 0
}

export function actionId(siteId: string, ref: string): string {
  return `a-${siteId}-${ref.toLowerCase()}`
}
