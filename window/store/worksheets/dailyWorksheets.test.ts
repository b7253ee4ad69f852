/*
 * Follows the morning round through sites where it isn't due, an interruption halfway, and the
 * next day, with fake timers to stop it between two questions.
 */
import { expect, test, vi } from 'vitest'
import { beginWithDemo, openDemo } from '../../testing/openSites.ts'
import { morningRound, scheduleRounds } from './dailyWorksheets.ts'
import { getState, set } from '../state.ts'

beginWithDemo()

test('the morning round asks once a day, where something is open, one question after the other', async () => {
  const round = async () => {
    // Two calls at once: the second finds the round of this load under way and answers 0.
    const asked = Promise.all([morningRound(), morningRound()])
    await vi.advanceTimersByTimeAsync(100)
    return asked
  }
  const asked = () => getState().worksheets.map(({ workflow }) => workflow)
  expect(await round()).toEqual([0, 0])
  openDemo({ mode: 'real', actions: getState().actions.filter(({ status }) => status === 'closed') })
  expect(await round()).toEqual([0, 0])
  expect(getState().lastRound).toBeNull()

  openDemo({ mode: 'real', today: '2026-12-26' })
  void morningRound()
  expect(asked()).toEqual([])
  // One timer at a time, so that the loop ends after the first question and before the second.
  for (let turn = 0; turn < 10 && asked().length === 0; turn++) await vi.advanceTimersToNextTimerAsync()
  expect(asked()).toEqual(['reminders'])
  // The site is archived, and brought back the same day.
  set((state) => void (state.frozen = 'archived'), false)
  await vi.advanceTimersByTimeAsync(100)
  // A saving write would be skipped here, as the site is still frozen when it is made.
  set((state) => void (state.frozen = null), false)
  // One, because today's reminders sheet is already there and only the other question is left.
  expect(await round()).toEqual([1, 0])
  expect(asked()).toEqual(['outstanding', 'reminders'])
  expect(getState().journal[0]?.title).toBe('Tournée du matin — 2 feuilles planifiées')
  expect(await round()).toEqual([0, 0])

  scheduleRounds()
  vi.setSystemTime('2026-12-27T09:00:00')
  // More than 30 minutes after the user was last seen, a sign starts a round: the day moves on and
  // 2 sheets become 4.
  dispatchEvent(new Event('focus'))
  await vi.advanceTimersByTimeAsync(100)
  expect(getState()).toMatchObject({ today: '2026-12-27', lastRound: '2026-12-27', worksheets: { length: 4 } })
})
