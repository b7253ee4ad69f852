/*
 * Checks how a file is trimmed before it waits for a model: only the rows and the stretch of text
 * that a question will show may remain. Small builders supply a file, a register row and a
 * workbook list.
 */
import { expect, test } from 'vitest'
import type { IndexedFile, RegisterRow, WorkbookList } from '../../core/intakeRecords.ts'
import { askedOf, openCells } from './askAboutFile.ts'

const PLAN = 'Coupe AA sur la cage C, échelle 1/50, indice B, avec le calepinage des garde-corps.'

function aFile(name: string, file: Partial<IndexedFile>): IndexedFile {
  const found = { name, path: `/chantiers/Parc/${name}`, size: 1, date: '2026-07-15T08:00:00', ext: '' }
  return { ...found, kind: 'note', text: PLAN, pages: 1, toRead: false, ...file }
}

function aRow(ref: string, statusCell: string): RegisterRow {
  return {
    ref,
    description: `Action ${ref}`,
    tradeCode: 'GO',
    owner: 'Rozec',
    deadline: '',
    status: 'open',
    statusCell,
  }
}

function aList(rows: RegisterRow[]): WorkbookList {
  return { sheet: 'Suivi', headings: 'n° | action | etat', kind: 'actions', rows }
}

test('a file that waits keeps only what will be asked about', () => {
  // Row 0 has 301 characters, one over the limit, so it is left out. Of the 249 others the first
  // 200 stay, hence rows 1 to 200.
  const rows = Array.from({ length: 250 }, (_, i) => aRow(`A-${i}`, i === 0 ? 'x'.repeat(301) : `état ${i}`))
  const workbook = askedOf(aFile('suivi.xlsx', { lists: [aList(rows)] }))
  expect(workbook).toMatchObject({ text: '', lists: [{ rows: rows.slice(1, 201) }] })
  expect(openCells(workbook)).toHaveLength(200)
  expect(askedOf(aFile('long.pdf', { text: PLAN.repeat(2000) })).text).toHaveLength(400)
})
