import { expect, test } from 'vitest'
import { compareRevisions, revisionOf } from './fileRevision.ts'

test.each([
  ['', '811c9dc5'],
  ['abc', '1a47e90b'],
  ['€', 'a93e2c4b'],
])('the text "%s" has the digest %s', (text, digest) => {
  expect(revisionOf({ path: '/Parc/a|b.pdf', date: '2026-07-15T08:00:00', size: 12, text })).toBe(
    `/Parc/a|b.pdf|2026-07-15T08:00:00|12|${digest}`,
  )
})

test.each([
  ['/Ancien/a|b.pdf|2026-07-15T08:00:00|12|1a47e90b', 'same'],
  ['/Parc/a|b.pdf|2026-07-16T08:00:00|12|1a47e90b', 'same-text'],
  ['/Parc/a|b.pdf|2026-07-15T08:00:00|12|811c9dc5', 'different'],
])('%s is %s', (other, expected) => {
  expect(compareRevisions('/Parc/a|b.pdf|2026-07-15T08:00:00|12|1a47e90b', other)).toBe(expected)
})
