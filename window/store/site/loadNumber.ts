/**
 * Grows with every load that begins. Whoever waits for an answer remembers it, and drops the answer when it has changed:
 * the user may have opened another site.
 */
export let loadNumber = 0

export function nextLoadNumber(): number {
  return ++loadNumber
}
