import { expect, test } from 'vitest'
import type { Piece } from '../siteRecords.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { aPiece, aSite, TODAY } from './testSite.ts'
import { compose } from './composeWorksheet.ts'
import { quoteAhead } from './searchAhead.ts'
import { Rewrite } from './worksheetBuilder.ts'

test('a question of blanks alone gives nothing', () => {
  expect(() => compose(aSite(), ' \n\u00a0', 'F-001', '09:00:00')).toThrow('question_vide')
})

test('what was looked up for one question or for earlier pieces answers no other', () => {
  const pieces = [
    aPiece('NT-01', { text: 'La grue part lundi.' }),
    aPiece('NT-02', { text: 'Le carrelage est livré.' }),
  ]
  const cited = (site: WorksheetContext, asked: string) => {
    return compose(site, asked, 'F-001', '09:00:00').citations.flatMap(({ excerpts }) => excerpts)
  }
  const frozen = aSite({ pieces: Object.freeze([...pieces]) as Piece[] })
  Array.from(quoteAhead(frozen, ' la  grue ? '))
  expect(cited(frozen, 'la grue ?')).toEqual(['La grue part lundi.'])
  expect(cited(frozen, 'le carrelage ?')).toEqual(['Le carrelage est livré.'])

  const changing = aSite({ pieces })
  expect(cited(changing, 'la grue ?')).toEqual(['La grue part lundi.'])
  pieces[0] = aPiece('NT-03', { text: 'La grue reste.' })
  expect(cited(changing, 'la grue ?')).toEqual(['La grue reste.'])
})

test('a worksheet carries its reference, its day and the workflow that answered', () => {
  const worksheet = compose(aSite(), 'quoi sur la grue ?', 'F-012', '09:00:00')
  expect(worksheet).toMatchObject({
    id: 'f-kpr-f-012',
    ref: 'F-012',
    workflow: 'question',
    title: 'Quoi sur la grue ?',
    createdAt: `${TODAY}T09:00:00`,
    model: 'demo',
  })
  expect(worksheet).not.toHaveProperty('subtitle')
  expect(compose(aSite(), 'quoi sur la grue ?', 'F-013', '09:00:00', 'delta').workflow).toBe('delta')
})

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
  expect(builder.proposals.map(({ id, kind }) => `${id} ${kind}`)).toEqual([
    'f-p1 postpone',
    'f-p3 close',
    'f-p4 create',
    'f-p6 reminder',
    'f-p7 reminder',
  ])
})
