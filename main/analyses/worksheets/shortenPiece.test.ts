/*
 * Runs matchingText on a small meeting report and on repetitive texts, to fix which passages
 * survive a length limit and where ellipses stand. Patterns are used where only part of the result
 * matters.
 */
import { expect, test } from 'vitest'
import { matchingText } from './shortenPiece.ts'

const REPORT = `Réunion du mardi 7 juillet 2026
Présents · Téléphone
Le Goff · 06 12 34 56 78
Kerbrat · y@kerbrat.example
1. AVANCEMENT
Le gros œuvre est achevé.
La grue part quand le préau est couvert.
2. PÉNALITÉS
Le retard coûte 150 € par jour, dans la limite de 5 %.
PROCHAINE RÉUNION
Mardi 4 août à 14h`

test.each([
  [
    'Quand est la prochaine réunion ?',
    'Réunion du mardi 7 juillet 2026 … 1. AVANCEMENT\nLe gros œuvre est achevé. … PROCHAINE RÉUNION\nMardi 4 août à 14h',
  ],
  ['Que coûtent les pénalités ?', /^… PÉNALITÉS\nLe retard coûte 150 € par jour, dans la limite de 5 %\.\nPROCHAINE/],
  ['Qui était présent ?', /Téléphone\nLe Goff · 06 12 34 56 78\nKerbrat/],
  ['Fait-il beau ?', /^Réunion du mardi 7 juillet 2026 … 1\. AVANCEMENT\nLe gros œuvre est achevé\.\nLa grue/],
])('"%s" is shown the passages of a report that answer it', (question, shown) => {
  const text = matchingText(REPORT, question, 125)
  expect(text).toMatch(shown)
  expect(text.length).toBeLessThanOrEqual(125)
})

test('a text without full stops is shown where it matches', () => {
  // Nearly 2,000 characters without a full stop exceed the limit of 400, so the text is divided
  // into stretches before any can match.
  const text = matchingText(`${'reprendre le seuil, '.repeat(99)}puis la grue part`, 'La grue ?', 400)
  expect(text).toMatch(/^reprendre.+ … .+puis la grue part$/)
})

test('a short text is shown whole, and of a long one without a match the opening', () => {
  expect(matchingText(REPORT, 'La grue ?', REPORT.length)).toBe(REPORT)
  // The limit counts the ellipsis: nine characters are kept and the tenth is the mark.
  expect(matchingText('abc '.repeat(9), 'La grue ?', 10)).toBe('abc abc a…')
  // Every line holds a telephone number, so passing over attendance lines would leave nothing; the
  // last pass, which admits them, supplies the opening.
  expect(matchingText('Le Goff 06 12 34 56 78\n'.repeat(9), 'La grue ?', 60)).toMatch(/^Le Goff 06/)
})
