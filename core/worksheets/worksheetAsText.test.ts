/*
 * Pins the exact text worksheetText gives for one section holding a table, a list and an empty
 * block, with emphasis, references and citations among the runs.
 */
import { expect, test } from 'vitest'
import { worksheetText } from './worksheetAsText.ts'
import type { Worksheet } from '../worksheetRecords.ts'

test('a worksheet reads as plain text', () => {
  const worksheet = {
    title: 'Points en souffrance',
    sections: [
      {
        title: 'Échéances',
        blocks: [
          { kind: 'table', columns: ['Action', 'Retard'], rows: [[[{ ref: 'A-003' }], ['2 j ', { cite: 1 }]]] },
          { kind: 'list', items: [[{ em: 'Kerbat' }, ' : ', { strong: 'poser' }]] },
          { kind: 'empty', text: 'Rien de plus.' },
        ],
      },
    ],
  } as unknown as Worksheet
  // The space before [1] comes from the run '2 j ', since runs join without a separator.
  expect(worksheetText(worksheet)).toBe(
    'Points en souffrance\n\nÉCHÉANCES\nA-003 | 2 j [1]\n— Kerbat : poser\nRien de plus.',
  )
})
