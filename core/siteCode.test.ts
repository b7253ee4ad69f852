import { expect, test } from 'vitest'
import { codeOf, freeCode } from './siteCode.ts'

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

test.each([
  ['HAL', [], 'HAL'],
  ['HAL', ['GYM', 'HAL'], 'HAL2'],
  ['HAL', ['HAL', 'HAL2', 'HAL4'], 'HAL3'],
  ['HAL', ['HAL', ...Array.from({ length: 8 }, (_, at) => `HAL${at + 2}`)], 'HA10'],
])('beside the codes %2$j, %1$s becomes %3$s', (code, taken, free) => {
  expect(freeCode(code, taken)).toBe(free)
})
