/*
 * Plays the arrivals of the demonstration on a newly seeded state and checks that the visit and
 * the email come once. The calls share that state, so their order matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { addOcr, emailArrival, fieldArrival, type OcrSample } from './demoArrivals.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { seed } from '../initialState.ts'
import { getState, replaceState } from '../state.ts'

beforeEach(() => {
  followLanguage('fr')
  replaceState({ ...seed(), ready: true })
})

test('the morning of the demonstration arrives once', () => {
  expect(fieldArrival().map(({ ref }) => ref)).toEqual(['PH-23', 'NT-10'])
  expect(fieldArrival()).toEqual([])
  expect(emailArrival()).toMatchObject({ ref: 'EM-04', meta: expect.stringMatching(/ · à trier$/) })
  expect(emailArrival()).toBeNull()
  // The journal puts its latest entry first.
  expect(getState().journal.map(({ title }) => title)).toEqual([
    'Email lu dans la boîte du chantier',
    'Le terrain est arrivé',
  ])
  const sample = { ref: 'NT-11', kind: 'note', rows: [{ text: 'a' }, { text: 'b' }], commitments: [], refs: [] }
  const read = () => addOcr(sample as unknown as OcrSample)
  // The second reading finds NT-11 taken and gets the next number of its kind.
  expect([read(), read()]).toMatchObject([{ ref: 'NT-11', text: 'a b' }, { ref: 'NT-12' }])
})
