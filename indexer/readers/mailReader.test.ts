/*
 * Exercises readEml with a date that parses but lies impossibly far ahead.
 */
import { expect, test } from 'vitest'
import { readEml } from './mailReader.ts'

test('a mail of the year 3609 has no date', async () => {
  expect(await readEml(Buffer.from('Date: 1 Jan 3609 10:00:00 +0000\n\nBonjour'))).toMatchObject({ date: '' })
})
