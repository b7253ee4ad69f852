import { expect, test } from 'vitest'
import { codeInReports, isNumberFree, isOwnReport, numberingOf, reportNumberIn } from './reportNumbering.ts'

test.each([
  ['CR 14.pdf', 14],
  ['CR14.pdf', 14],
  ['GST_CR-014_2026-12-03.pdf', 14],
  ['2026-12-03 - CR n° 14.docx', 14],
  ['04 - Compte-rendu de chantier n°14 du 3 décembre 2026.pdf', 14],
  ['Compte rendu de réunion N°14 ind B.pdf', 14],
  ['CR 14 du 03.12.26 v2.pdf', 14],
  ['CR 7bis.pdf', 7],
  ['CR chantier 14 (2).pdf', 14],
  ['CR 14 - 12 mars 2026.pdf', 14],
  ['Site meeting report no. 14.pdf', 14],
  ['CR 14 17-12-26.pdf', 14],
  ['CR de chantier Kestrel n°14.pdf', 14],
  ['Chantier 214 - CR 14.pdf', 14],
  ['Kestrel Site Meeting No 7 - 15.12.2026.pdf', 7],
  ['Réunion 14.pdf', 14],
  // A date is no number.
  ['CR du 12-03-2026.pdf', undefined],
  ['CR 2026-03-12.pdf', undefined],
  ['CR 12.03.26.pdf', undefined],
  ['CR 120326.pdf', undefined],
  ['CR 12-03.pdf', undefined],
  ['CR du 12 mars.pdf', undefined],
  ['CR 12 mars 2026.pdf', undefined],
  ['CR mars 2026.pdf', undefined],
  ['CR S12.pdf', undefined],
  ['CR du 12.pdf', undefined],
  // Nor is anything that leaves a doubt.
  ['CR lot 02.pdf', undefined],
  ['CR 2507 - 14.pdf', undefined],
  ['CR 214 - 14.pdf', undefined],
  ['CR OPR 3.pdf', undefined],
  ['Ordre du jour CR 15.docx', undefined],
  ['CR 00 - modèle.docx', undefined],
  ['Suivi des actions avant réunion 16.xlsx', undefined],
])('"%s" is report %s', (name, number) => {
  expect(reportNumberIn(name)?.number).toBe(number)
})

test.each([
  // files of the folder                                        issued     next
  [[], [], 1],
  [['CR 12.pdf', 'CR n°13.pdf', 'CR du 24-12-2026.pdf'], [], 14],
  [['CR n°58.pdf', 'CR OPC n°14.pdf'], [], 15],
  [['MOE/CR 58.pdf', 'OPC/CR 14.pdf'], [], 15],
  // Nobody but the user knows which of them is ours, or how many there were.
  [['CR MOE n°58.pdf', 'CR n°14.pdf'], [], undefined],
  [['CR du 24-12-2026.pdf'], [], undefined],
  [['14.pdf'], [], undefined],
  // A colleague has begun, or the folder was opened before.
  [['CR 13.pdf', 'GAR-014.pdf', 'GAR-015 — 2026-12-01.pdf'], [], 16],
  [['CR 58.pdf', 'CR 2.pdf', 'GAR-001.pdf', 'GAR-002.pdf'], [], 3],
  [['CR 14 GAR-2026-12-17.pdf', 'GAR-20261210.pdf'], [], 15],
  // Later reports count on, past those of a colleague and those written elsewhere.
  [['CR 13.pdf', 'GAR-014.pdf'], [14], 15],
  [['CR 13.pdf', 'GAR-014.pdf', 'GAR-015.pdf', 'CR 16.docx'], [14], 17],
  [['CR 13.pdf', 'GAR-014.pdf', 'GAR-016.pdf'], [14], 15],
  // The architect's run beside ours.
  [['CR 14.pdf', 'CR 15.pdf', 'CR 58.pdf', 'GAR-014.pdf'], [14], 15],
])('with %j in the folder and %j issued, the next report is %s', (files, issued, next) => {
  expect(numberingOf('GAR', issued, files).next).toBe(next)
})

test.each([
  ['Comptes-rendus/ÉXX-001.pdf', true],
  ['Comptes-rendus/ÉXX-001 — 2026-12-01 (2).pdf', true],
  ['Comptes-rendus/Signés/Copie de ÉXX-001_signé.PDF', true],
  // As another system may write the same names.
  ['comptes-rendus\\e\u0301xx-001.pdf', true],
  ['Comptes-rendus/CR-001.pdf', false],
  ['Comptes-rendus/PRÉXX-001.pdf', false],
  ['Comptes-rendus/ÉXX-12.pdf', false],
  ['Comptes-rendus/ÉXX-2026-12-17.pdf', false],
  ['Comptes-rendus/ÉXX-001.docx', false],
  ['Comptes-rendus ÉXX-001.pdf', false],
  ['Emails/ÉXX-001.pdf', false],
])('on the site ÉXX, %s is an own report: %s', (path, isOwn) => {
  expect(isOwnReport(path, 'ÉXX')).toBe(isOwn)
})

test.each([
  [['HSU-001.pdf', 'HSU-002 — 2026-12-01 (2).pdf', 'CR-014.pdf', '2026-003.pdf', 'OPC-004.pdf'], 'HSU'],
  [['HAL2-007.pdf', 'Plan-001.pdf', 'HSU-2026-12-17.pdf', 'HSU-001.docx'], 'HAL2'],
  [['HSU-001.pdf', 'GAR-001.pdf'], undefined],
  [['CR 14.pdf'], undefined],
])('the reports %j bear the code %s', (files, code) => {
  expect(codeInReports(files)).toBe(code)
})

test('only a number above the issued ones that no file bears is free', () => {
  const free = (...[issued, files]: [number[], string[]]) =>
    [1, 2, 3, 4, 9].filter((number) => isNumberFree(numberingOf('GAR', issued, files), number))
  expect(free([], ['CR 3.pdf'])).toEqual([1, 2, 3, 4, 9])
  expect(free([2], ['GAR-002.pdf', 'GAR-003.pdf'])).toEqual([4, 9])
  expect(free([], ['GAR-003.pdf'])).toEqual([4, 9])
})
