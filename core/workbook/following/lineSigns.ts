// What lines say, noted shortly, to be compared with what a file says later.

import { fingerprint } from '../../fingerprint.ts'
import type { RegisterRow } from '../../intakeRecords.ts'
import type { KnownList } from '../../siteState.ts'

/** A line has the same sign as long as nobody has changed it. */
export function signOf(row: RegisterRow): string {
  const { description, owner, place, deadline, deadlineCell = deadline, status, statusCell = '' } = row
  return fingerprint([description, owner, place, deadlineCell, status, statusCell].join('\n'))
}

export function signsOf(rows: readonly RegisterRow[], before = ''): string {
  return [...new Set([...before.split(' ').filter(Boolean), ...rows.map(signOf)])].join(' ')
}

/** The signs of what a state has otherwise than all before it; those of the last change as long as it has nothing. */
export function newsIn(rows: readonly RegisterRow[], { said = '', news = '' }: KnownList): string {
  const before = new Set(said.split(' '))
  const found = new Set(rows.map(signOf).filter((sign) => !before.has(sign)))
  return found.size > 0 ? [...found].join(' ') : news
}
