/*
 * Checks the kind that guessKind gives for a name alone, one row for each name; no file is opened.
 */
import { expect, test } from 'vitest'
import { guessKind } from './kindFromName.ts'

// Rows with words of two kinds fix the order of the rules: "Marché lot 4 - plan.pdf" meets the
// contract rule before the plan one, and "CR 12.msg" is an email by its extension.
test.each([
  ['CR_chantier-12.pdf', 'report'],
  ['CR14.pdf', 'report'],
  ['Compte-rendu du 12 mars.docx', 'report'],
  ['Kestrel Site Meeting No 7.pdf', 'report'],
  ['PV_de_réunion_3.pdf', 'report'],
  ['PV réunion.pdf', 'pv'],
  ['PV réception lot 2.pdf', 'pv'],
  ['Re\u0301union du 3 mars.pdf', 'report'],
  ['Planning général.xlsx', 'schedule'],
  ['Marché lot 4 - plan.pdf', 'contract'],
  ['MARCHES_signés.pdf', 'contract'],
  ['Site visit March.txt', 'note'],
  ['Contract Roofing.pdf', 'contract'],
  ['Subcontract_03.pdf', 'contract'],
  ['Contractors.xlsx', 'note'],
  ['Écran.pdf', 'note'],
  ['BL 4411.pdf', 'doe'],
  ['Façade-nord.pdf', 'plan'],
  ['photo.HEIC', 'photos'],
  ['CR 12.msg', 'email'],
  ['Budget.xlsx', 'note'],
])('%s is a %s', (name, kind) => {
  expect(guessKind(name)).toBe(kind)
})
