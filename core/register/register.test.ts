/*
 * Pins how six made-up actions, derived once for a fixed day and shared by both tests, are sorted,
 * counted and assigned to reports.
 */
import { expect, test } from 'vitest'
import type { ActionEntry } from '../siteRecords.ts'
import { deriveRegister, reportRefs, sortOpen } from './register.ts'
import { reportSections } from '../reports/actionsInReport.ts'
import { registerStats } from './countActions.ts'

const today = '2026-07-15'

/**
 * Followed by the deadline of A-002 they make a chain, 1 to 8 to 18 July, in which each next day
 * is later, so delaysOf counts both.
 */
const DELAYS = [
  { report: 5, previousDeadline: '2026-07-01' },
  { report: 6, previousDeadline: '2026-07-08' },
]
const actions = [
  anAction({ ref: 'A-001', openedInReport: 3 }),
  anAction({ ref: 'A-002', openedInReport: 3, deadline: '2026-07-18', postponements: DELAYS }),
  anAction({ ref: 'A-003', openedInReport: 2, deadline: '2026-07-13' }),
  anAction({ ref: 'A-004', openedInReport: 5, status: 'closed', closedInReport: 5, postponements: [{ report: 5 }] }),
  anAction({ ref: 'A-005', openedInReport: 3, status: 'closed', closedInReport: 4 }),
  anAction({ ref: 'A-006', openedInReport: 4 }),
]
const register = deriveRegister(actions, today)
const refs = (list: readonly { ref: string }[]) => list.map(({ ref }) => ref).join(' ')

test('open actions come by deadline, the undated last', () => {
  // A-001 and A-006 have no day and compare as equal, so the stable sort leaves them in the order
  // of the register.
  expect(refs(sortOpen(register))).toBe('A-003 A-002 A-001 A-006')
  expect(registerStats(register)).toEqual({ open: 4, late: 1, dueThisWeek: 1, closed: 2, postponed: 1 })
})

test('a report freezes what it opened and what it carries over, and names what it touched', () => {
  const { opened, carriedOver } = reportSections(register, 5)
  expect([refs(opened), refs(carriedOver)]).toEqual(['A-004', 'A-003 A-002 A-001 A-006'])
  // A-004 was opened, postponed and closed in report 5 and is still named once, since reportRefs
  // filters actions, not moves. A-002 gets in by its first postponement alone.
  expect(reportRefs({ number: 5 }, register)).toEqual(['A-002', 'A-004'])
})

function anAction(action: Partial<ActionEntry>): ActionEntry {
  return {
    id: 'a',
    siteId: 'kpr',
    ref: 'A-001',
    description: 'Poser les châssis',
    tradeCode: 'MEX',
    owner: 'Kerbat',
    openedInReport: 1,
    status: 'open',
    postponements: [],
    source: 'meeting',
    ...action,
  }
}
