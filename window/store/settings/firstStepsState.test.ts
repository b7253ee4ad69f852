/*
 * Takes the invitation through one sequence of reports, where each step relies on what the former
 * ones remembered.
 */
import { expect, test, vi } from 'vitest'
import { answerFirstIssuedInvitation, markFirstIssued } from './firstStepsState.ts'
import { getState } from '../state.ts'

test('only the first report issued on this machine owes an invitation, once', () => {
  markFirstIssued('parc', 'r1')
  markFirstIssued('gare', 'r2')
  expect(getState().firstIssued).toEqual({ siteId: 'parc', reportId: 'r1' })
  answerFirstIssuedInvitation()
  markFirstIssued('gare', 'r3')
  expect(getState().firstIssued).toBeNull()
  // Without storage the earlier answer cannot be read, so r4 counts as first and is shown straight
  // from the arguments.
  vi.stubGlobal('localStorage', undefined)
  markFirstIssued('gare', 'r4')
  vi.unstubAllGlobals()
  expect(getState().firstIssued).toEqual({ siteId: 'gare', reportId: 'r4' })
})
