/*
 * Checks which names of files and folders are skipped.
 */
import { expect, test } from 'vitest'
import { ignoredSegment } from './ignoredFilesAndFolders.ts'

test.each([
  ['.git', true],
  ['.DS_Store', true],
  ['~$Planning.xlsx', true],
  ['Enregistrements', true],
  ['enregistrements', false],
  ['Comptes-rendus', false],
  ['Boi\u0302te envoye\u0301e', true],
  ['Planning.xlsx', false],
])('the name %s is skipped: %s', (name, skipped) => {
  expect(ignoredSegment(name)).toBe(skipped)
})
