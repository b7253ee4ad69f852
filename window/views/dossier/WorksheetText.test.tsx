/*
 * Checks that rows longer than the list of heads lose no cell: the missing heads are drawn empty,
 * and so are the missing cells of a short row.
 */
import { expect, test } from 'vitest'
import { render } from '../../testing/render.tsx'
import { renderBlock } from './WorksheetText.tsx'

test('a table shows the cells for which a model gave no head', () => {
  const rows = [[['GO'], ['12 juillet'], ['Dalle coulée']], [['ELEC']]]
  const { host } = render(<>{renderBlock({ kind: 'table', columns: ['Lot'], rows }, 0)}</>)
  const lines = [...host.querySelectorAll('tr')].map((row) => [...row.children].map((cell) => cell.textContent))
  expect(lines).toEqual([
    ['Lot', '', ''],
    ['GO', '12 juillet', 'Dalle coulée'],
    ['ELEC', '', ''],
  ])
})
