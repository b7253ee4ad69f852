/*
 * Covers initials from empty, three-word and blank-padded names, and a placeholder recognised
 * despite surrounding blanks.
 */
import { expect, test } from 'vitest'
import { definedName, initials } from './firmAndCoordinator.ts'

test.each([
  ['', 'OP'],
  ['Camille Le Goff', 'CL'],
  ['  bureau chantier équipe ', 'BC'],
])('initials of "%s": %s', (name, expected) => expect(initials(name)).toBe(expected))

test('a placeholder counts as no name', () => {
  expect(definedName('  OPC ', 'OPC')).toBe('')
})
