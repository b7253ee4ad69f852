/*
 * Checks how verdicts on files reach the pieces and the register. Each test first reads files in
 * through `addFiles`, so that their pieces, and the actions that workbook rows become, exist
 * before `applyJudged` is called. The verdict names a file by its path and carries a revision
 * computed from that file, since a revision that differs makes the verdict be skipped.
 */
import { expect, test } from 'vitest'
import { beginWithParc } from '../../testing/openSites.ts'
import { revisionOf } from '../../../core/fileRevision.ts'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import { aFile, aRow, aWorkbook } from '../../testing/sampleFiles.ts'
import { addAction } from '../register/changeActions.ts'
import { getState, set } from '../state.ts'
import { addFiles } from './addFiles.ts'
import { applyJudged } from './applyJudgments.ts'

const NOTE = aFile('visite_du 14.txt')

beginWithParc()

const read = (...files: IndexedFile[]) => addFiles(files, 'indexing', 'parc')
const pieceOf = (file: IndexedFile) => getState().pieces.find(({ href }) => href === file.path)!

test('a verdict is about one state of a file, and makes a handled piece wait again', () => {
  read(NOTE)
  const { id } = pieceOf(NOTE)
  const [first, second] = ['A-001', 'A-002'].map((actionRef) => ({
    ...{ actionRef, description: 'Fait', owner: 'Rozec', disposition: 'close-action' as const },
  }))
  // The piece counts as handled while it holds only A-001. The verdict below names that commitment
  // once more, beside a new one.
  set((state) => {
    state.commitmentsProcessed = [id]
    state.pieces = state.pieces.map((piece) => ({ ...piece, commitments: [first!] }))
  })
  const verdict = { siteId: 'parc', path: NOTE.path, patch: { commitments: [first!, second!] } }
  // Same path, but the revision is that of another text, so this verdict is dropped and the piece
  // keeps its single commitment.
  applyJudged({ ...verdict, revision: revisionOf({ ...NOTE, text: 'Avant' }) })
  expect(pieceOf(NOTE).commitments).toHaveLength(1)
  applyJudged({ ...verdict, revision: revisionOf(NOTE) })
  // A-001 is not added twice and is marked processed, because it had been dealt with. A-002 is
  // open, so the piece as a whole waits again.
  expect(pieceOf(NOTE)).toMatchObject({
    commitments: [{ processed: true }, { actionRef: 'A-002' }],
    commitmentsProcessed: false,
  })
  expect(getState().commitmentsProcessed).toEqual([])
})

test('a row that is judged done closes the action that it became, not the one whose number it bears, and says why', () => {
  // Takes the number A-001 first, so that the row below, which bears A-001 too, becomes A-002.
  addAction({ description: 'Trier la benne', deadline: '2026-07-24' })
  const statusCell = 'nickel, vu avec le gardien'
  const file = aWorkbook('suivi.xlsx', [aRow('Poser la porte', { ref: 'A-001', statusCell })])
  read(file)
  const done = {
    description: 'Poser la porte',
    owner: 'Rozec',
    actionRef: 'A-001',
    disposition: 'close-action',
  } as const
  applyJudged({ siteId: 'parc', path: file.path, revision: revisionOf(file), patch: { commitments: [done] } })
  expect(pieceOf(file).commitments).toMatchObject([{ actionRef: 'A-002', description: statusCell }])
})

test('what was judged done in last week’s list is not while this week’s has it to be done again', () => {
  // Index 0 gives S20 of 2026-07-10 and index 1 gives S21 of 2026-07-20, so the second list is the
  // later word on the same row.
  const [last, now] = ['nickel', 'à reprendre'].map((statusCell, week) =>
    aWorkbook(`suivi S2${week}.xlsx`, [aRow('Poser la porte', { statusCell })], {
      date: `2026-07-${week + 1}0T08:00:00`,
    }),
  )
  read(last!, now!)
  const done = { description: 'Poser la porte', owner: 'Rozec', disposition: 'close-action' } as const
  applyJudged({ siteId: 'parc', path: last!.path, revision: revisionOf(last!), patch: { commitments: [done] } })
  expect(getState().pieces.flatMap(({ commitments = [] }) => commitments)).toEqual([])
})

test('a row of a list that came again under another name is judged for its own action', () => {
  // Numbers follow the position in the list, so the first row of each list bears A-01 and the
  // number alone cannot tell the actions apart.
  const list = (name: string, ...rows: string[]) =>
    aWorkbook(
      name,
      rows.map((text, at) => aRow(text, { ref: `A-0${at + 1}` })),
    )
  const again = list('archi S25.xlsx', 'Peindre le hall', 'Vernir la rampe')
  for (const file of [list('suivi.xlsx', 'Poser la porte'), list('archi S24.xlsx', 'Peindre le hall'), again])
    read(file)
  const [own, architects] = getState().actions
  expect([own?.ref, architects?.description]).toEqual(['A-01', 'Peindre le hall'])
  const done = {
    description: 'Peindre le hall',
    owner: 'Rozec',
    actionRef: 'A-01',
    disposition: 'close-action',
  } as const
  applyJudged({ siteId: 'parc', path: again.path, revision: revisionOf(again), patch: { commitments: [done] } })
  expect(pieceOf(again).commitments).toMatchObject([{ actionRef: architects?.ref }])
})
