import { expect, test } from 'vitest'
import { fateOf } from './correctedNotes.ts'

const LINES = ['Visite du 12 janvier', 'Rozec : A-001 repoussée au 16/01', 'Petit : A-002 terminée']
const [, line] = LINES

test.each([
  // what became of the second line                                                     its promise
  ['A line was added', [...LINES, 'Morel : A-003 au 20/01'], 'stands'],
  ['It was moved', [LINES[0], LINES[2], line], 'stands'],
  ['Another firm was meant', LINES.with(1, 'Petit : A-001 repoussée au 16/01'), 'corrected'],
  ['It was taken out', [LINES[0], LINES[2]], 'corrected'],
  ['The end was cleared away', [LINES[0]], 'cleared'],
  ['All was cleared away', ['Visite du 19 janvier', 'Petit : A-004 au 30/01'], 'cleared'],
])('%s', (_, after, fate) => {
  expect(fateOf(line, LINES.join('\n'), after.join('\n\n'))).toBe(fate)
})

test.each([
  ['Rozec : A-001 repoussée au 23/01', 'corrected'],
  ['Rozec : A-002 repoussée au 23/01', 'cleared'],
  ['', 'cleared'],
])('of a last line that became "%s" nobody can tell, unless it is much alike', (after, fate) => {
  expect(fateOf(line, `Notes\n${line}`, `Notes\n${after}\nMorel : A-003 au 20/01`)).toBe(fate)
})
