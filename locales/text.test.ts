import { expect, test } from 'vitest'
import { texts } from './pair.ts'
import { textOf, translator } from './text.ts'

test('a text that one language lacks, or whose placeholders differ, does not compile', () => {
  // @ts-expect-error The English text is missing.
  texts({ a: ['Bonjour'] })
  // @ts-expect-error The English text has another placeholder.
  texts({ a: ['Bonjour {{name}}', 'Hello {{who}}'] })
  expect(textOf('no.such.key', 'fr')).toBe('no.such.key')
})

test('a text is asked for by a key that exists, with the values that it takes', () => {
  const t = translator('en')
  expect(t('common.quote', { text: 'abc' })).toBe('“abc”')
  // @ts-expect-error There is no such text.
  t('common.quotes')
  // @ts-expect-error The value is missing.
  t('common.quote')
  // @ts-expect-error The text has no such placeholder.
  t('common.quote', { txt: 'abc' })
})
