import { expect, test } from 'vitest'
import { sentences } from './sentences.ts'

test.each([
  ['rows of a workbook', ['Lot · Entreprise · Montant', 'plomberie · Aven · 182 000', 'peinture · Roy · 64 000']],
  ['rows of a text file', ['lot;entreprise;montant', 'plomberie;Aven;182000']],
  [
    'rows of a printed table',
    ['Lot 02 Gros œuvre Rozec 412 000,00 €', 'dont avenant 12 000,00 €', 'Lot 03 Étanchéité Ninian'],
  ],
  ['actions', ['A-012 Reprendre le relevé de la terrasse du bâtiment et de la cage en cours', 'A-013 Livrer']],
  ['items', ['Reste à faire pour la', '- pose des portes', '• peinture', '2) nettoyage', '3.1 Réception']],
  ['a title and its text', ['COMPTE RENDU DE CHANTIER', 'Bonjour,', 'La grue est partie.']],
  ['wrapped prose', ['La livraison est\nconfirmée pour le\n24 juillet.', 'Merci.']],
  ['prose wrapped before a name', ['Les plans de la cage ont été remis pour visa au bureau de contrôle\nVérita hier.']],
  ['prose wrapped before a reference', ['Nous revenons vers vous sur l’action\nA-012 qui est faite.']],
])('%s', (_, passages) => {
  expect(sentences(passages.join('\n'))).toEqual(passages)
})

test('a paragraph ends without a full stop too', () => {
  expect(sentences('Objet de la\n\nréunion')).toEqual(['Objet de la', 'réunion'])
})
