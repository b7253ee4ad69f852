/*
 * Checks which quotations count as standing in a piece, and what is left of one that stands only
 * in part. The first table uses a plain mail, the second a text with divided words, ligatures and
 * grouped numbers, where a match must also begin and end at a word or number.
 */
import { expect, test } from 'vitest'
import { aPiece } from '../../../core/worksheets/testSite.ts'
import { corpusOf, verbatimExcerpt } from './verbatimExcerpts.ts'

const DELIVERY = 'Les menuiseries de la cage C seront livrées le 24 juillet.'
const mail = aPiece('EM-01', { text: `Bonjour. ${DELIVERY} La pose suit dans la semaine. L’accès reste libre.` })

test.each([
  ['« LES MENUISERIES de la cage C seront livrees »', 'same'],
  ['Les menuiseries […] le 24 juillet ... la semaine', 'same'],
  ['le 24 juillet [ ... ] Les menuiseries', undefined],
  [`${DELIVERY} Elles sont toutes payées d’avance. La pose suit dans la semaine.`, 'parts'],
  ['Bonjour. Tout est livré depuis hier.', undefined],
  ['Les menuiseries de la cage C seront livrées le 25 juillet.', undefined],
  [' … ', undefined],
])('of the quotation "%s" remains: %s', (passage, kept) => {
  // An undefined `kept` looks up the empty key, which the object lacks, so undefined is expected.
  const expected = { same: passage, parts: `${DELIVERY} … La pose suit dans la semaine.` }[kept ?? '']
  expect(verbatimExcerpt(passage, corpusOf(mail))).toBe(expected)
})

/**
 * Each line break, hyphen and ligature here must vanish in the comparison, even in a word spread
 * one letter to a line.
 */
const untidy = aPiece('PV-01', {
  text: `Les répara-tions des garde-corps et du rez-de-\nchaussée sont ﬁnies.
- Poser les mains courantes du hall
- Nettoyer l’œil-de-bœuf de la cage B
13 logements sont terminés, pour 1 500 € par jour et 2,5 % de retenue au 12/07/2026. L\na\np\no\nr\nt\ne est posée.`,
})

// "1 500" is one number, so "500" does not start inside it, and "15 00" reads as two numbers. Only
// an ellipsis excuses a cut word, as in "jo…".
test.each([
  ['“Les réparations des garde\u2011corps et du rez\u2011de\u2011chaussée sont finies”', true],
  ["Poser les mains courantes du hall ; nettoyer l'oeil-de-boeuf de la cage B.", true],
  ['13\u00a0logements sont terminés, pour 1\u202f500\u202f€ par jour', true],
  ['La porte est posée.', true],
  ['pour 1 500 € par jo…', true],
  ['3 logements sont terminés', false],
  ['500 € par jour', false],
  ['5 % de retenue', false],
  ['terminés, pour 1', false],
  ['de retenue au 12', false],
  ['15 00 € par jour', false],
  ['corps et du rez-de-chaussée sont fin', false],
])('"%s" stands in an untidy piece: %s', (passage, stands) => {
  expect(verbatimExcerpt(passage, corpusOf(untidy))).toBe(stands ? passage : undefined)
})

test('of passages around an ellipsis only the true one stands', () => {
  // The whole quotation fails on its second half, so each part is tried alone and the ellipsis
  // goes with the false one.
  expect(verbatimExcerpt(`${DELIVERY} […] Le solde est payé depuis hier.`, corpusOf(mail))).toBe(DELIVERY)
})
