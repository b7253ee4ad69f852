/*
 * Pins the readable extensions by a sample and by their count.
 */
import { expect, test } from 'vitest'
import { EXT_READABLE } from './acceptedFiles.ts'

test('only documents that can be read are listed', () => {
  const extensions = ['.pdf', '.msg', '.csv', '.heic', '.doc', '.dwg', '.zip']
  expect(extensions.filter((extension) => EXT_READABLE.has(extension))).toEqual(['.pdf', '.msg', '.csv', '.heic'])
  // 5 named directly, 4 of text and 8 of images.
  expect(EXT_READABLE.size).toBe(17)
})
