/*
 * Runs integrateEmail and closeManually on a freshly seeded French state: refs come back on the
 * first integration, an empty list on the second, and a refusal must leave nothing behind.
 */
import { beforeEach, expect, test } from 'vitest'
import { integrateEmail } from './integrateDemoMail.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { closeManually } from '../register/changeActions.ts'
import { seed } from '../initialState.ts'
import { getState, replaceState, set } from '../state.ts'

beforeEach(() => {
  followLanguage('fr')
  replaceState({ ...seed(), ready: true })
})

test('a mail is integrated whole or not at all, and once', () => {
  expect(integrateEmail('em-kpr-1')).toEqual(['A-118'])
  expect(integrateEmail('em-kpr-1')).toEqual([])
  expect(integrateEmail('em-kpr-3')).toEqual(['A-128'])
  expect(getState().pieces.find(({ id }) => id === 'em-kpr-3')?.meta).not.toContain('à trier')

  // The extra new action goes in front, so it is carried out before the commitment that A-124
  // refuses.
  set((state) => {
    state.emails = state.emails.map((email) => ({
      ...email,
      commitments: [{ description: 'x', owner: 'y', disposition: 'new-action' }, ...email.commitments],
    }))
  })
  closeManually('A-124')
  const before = getState()
  expect(() => integrateEmail('em-kpr-2')).toThrow('action_soldee:A-124')
  // toBe compares identity, so even an equal copy of the state would fail.
  expect(getState()).toBe(before)
})
