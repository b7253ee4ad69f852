import { expect, test } from 'vitest'
import type { Commitment, Piece } from '../siteRecords.ts'
import { aCommitment, anAction, aPiece, aSite } from './testSite.ts'
import { openDossier } from './indexDossier.ts'
import { folderSays } from './quotedPassages.ts'

const OTHERS = 'Le palier est mal peint, Bizien devra tout reprendre avant la livraison.'
const WHY = 'Le laqueur a pris deux semaines de retard après une panne de son four.'
const MAIL = { kind: 'email' } as const

function promised(citation: string, commitment: Partial<Commitment> = {}): Commitment {
  return aCommitment({ actionRef: 'A-001', disposition: 'postpone-deadline', citation, ...commitment })
}

test.each<[string, Partial<Piece>, string]>([
  [
    'the sentence on its own firm, of a visit that speaks of several',
    { text: `${OTHERS}\nRozec : jeudi.`, commitments: [promised('Rozec : jeudi.')] },
    'Rozec : jeudi.',
  ],
  [
    'its short line rather than a longer one that holds the same words',
    {
      text: 'Le 20, Bizien repeint la cage avec Rozec.\n- Rozec : le 20',
      commitments: [promised('Rozec : le 20')],
    },
    'Rozec : le 20',
  ],
  [
    'nothing that was taken for a promise by mistake',
    {
      text: `${OTHERS}\nRozec : jeudi.`,
      commitments: [promised('Rozec : jeudi.'), promised(OTHERS, { verified: 0.1 })],
    },
    'Rozec : jeudi.',
  ],
  [
    'a finding that names the action rather than the promise below it',
    { text: 'A-001 : rien au 2e étage.\nRozec vient jeudi.', commitments: [promised('Rozec vient jeudi.')] },
    'A-001 : rien au 2e étage.',
  ],
  [
    'what was seen rather than that it is done, which the user may have denied',
    {
      text: 'Rozec dit avoir tout fini la semaine dernière.\nLes garde-corps bougent encore.',
      commitments: [promised('Rozec dit avoir tout fini la semaine dernière.', { disposition: 'close-action' })],
    },
    'Les garde-corps bougent encore.',
  ],
  [
    'why a mail about it alone names another day',
    { ...MAIL, text: `${WHY}\nCe sera le 20.`, commitments: [promised('Ce sera le 20.')] },
    WHY,
  ],
  [
    'its own day, of a mail about several actions',
    {
      ...MAIL,
      text: `${OTHERS}\nLe portail : le 20.`,
      commitments: [promised('Le portail : le 20.'), promised(OTHERS, { actionRef: 'A-002' })],
    },
    'Le portail : le 20.',
  ],
])('of an action the dossier says %s', (_, piece, sentence) => {
  const dossier = openDossier(aSite({ pieces: [aPiece('XX-01', { refs: ['A-001'], ...piece })] }))
  expect(folderSays(dossier, anAction('A-001'))).toMatchObject({ sentence })
})
