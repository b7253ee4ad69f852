import { expect, test } from 'vitest'
import { codeOf } from './siteCode.ts'

test.each([
  ['Résidence du Parc Fleuri', 'RPF'],
  ['École Élémentaire des Érables', 'EEE'],
  ['La Gare de Lyon', 'GAR'],
  ['Gymnase', 'GYM'],
  ['Îlot 7', 'ILO'],
  ['ZA', 'ZAX'],
  ['é', 'ÉXX'],
  ['7', '7XX'],
])('the site "%s" gets the code %s', (name, code) => {
  expect(codeOf(name)).toBe(code)
})
