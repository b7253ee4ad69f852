import { expect, test } from 'vitest'
import type { Piece } from '../siteRecords.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { aPiece, aSite, TODAY } from './testSite.ts'
import { compose } from './composeWorksheet.ts'
import { quoteAhead } from './searchAhead.ts'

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
