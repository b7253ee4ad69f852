import { expect, test } from 'vitest'
import { normalize } from './withoutAccents.ts'

test('a folded text keeps letters, digits, hyphens and single spaces', () => {
  const characters = Array.from({ length: 0xd800 }, (_, code) => `${String.fromCharCode(code)}x`).join(' ')
  const plain = characters
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replaceAll('œ', 'oe')
    .replace(/æ/g, 'ae')
  expect(normalize(characters)).toBe(plain.replace(/[^a-z0-9-]+/g, ' ').trim())
  expect(normalize('  Gros œuvre — l’ÉTANCHÉITÉ\n(lot 5-B) ')).toBe('gros oeuvre l etancheite lot 5-b')
})
