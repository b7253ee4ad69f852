import { expect, test } from 'vitest'
import { tradeCodeOf } from './trades.ts'

test.each([
  ['Gros œuvre', 'GO'],
  ['GROS Œ', 'GO'],
  ['Plâtrerie / cloisons', 'PLA'],
  ['MENUISERIE INT.', 'MIN'],
  ['Électricité', 'ELEC'],
  ['vrd', 'VRD'],
  // Its first letters tell what the whole name doesn't.
  ['Peinture et papiers peints', 'PEI'],
  ['Gros œuvre / démolition', 'GO'],
  ['Menuiseries intérieures en chêne', 'MENUIS'],
  // Lots of their own, and what could be two.
  ['Plomberie', 'PLOMBE'],
  ['Extérieurs', 'EXTÉRI'],
  ['Menuiserie', 'MENUIS'],
  ['A', 'A'],
  ['02', '02'],
  ['', ''],
])('the lot "%s" has the code "%s"', (name, code) => {
  expect(tradeCodeOf(name)).toBe(code)
})
