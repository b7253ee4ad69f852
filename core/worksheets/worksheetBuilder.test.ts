/*
 * Checks the numbering in `Rewrite`: a piece cited again gets its first number back, while a
 * proposal uses up a number even when it is not kept.
 */
import { expect, test } from 'vitest'
import { aPiece, TODAY } from './testSite.ts'
import { Rewrite } from './worksheetBuilder.ts'

test('a piece keeps one citation, with each passage once', () => {
  const builder = new Rewrite('f')
  const [first, second] = [aPiece('NT-01'), aPiece('NT-02')]
  const numbers = [
    builder.cite(first, 'a'),
    builder.cite(second),
    builder.cite(first, 'a'),
    builder.cite(first, 'b'),
    builder.cite(first),
  ]
  expect(numbers).toEqual([1, 2, 1, 1, 1])
  expect(builder.citations.map((citation) => citation.excerpts)).toEqual([['a', 'b'], []])
  // `cite` marks a piece as read by itself, so `read` need not be called first.
  expect([...builder.readPieces]).toEqual(['nt-01', 'nt-02'])
})

test('the first proposal about an action or a description wins, and a dropped one keeps its number', () => {
  const builder = new Rewrite('f')
  const create = { kind: 'create', description: 'Nettoyer', tradeCode: 'GO', owner: '', deadline: TODAY } as const
  const letter = { kind: 'reminder', to: '', toName: '', company: 'Rozec', subject: '', body: '', refs: [] } as const
  for (const proposal of [
    { kind: 'postpone', ref: 'A-001', newDeadline: TODAY, reason: '' } as const,
    { kind: 'postpone', ref: 'A-001', newDeadline: '2026-08-01', reason: '' } as const,
    { kind: 'close', ref: 'A-001', reason: '' } as const,
    create,
    { ...create, owner: 'Autre' },
    { ...letter, refs: [] },
    { ...letter, refs: [] },
  ]) {
    builder.prop({ ...proposal, cites: [] })
  }
  // p2 falls to p1 despite its other date, since only kind and ref count, and p5 to p4, whose
  // description it shares. The close stays because its kind differs, and identical reminders are
  // never taken for repeats.
  expect(builder.proposals.map(({ id, kind }) => `${id} ${kind}`)).toEqual([
    'f-p1 postpone',
    'f-p3 close',
    'f-p4 create',
    'f-p6 reminder',
    'f-p7 reminder',
  ])
})
