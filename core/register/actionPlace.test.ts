import { expect, test } from 'vitest'
import { placeIn } from './actionPlace.ts'

// The full stop after "Appt B" is not part of the place, and "salle 3" would match if the title
// were not a meeting's.
test.each([
  ['Réserves de l’appartement 12', 'appartement 12'],
  ['Snags, Flat 2.01', 'Flat 2.01'],
  ['Appt B.', 'Appt B'],
  ['Réunion en salle 3', ''],
])('the title "%s" names the place "%s"', (title, place) => {
  expect(placeIn(title)).toBe(place)
})
