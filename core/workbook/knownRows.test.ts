/*
 * Runs short register lines through actionsOfRows and compares, row by row, which action each one
 * is taken for. The table cases share REGISTER and vary the path and the lines; the last test
 * builds actions of its own and varies the file's name. Expected values stand in the order of the
 * rows, so a match on the wrong row fails too.
 */
import { expect, test } from 'vitest'
import type { RegisterRow } from '../intakeRecords.ts'
import { actionsOfRows } from './knownRows.ts'
import { anAction } from '../worksheets/aSite.ts'

function row(line: string): RegisterRow {
  // The defaults fill only cells that are absent: "| Nettoyer la cage A" gives ref '' and owner
  // Roy, while an empty third cell would stay empty.
  const [ref = '', description = '', owner = 'Roy'] = line.split('|').map((cell) => cell.trim())
  return { ref, description, owner, tradeCode: 'TCE', deadline: '', status: 'open' }
}

function imported(ref: string, line: string) {
  const { description, owner, ref: written } = row(line)
  // The action's ref and the number written in the workbook are kept apart: A-003 comes from a row
  // with no number.
  return anAction(ref, { description, owner, fromRow: { path: 'suivi', ref: written, description, owner } })
}

/**
 * A-004 is given no fromRow, so it may answer for a row of any list, as the "export" case needs.
 */
const REGISTER = [
  imported('A-001', 'A-001 | Poser la porte'),
  imported('A-002', 'A-002 | Peindre le hall'),
  imported('A-003', '| Nettoyer la cage A'),
  anAction('A-004', { description: 'Livrer le carrelage', owner: 'Roy' }),
]
const [DOOR, HALL, STAIRS] = ['A-001 | Poser la porte', 'A-002 | Peindre le hall', '| Nettoyer la cage A']

test.each([
  ['a numbered row that is reworded', 'suivi', [DOOR, 'A-002 | Finitions de l’entrée'], 'A-001 A-002'],
  ['the same in a copy', 'suivi v2', [DOOR, 'A-002 | Finitions de l’entrée', STAIRS], 'A-001 A-002 A-003'],
  [
    'another list that counts from A-001',
    'réserves',
    ['A-001 | Changer la vitre', 'A-002 | Régler le store'],
    'new new',
  ],
  ['a number that the register gave meanwhile', 'suivi', [DOOR, HALL, 'A-004 | Trier la benne'], 'A-001 A-002 new'],
  ['a row that gets a number', 'suivi', ['A-010 | Nettoyer la cage A'], 'A-003'],
  ['a row that gets another owner', 'suivi', ['| Nettoyer la cage A | Durand'], 'A-003'],
  ['a row that gets more words', 'suivi', ['| Nettoyage de la cage A avant les OPR'], 'A-003'],
  ['a row in the place of one that is gone', 'suivi', ['| Nettoyer la cage B'], 'new'],
  ['the same work for another firm', 'suivi', [STAIRS, '| Nettoyer la cage A | Durand'], 'A-003 new'],
  ['the same work asked for again', 'suivi', [HALL, 'A-009 | Poser la porte'], 'A-002 new'],
  [
    'a line put in above',
    'suivi',
    ['A-001 | Trier', 'A-002 | Poser la porte', 'A-003 | Peindre le hall'],
    'new A-001 A-002',
  ],
  ['an export that was written in', 'export', [DOOR, 'A-004 | Livrer le carrelage du hall'], 'A-001 A-004'],
])('%s', (_, path, lines, expected) => {
  const actions = actionsOfRows(REGISTER, lines.map(row), path)
  // A row without an action reads "new", which keeps its place in the joined text.
  expect(actions.map((action) => action?.ref ?? 'new').join(' ')).toBe(expected)
})

test('the same defects of another flat are others; a copy of the list, reworded here and there, holds the same', () => {
  // The leading bar leaves the ref empty, so only words and file names can decide.
  const lines = ['Joint manquant', 'Porte qui frotte', 'Prise non fixée', 'Plinthe décollée'].map((text) => `| ${text}`)
  const path = '/Résidence du Parc/Réserves appt 12 S24.xlsx'
  const before = lines.map((line, at) => {
    const { description, owner } = row(line)
    return anAction(`A-00${at + 1}`, { description, owner, fromRow: { path, ref: '', description, owner } })
  })
  const known = (file: string, rows = lines) =>
    actionsOfRows(before, rows.map(row), `/Résidence du Parc/${file}`).filter((action) => action).length
  expect(known('Réserves appt 14 S24.xlsx')).toBe(0)
  // Here the flat's number stands in the folder's name.
  expect(known('Appt 14/Réserves.xlsx')).toBe(0)
  expect(known('Relances du Parc.xlsx')).toBe(4)
  // One line of four is reworded and S24 becomes S25, yet all four must be found.
  expect(known('Réserves appt 12 S25.xlsx', [...lines.slice(0, 3), '| Plinthe décollée – relance'])).toBe(4)
})
