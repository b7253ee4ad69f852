import { expect, test } from 'vitest'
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
