import { expect, test } from 'vitest'
import { anAction } from '../../../core/worksheets/testSite.ts'
import { seed } from '../initialState.ts'
import { codeTrades } from './cutTrades.ts'

test('a trade that was cut after six letters has its code, and the site’s own lots keep their names', () => {
  const actions = ['GROS Œ', 'PLÂTRE', 'PLOMBE', 'GO'].map((code) => anAction(code, { tradeCode: code }))
  const state = { ...seed(), actions }
  codeTrades(state)
  expect(state.actions.map(({ tradeCode }) => tradeCode)).toEqual(['GO', 'PLA', 'PLOMBE', 'GO'])
})
