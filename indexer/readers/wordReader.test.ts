/*
 * Runs readDocx on a two-row table to pin how cells and rows are separated.
 */
import { expect, test } from 'vitest'
import { readDocx } from './wordReader.ts'
import { wordDocument } from '../testing/troublesomeFiles.ts'

test('a row of a table in a Word document stays together', async () => {
  const cells = ['A-001', 'Poser la porte'].map((text) => `<w:tc><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`)
  const { text } = await readDocx(wordDocument(`<w:tbl>${`<w:tr>${cells.join('')}</w:tr>`.repeat(2)}</w:tbl>`))
  // rowText joins the cells; textOf puts the blank line after each row.
  expect(text).toBe('A-001 · Poser la porte\n\nA-001 · Poser la porte')
})
