/*
 * Checks which cells close a line, given the heading and field they stand under. Each row lists
 * closing cells first, then those that leave the line open.
 */
import { expect, test } from 'vitest'
import type { Field } from './columnHeadings.ts'
import { isDoneUnder } from './lineState.ts'

/**
 * A fixed today keeps the dates meaningful: read day first, 12/03 is past and 27/03 still to come,
 * so "Fait le 27/03" stays open.
 */
const READING = { today: '2026-03-20', savedOn: '2026-03-20', convention: 'day-first' } as const

/** The cells, between bars, that close a line under a heading. */
function closing(heading: string, field: Field, cells: string): string[] {
  return cells.split('|').filter((cell) => isDoneUnder({ heading, field }, cell, READING))
}

// The same cell may differ by heading: "O" closes under "levee le" but not under "open/closed" or
// "statut".
test.each<[heading: string, field: Field, done: string, open: string]>([
  [
    'statut',
    'state',
    'Fait|Terminé le 12/03|Soldé CR 9|Closed at meeting 9|12/03 : fait|Travaux terminés|Refait, rien à redire|C|F|Sans objet|' +
      'Posé|Fait, notice reçue',
    'O|En cours|Fait le 27/03|Fait, manque la notice|Done, awaiting the certificate|Levé, contrôle du MOE le 27/03|Posé côté cour|12/03|' +
      'Plinthes terminées|Fait le point avec le MOE|Levée des réserves|Réalisé, essais lundi|Closed by the end of March',
  ],
  [
    'levee le',
    'end',
    '12/03|le 12/03/2026|jeu. 12 mars|12/03 JM|(JM) 12/03|x|oui|O|ü',
    'Relancé le 12/03|RDV le 12/03|visite du 12/03|27/03|12/03 KO|non|O/N|à revoir le 12/03',
  ],
  ['avancement', 'state', 'F|Fait', 'EC|En cours'],
  ['open/closed', 'end', 'C|Closed|C 12/03', 'O|Open|yes'],
  [
    'observations',
    'remark',
    'Fait|OK|Done 12/03|Fait par nos soins|Joint refait, réserve levée',
    'OK pour la teinte|Fait le point|Validé par le client|12/03|Posé, mais de travers|Fait, vitre rayée',
  ],
])('under "%s"', (heading, field, done, open) => {
  // The filter keeps the order, so a cell wrongly closed shows up as extra and one wrongly open as
  // missing.
  expect(closing(heading, field, `${done}|${open}`)).toEqual(done.split('|'))
})
