import { expect, test } from 'vitest'
import { DOSSIER } from '../../../core/demo/demoDossier.ts'
import { kindCounts } from './KindFilters.tsx'

test('the kinds are counted in their own order', () => {
  const kinds = ['photos', 'email', 'report', 'email'] as const
  expect(kindCounts(kinds.map((kind) => ({ ...DOSSIER.pieces[0]!, kind })))).toEqual([
    { kind: 'report', count: 1 },
    { kind: 'email', count: 2 },
    { kind: 'photos', count: 1 },
  ])
})
