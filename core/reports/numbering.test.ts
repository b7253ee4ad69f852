import { expect, test } from 'vitest'
import { reportNumberIn } from './numbering.ts'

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
  ['PAR-014.pdf', undefined],
  ['Réunion 14.pdf', undefined],
])('"%s" is report %s', (name, number) => {
  expect(reportNumberIn(name)).toBe(number)
})

test.each([
  ['PAR-014.pdf', 14],
  ['PAR-001 — 2026-12-01.pdf', 1],
  ['14.pdf', 14],
  ['Réunion 14.pdf', 14],
  ['2026-12-03.pdf', undefined],
  ['2026-12-03 14.pdf', 14],
  ['Plan de prévention 3.pdf', undefined],
])('in the folder of reports "%s" is report %s', (name, number) => {
  expect(reportNumberIn(name, true)).toBe(number)
})
