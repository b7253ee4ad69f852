import { expect, test } from 'vitest'
import { ignoredSegment } from './ignoredFilesAndFolders.ts'

test.each([
  ['.git', true],
  ['.DS_Store', true],
  ['~$Planning.xlsx', true],
  ['Comptes-rendus', true],
  ['Comptes-Rendus', false],
  ['Boi\u0302te envoye\u0301e', true],
  ['Planning.xlsx', false],
])('the name %s is skipped: %s', (name, skipped) => {
  expect(ignoredSegment(name)).toBe(skipped)
})
