import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { TERMS_TEXT, TERMS_VERSION } from './termsText.ts'

test('a changed text has another version', () => {
  const digest = createHash('sha256').update(`${TERMS_TEXT.fr}\n${TERMS_TEXT.en}`).digest('hex')
  expect(TERMS_VERSION).toBe(digest.slice(0, 16))
})

test('both texts say the same, line for line', () => {
  // What kind of line it is: a heading with its number, an underline, an item of a list, a paragraph, a gap.
  const shape = (text: string) =>
    text.split('\n').map((line) => /^Article \d+|^[=-](?=[=-])|^ {2}— /.exec(line)?.[0] ?? (line ? 'text' : ''))
  expect(shape(TERMS_TEXT.en)).toEqual(shape(TERMS_TEXT.fr))
  for (const text of Object.values(TERMS_TEXT)) {
    const lines = text.split('\n')
    for (const [at, line] of lines.entries()) {
      if (/^(?:=+|-+)$/.test(line)) expect(line).toHaveLength(lines[at - 1]!.length)
    }
    expect(text.match(/^Article \d+/gm)).toHaveLength(19)
  }
})
