import { expect, test } from 'vitest'
import { EXT_READABLE } from './acceptedFiles.ts'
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

test('only documents that can be read are listed', () => {
  const extensions = ['.pdf', '.msg', '.csv', '.heic', '.doc', '.dwg', '.zip']
  expect(extensions.filter((extension) => EXT_READABLE.has(extension))).toEqual(['.pdf', '.msg', '.csv', '.heic'])
  expect(EXT_READABLE.size).toBe(17)
})
