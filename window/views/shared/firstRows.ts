import { useDeferredValue } from 'react'

/** More than a window shows at once. */
const FIRST_ROWS = 12

/** The rows of a list that may be long: the first come at once, the others follow without holding up a click. */
export function useFirstRows<Row>(rows: readonly Row[]): readonly Row[] {
  return rows.slice(0, useDeferredValue(rows.length, FIRST_ROWS))
}
