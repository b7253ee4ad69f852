/*
 * Runs saysDone and isOfDoneLines over sample cells and names packed into strings with bars
 * between them. Each test keeps only the samples that are judged wrongly and expects none, so a
 * failure lists exactly those.
 */
import { expect, test } from 'vitest'
import { isOfDoneLines, saysDone } from './doneWords.ts'

test.each([
  ['done', 'Soldé|OK|ok !|(soldé)|Fait le 12/03|Réalisée le 3 mars|Clos au 12/03/2024|Closed out|LEVÉE|Fait - OK'],
  ['done', 'Traité|Effectué|Réglé|Reçu|Validé|OK vu sur place|Soldé CR 17|Fixed|Signed off|100 %|Annulé|Terminées'],
  ['done', 'VSO|BPE le 12/03|Visé|Sans observation|Withdrawn|Passed'],
  ['not done', 'Diffusé|Transmis le 12/03|Envoyé|Avec observations|Répondu|Failed'],
  [
    'not done',
    'Non soldé|Pas encore fait|En cours|Levée partiellement|Oui|✔||À solder|not done|n’est pas clos|Repris par Morel',
  ],
  [
    'not done',
    'Terminé, reste à faire la peinture|Fait à 80 %|Fait ?|Validé sous réserve|Levée prévue S12|Rejected|Rouvert',
  ],
])('%s: %s', (state, cells) => {
  // Two bars in a row, as after "✔", make an empty cell, which must count as not done.
  expect(cells.split('|').filter((cell) => saysDone(cell) !== (state === 'done'))).toEqual([])
})

// That a visit took place settles none of its points: "OPR réalisées" is false, "OPR levées" true.
test.each([
  [true, 'OPR levées|OPR soldées 14-12|Visites closes|Réceptions traitées|Inspection cleared|Visite 12 : points levés'],
  [false, 'OPR réalisées|Visites terminées 14-12|OPR à lever|OPR non levées|Levée OPR'],
])('the name of a visit says that its lines are done: %s', (isDone, names) => {
  expect(names.split('|').filter((name) => isOfDoneLines(name) !== isDone)).toEqual([])
})
