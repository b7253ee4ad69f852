// What the texts of both languages need to agree with a number, and to leave out what isn't known.

/** French takes the plural above 1, English the singular only at exactly 1. */
export const pluriel = (count: number) => (count > 1 ? 's' : '')
export const plural = (count: number) => (count === 1 ? '' : 's')

/** English: "once", "twice", "3 times". */
export function timesWord(times: number): string {
  if (times === 1) return 'once'
  return times === 2 ? 'twice' : `${times} times`
}

/** What is known, in brackets; nothing when nothing is. Report 0 stands for the time before the first one. */
export function aside(facts: readonly (string | 0 | undefined)[]): string {
  const known = facts.filter(Boolean)
  return known.length > 0 ? ` (${known.join(', ')})` : ''
}
