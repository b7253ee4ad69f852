/*
 * Issues the demonstration's report on a seeded French state after the user has closed A-121 and
 * moved A-124, then compares the register with what it was.
 */
import { beforeEach, expect, test } from 'vitest'
import { addReport } from './issueDemoReport.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { closeManually, postponeManually } from '../register/changeActions.ts'
import { seed } from '../initialState.ts'
import { getState, replaceState } from '../state.ts'

beforeEach(() => {
  followLanguage('fr')
  replaceState({ ...seed(), ready: true })
})

const action = (ref: string) => getState().actions.find((entry) => entry.ref === ref)!

test('the report of the day leaves alone what the user has already settled', () => {
  closeManually('A-121')
  postponeManually('A-124', '2026-07-24')
  const before = [action('A-121'), action('A-124')]
  addReport()
  // The second call must change nothing: one report 19, and four new actions rather than eight.
  addReport()
  expect([action('A-121'), action('A-124')]).toEqual(before)
  expect(getState().reports.filter(({ number }) => number === 19)).toHaveLength(1)
  const opened = getState().actions.filter(({ openedInReport }) => openedInReport === 19)
  expect(opened.map(({ ref }) => ref)).toEqual(['A-128', 'A-129', 'A-130', 'A-131'])
  // An action may lack a stakeholder only under the trade OPC.
  expect(opened.every(({ stakeholderId, tradeCode }) => stakeholderId || tradeCode === 'OPC')).toBe(true)
})
