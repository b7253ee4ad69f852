import { expect, test } from 'vitest'
import { textOf, texts } from './text.ts'

test('a text that one language lacks, or whose placeholders differ, does not compile', () => {
  // @ts-expect-error The English text is missing.
  texts({ a: ['Bonjour'] })
  // @ts-expect-error The English text has another placeholder.
  texts({ a: ['Bonjour {{name}}', 'Hello {{who}}'] })
  expect(textOf('no.such.key', 'fr')).toBe('no.such.key')
})
