/*
 * Checks that worksheets are honest about which pieces were read for commitments, and that an
 * answer keeps to the actions it is asked about. The first test calls the wording helpers
 * directly, and the second composes a whole answer.
 */
import { expect, test } from 'vitest'
import { aCommitment, anAction, aPiece, aSite, inDays } from './testSite.ts'
import { coverageCaveat, noCommitments } from './citeCommitments.ts'
import { compose } from './composeWorksheet.ts'
import { openDossier } from './indexDossier.ts'

// An empty commitments list means that the piece was read and nothing was found, while a missing
// list means it was not read. A partly read dossier therefore gets the same main text as a fully
// read one, and differs only by its caveat.
test.each([
  ['an empty dossier', [], 'Aucune pièce au dossier.', undefined],
  [
    'worksheets alone',
    [aPiece('FT-01', { kind: 'worksheet' })],
    'Aucune pièce du dossier ne porte d’engagement à relever.',
    undefined,
  ],
  [
    'pieces not read yet',
    [aPiece('NT-01')],
    'Aucun résultat d’extraction des engagements n’est disponible pour les pièces du dossier.',
    'Aucun résultat d’extraction des engagements n’est disponible : la comparaison ne porte que sur ce que les textes disent directement.',
  ],
  [
    'pieces partly read',
    [aPiece('NT-01'), aPiece('NT-02', { commitments: [] })],
    'Aucun engagement extrait en attente d’inscription au registre.',
    'Certaines pièces n’ont pas de résultat d’extraction des engagements : la comparaison ne les couvre pas.',
  ],
  [
    'pieces all read',
    [aPiece('NT-02', { commitments: [] })],
    'Aucun engagement extrait en attente d’inscription au registre.',
    undefined,
  ],
])('%s: a worksheet claims no reading that did not run', (_, pieces, none, caveat) => {
  const dossier = openDossier(aSite({ pieces }))
  expect(noCommitments(dossier)).toEqual({ kind: 'empty', text: none })
  // With no piece that can carry commitments, both counts are 0 and equal, so no caveat is due.
  expect(coverageCaveat(dossier)).toEqual(caveat ? [{ kind: 'empty', text: caveat }] : [])
})

test('an answer cites what was promised about its actions, and no other promise', () => {
  const promised = (ref: string, actionRef: string) => {
    const commitment = aCommitment({ disposition: 'postpone-deadline', actionRef, deadline: inDays(9) })
    return aPiece(ref, { text: 'Ce sera fait dans neuf jours.', commitments: [commitment] })
  }
  // The references are crossed on purpose: the promise about A-001 sits in the second piece, so
  // citing the first piece found would fail.
  const site = aSite({
    register: [anAction('A-001'), anAction('A-002')],
    pieces: [promised('NT-01', 'A-002'), promised('NT-02', 'A-001')],
  })
  const { citations, proposals } = compose(site, 'Où en est A-001 ?', 'F-001', '09:00:00')
  expect(citations.map(({ pieceId }) => pieceId)).toEqual(['nt-02'])
  expect(proposals).toMatchObject([{ ref: 'A-001', cites: [1] }])
})
