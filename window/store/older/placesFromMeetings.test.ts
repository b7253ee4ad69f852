import { expect, test } from 'vitest'
import { seed } from '../initialState.ts'
import { forgetMeetings } from './placesFromMeetings.ts'

test('the number of a meeting no longer is the place of a list, flats still are', () => {
  const list = { files: [], headings: 'action', kind: 'actions' as const, lines: [], isIn: true }
  const folderLists = ['CR-12', 'Palier 4', '13-24', undefined].map((place, at) => ({
    ...list,
    id: `l-00${at}`,
    ...(place && { place }),
  }))
  const state = { ...seed(), folderLists }
  forgetMeetings(state)
  expect(state.folderLists.map(({ place }) => place)).toEqual([undefined, 'Palier 4', '13-24', undefined])
})
