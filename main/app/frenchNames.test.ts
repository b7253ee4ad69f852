/*
 * Pins down the translation of stored French JSON: member names, closed sets of values, and texts
 * that must stay.
 */
import { expect, test } from 'vitest'
import { migrateFromFrench } from './frenchNames.ts'

test.each([
  ['{"statut":"soldee"}', '{"status":"closed"}'],
  ['{"statut":["ouverte",["soldee"],"autre"]}', '{"status":["open",["closed"],"autre"]}'],
  ['{"texte":"brouillon","etat":{"nom":"brouillon"}}', '{"text":"brouillon","state":{"name":"brouillon"}}'],
  ['"brouillon"', '"brouillon"'],
  [
    '{"crs":[{"cr":1}],"reports":[{"report":null}]}',
    '{"reports":[{"report":1}],"postponements":[{"postponement":null}]}',
  ],
  ['{"ouverte":1,"x":true,"ouvertes":2}', '{"open":2,"x":true}'],
  [
    '{"constructor":1,"kind":"toString","__proto__":{"nom":""}}',
    '{"constructor":1,"kind":"toString","__proto__":{"name":""}}',
  ],
])('%s becomes %s', (french, english) => {
  // Compared as text, so that the order of members counts as well and `__proto__` has to survive
  // as a member of its own.
  expect(JSON.stringify(migrateFromFrench(JSON.parse(french)))).toBe(english)
})
