/*
 * Lays one change at a time over a base worksheet and checks the section marks and the `unchanged`
 * flag that `compareWorksheets` returns. The two are independent: several rows keep both sections
 * unchanged and still expect false.
 */
import { expect, test } from 'vitest'
import { demoDraft } from '../../core/demo/demoQuestion.ts'
import type { Worksheet, WorksheetSection } from '../../core/worksheetRecords.ts'
import { compareWorksheets } from './compareWorksheets.ts'

const section = (title: string, text: string): WorksheetSection => ({ title, blocks: [{ kind: 'p', inline: [text] }] })
const [ANSWER, HISTORY] = [section('1. Réponse', 'Le 24 juillet.'), section('2. Historique', 'Rien.')]
/**
 * The first citation has two excerpts, so that their order can be changed; the second covers an
 * empty list.
 */
const CITED = [
  { n: 1, pieceId: 'em-02', excerpts: ['a', 'b'] },
  { n: 2, pieceId: 'ma-05', excerpts: [] },
]
const CLOSE = {
  id: 'p1',
  status: 'proposed' as const,
  kind: 'close' as const,
  ref: 'A-124',
  reason: 'Livré',
  cites: [1, 2],
}
const BEFORE: Worksheet = { ...demoDraft().draft, sections: [ANSWER, HISTORY], citations: CITED, proposals: [CLOSE] }
/**
 * One mark for each of the two sections in `BEFORE`.
 */
const SAME = 'unchanged unchanged'

test.each<[string, Partial<Worksheet>, string, boolean]>([
  [
    'another numbering and other blanks',
    { sections: [section('1) RÉPONSE', ' Le 24\njuillet.'), HISTORY] },
    SAME,
    true,
  ],
  [
    'a small letter in a text',
    { sections: [section('Réponse', 'le 24 juillet.'), HISTORY] },
    'rewritten unchanged',
    false,
  ],
  ['a section for another', { sections: [section('Suite', 'Rien.'), ANSWER] }, 'added unchanged removed', false],
  ['a section less', { sections: [ANSWER] }, 'unchanged removed', false],
  ['excerpts in another order', { citations: [{ ...CITED[0]!, excerpts: ['B', 'a'] }, CITED[1]!] }, SAME, true],
  ['citations in another order', { citations: CITED.toReversed() }, SAME, false],
  ['the same proposal', { proposals: [{ ...CLOSE, id: 'x', reason: 'livré', cites: [2, 1] }] }, SAME, true],
  ['a proposal for another action', { proposals: [{ ...CLOSE, ref: 'A-125' }] }, SAME, false],
  ['another title', { title: 'Cage C' }, SAME, false],
])('a review with %s', (_, change, marks, unchanged) => {
  // The change replaces whole properties of `BEFORE`. With sections 'Suite' and 'Réponse', the
  // marks are 'added unchanged' in the new order, followed by 'removed' for 'Historique'.
  const comparison = compareWorksheets(BEFORE, { ...BEFORE, ...change })
  expect([comparison.sections.map(({ kind }) => kind).join(' '), comparison.unchanged]).toEqual([marks, unchanged])
})
