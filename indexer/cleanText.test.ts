import { expect, test } from 'vitest'
import { readEml } from './readers/mailReader.ts'
import { readDocx } from './readers/wordReader.ts'
import { wordDocument } from './testing/troublesomeFiles.ts'
import { clean, htmlText } from './cleanText.ts'

test.each([
  ['<p>La pose\nest faite</p><div>Merci<br>Paul</div>', 'La pose est faite\n\nMerci\nPaul'],
  ['<table><tr><td><p>A-001</p></td>\n<td>400</td></tr><tr><td></td><td>Roy</td></tr></table>', 'A-001 · 400\n\nRoy'],
  [
    'Le 28.<blockquote type="cite">Le 20.<blockquote>Quand ?</blockquote></blockquote>Paul',
    'Le 28.\n> Le 20.\n> Quand ?\n\nPaul',
  ],
  ['<blockquote>Un retrait.</blockquote>', 'Un retrait.'],
])('the lines of %j are those that its reader sees', (html, text) => {
  expect(clean(htmlText(html))).toBe(text)
})

test('a row of a table in a Word document stays together', async () => {
  const cells = ['A-001', 'Poser la porte'].map((text) => `<w:tc><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`)
  const { text } = await readDocx(wordDocument(`<w:tbl>${`<w:tr>${cells.join('')}</w:tr>`.repeat(2)}</w:tbl>`))
  expect(text).toBe('A-001 · Poser la porte\n\nA-001 · Poser la porte')
})

test('a mail of the year 3609 has no date', async () => {
  expect(await readEml(Buffer.from('Date: 1 Jan 3609 10:00:00 +0000\n\nBonjour'))).toMatchObject({ date: '' })
})
