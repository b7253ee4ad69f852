import { expect, test } from 'vitest'
import { carryOver, namedAgain, openedActions } from './updateRegister.ts'
import type { ActionEntry } from '../siteRecords.ts'
import type { ReportComposition } from '../siteState.ts'
import { anAction, inDays, TODAY } from '../worksheets/testSite.ts'

const drafted = (postponed: ReportComposition['postponed']) => ({
  report: { number: 7, date: '2026-07-15' },
  postponed,
})

const moved = { report: 7, saidAt: '2026-07-15', reason: 'repris' }

test.each([
  // had          meeting named   has then      postponed
  ['2026-07-10', '2026-07-24', '2026-07-24', [{ ...moved, previousDeadline: '2026-07-10' }]],
  ['2026-07-10', '2026-07-10', '2026-07-10', []],
  ['2026-07-10', undefined, '2026-07-10', []],
  [undefined, '2026-07-24', '2026-07-24', [moved]],
  [undefined, undefined, undefined, [moved]],
])('due %s, an action for which the meeting named %s is due %s', (before, deadline, after, postponements) => {
  const register = [anAction('A-1', { deadline: before }), anAction('A-2', { status: 'closed' })]
  const named = [{ ref: 'A-1', ...(deadline && { deadline }) }, { ref: 'A-2' }]
  const [moved, closed] = carryOver(register, drafted(named), 'repris')
  expect(moved).toMatchObject({ deadline: after, postponements })
  expect(moved?.dayNamedInReport).toBe(deadline && 7)
  expect(closed).toBe(register[1])
})

const SINCE = { openedAt: '2026-07-16T09:00:00' }

function movedTo(deadline: string, on: string, saidAt?: string, byList?: true): Partial<ActionEntry> {
  const said = { ...(saidAt && { saidAt }), ...(byList && { byList }) }
  return { deadline, postponements: [{ report: 6, at: `${on}T09:00:00`, ...said }] }
}

test.each<[string, Partial<ActionEntry>, string | undefined, boolean]>([
  ['the day that it had', { deadline: '2026-07-10' }, '2026-07-10', false],
  ['another one by now', { deadline: '2026-07-21' }, '2026-07-10', true],
  ['one where it had none', { deadline: '2026-07-21' }, '', true],
  ['none any more', {}, '2026-07-10', true],
  ['one that was set after an earlier version’s draft', movedTo('2026-07-21', '2026-07-16'), undefined, true],
  ['one that was set between meeting and draft', movedTo('2026-07-21', '2026-07-16'), '2026-07-21', true],
  ['one that was set on the day of the meeting', movedTo('2026-07-21', '2026-07-15'), '2026-07-21', false],
  ['one that a mail or a list said before it', movedTo('2026-07-21', '2026-07-16', '2026-07-14'), '2026-07-21', false],
  ['such a one, taken up after the draft', movedTo('2026-07-21', '2026-07-17', '2026-07-14'), '2026-07-10', false],
  ['one from a mail of its very day', movedTo('2026-07-21', '2026-07-16', '2026-07-15'), '2026-07-21', true],
  ['one from a list of its very day', movedTo('2026-07-21', '2026-07-16', '2026-07-15', true), '2026-07-21', false],
  ['one with which it was opened since', { ...SINCE, deadline: '2026-07-21' }, '2026-07-21', true],
])('an action that has %s keeps it against what the meeting was heard to say: %s', (_, action, before, stays) => {
  const register = [anAction('A-1', action)]
  const named = drafted([{ ref: 'A-1', deadline: '2026-08-02', ...(before !== undefined && { before }) }])
  expect(carryOver(register, named, '')[0]?.deadline).toBe(stays ? action.deadline : '2026-08-02')
  expect(namedAgain(register, named)).toMatchObject([stays ? { moves: false, stays: true } : { moves: true }])
})

test.each([
  ['for which the meeting named a day', { deadline: '2026-08-02', before: '2026-07-10' }, true],
  ['that was closed before the draft', {}, true],
  ['that the meeting itself settled', { before: '2026-07-10' }, false],
])('an action %s, and that is closed by now, stays closed, and the draft tells of it: %s', (_, said, isTold) => {
  const register = [anAction('A-1', { status: 'closed' })]
  const named = drafted([{ ref: 'A-1', ...said }])
  expect(carryOver(register, named, '')).toEqual(register)
  expect(namedAgain(register, named).map(({ isClosed }) => isClosed)).toEqual(isTold ? [true] : [])
})

test('a new action takes a free reference, and is the one that the coordinator’s own list has brought since', () => {
  const drafts = [
    anAction('A-003', { openedInReport: 7, stakeholderId: 'roy' }),
    anAction('A-004', { description: 'Trier', deadline: TODAY }),
  ]
  const listed = { openedInReport: 0, importedAfterReport: 6 }
  const register = (...added: ActionEntry[]) => ({
    actions: [anAction('A-002'), ...added],
    retired: [{ ref: 'A-005' }],
  })
  const opened = (...added: ActionEntry[]) =>
    openedActions(register(...added), drafts).map(({ ref, openedInReport, deadline }) => [
      ref,
      openedInReport,
      deadline,
    ])
  expect(opened()).toEqual([
    ['A-003', 7, undefined],
    ['A-004', 1, TODAY],
  ])
  expect(opened(anAction('A-003', { ...listed, description: 'Peindre' }))).toEqual([
    ['A-004', 7, undefined],
    ['A-006', 1, TODAY],
  ])
  // The list may call the firm by the initials of its man.
  for (const called of [{}, { owner: 'LR', stakeholderId: 'roy' }]) {
    expect(opened(anAction('A-003', { ...listed, ...called, deadline: inDays(3) }))).toEqual([
      ['A-003', 7, inDays(3)],
      ['A-004', 1, TODAY],
    ])
  }
})
