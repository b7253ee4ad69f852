/*
 * Each sample goes through `typeset` and comes back as a flat string in which square brackets mark
 * the groups that no line may part, so that the expected text shows the grouping at a glance. The
 * second block adds a tail and tries its limit.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { typeset } from './typeset.tsx'

const shown = (text: string, tail?: string) =>
  renderToStaticMarkup(<>{typeset(text, tail)}</>).replace(/<span class="nowrap">(.*?)<\/span>/g, '[$1]')

test.each([
  ['Quand est livrée la cage C ?', 'Quand est livrée la [cage C ?]'],
  ['Zone B reprise (2 Ko)', '[Zone B] reprise [(2 Ko)]'],
  ['« Pose semaine 30. »', '[« Pose] semaine [30. »]'],
  ['Relances — trois : deux ; une !', '[Relances —] [trois :] [deux ;] [une !]'],
  ['en retard de 5 j · reportée ×1', 'en retard de [5 j ·] reportée ×1'],
  ['livrées le 24 juillet, 3 non lues', 'livrées le [24 juillet,] [3 non] lues'],
  ['dans Réglages › Confidentialité', 'dans [Réglages ›] Confidentialité'],
  ['Réunion n° 19 à 9h00', 'Réunion [n° 19] à 9h00'],
  ['deux  espaces et\nune ligne : A-001\nici', 'deux  espaces et\nune [ligne :] A-001\nici'],
  ['reprendre (A-001), puis A-002 — relevés', 'reprendre [(A-001),] puis [A-002 —] relevés'],
  ['le rapport HAL2-007 est parti', 'le rapport [HAL2-007] est parti'],
  ['Bonjour', 'Bonjour'],
  ['', ''],
])('%s', (text, expected) => {
  expect(shown(text)).toBe(expected)
  // With the brackets taken out, the input must be back character for character, double spaces and
  // line breaks included.
  expect(shown(text).replaceAll(/[[\]]/g, '')).toBe(text)
})

test('a citation mark stays with the last word', () => {
  expect(shown('le point est porté', '3')).toBe('le point est [porté3]')
  expect(shown('Fermée', '3')).toBe('[Fermée3]')
  // 200 characters are past the 40 below which the last word is framed, so word and mark get no
  // brackets.
  const endless = '_'.repeat(200)
  expect(shown(`Tél. ${endless}`, '3')).toBe(`Tél. ${endless}3`)
})
