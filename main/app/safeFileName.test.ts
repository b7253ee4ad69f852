/*
 * Checks how fileNameOn replaces, drops and cuts characters.
 */
import { expect, test } from 'vitest'
import { fileNameOn } from './safeFileName.ts'

// In the long name with an extension, 116 letters and the 4 characters of ".pdf" make 120.
test.each([
  ['CR..2026', 'CR2026'],
  ['../a', '_a'],
  ['....', 'document'],
  ['a:|b', 'a_b'],
  [' Plan RDC.pdf ', 'Plan RDC.pdf'],
  [`${'é'.repeat(200)}.pdf`, `${'é'.repeat(116)}.pdf`],
  ['x'.repeat(121), 'x'.repeat(120)],
])('"%s" is filed as "%s"', (name, safe) => {
  expect(fileNameOn(name)).toBe(safe)
})
