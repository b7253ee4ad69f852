/*
 * Checks pairs of French and English work descriptions for which sayTheSame must, or must not,
 * find the content of one within the other.
 */
import { expect, test } from 'vitest'
import { sayTheSame } from './sayTheSame.ts'

// “S12” and “S14” drop out as moments and “livraison” matches “livrer” by “livr”, whereas “R+1”
// and “R+2” stay as numbers and keep their lines apart.
test.each([
  ['Poser les plinthes du palier', 'Plinthes palier à poser', true],
  ['Poser les plinthes du palier', 'Poser les plinthes du palier, relancé le 12/03 (2e rappel)', true],
  ['Fit the handrail, chased 4 March', 'Fit the handrail to the landing', true],
  ['Livraison de la cuve – S12', 'Livrer la cuve – S14', true],
  ['Carreler le logt 12', 'Logement 12 à carreler', true],
  ['Carreler les appts témoins', 'Carreler les appartements témoins', true],
  ['Reprendre l’enduit du mur', 'Reprendre l’enduit du plafond', false],
  ['Commander les stores', 'Poser les stores', false],
  ['Vernir la rampe R+1', 'Vernir la rampe R+2', false],
  ['Vernir la rampe, cage A', 'Vernir la rampe, cage B', false],
  ['Régler la porte 12', 'Régler la porte 14', false],
  // One word doesn't answer for two.
  ['Fixer l’interrupteur et l’interphone', 'Fixer l’interphone', true],
  ['Date d’intervention, interphone', 'Date d’intervention, ascenseur', false],
  ['Stores', 'Stores du hall', false],
])('“%s” and “%s” are one: %s', (one, other, expected) => {
  // Either text may be the one that says more, so the answer mustn't depend on the order.
  expect([sayTheSame(one, other), sayTheSame(other, one)]).toEqual([expected, expected])
})

// NUMBERED starts a run of letters only where no letter precedes. If it could start at each
// letter, the time would grow with the square of the length.
test('a word without end holds nobody up', () => {
  expect(sayTheSame('a'.repeat(1_000_000), 'Poser les stores')).toBe(false)
})
