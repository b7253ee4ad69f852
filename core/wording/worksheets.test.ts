/*
 * Pins the exact French and English text of worksheet phrases whose form turns on a count, a flag
 * or an argument left out, comparing whole strings so that spaces and punctuation count too.
 */
import { expect, test } from 'vitest'
import { SHEET_EN, SHEET_FR } from './worksheets.ts'

const [fr, en] = [SHEET_FR.sheet, SHEET_EN.sheet]

// Zero separates the two languages: French keeps the singular for it, English takes the plural.
test.each([
  [0, '0 point en souffrance', '0 outstanding points'],
  [1, '1 point en souffrance', '1 outstanding point'],
  [2, '2 points en souffrance', '2 outstanding points'],
])('%i outstanding points', (count, french, english) => {
  expect([fr.outstanding.heading(count), en.outstanding.heading(count)]).toEqual([french, english])
})

// These phrases are built while the table is being read, before a test runs, so one that throws
// stops the whole file and not just its own case.
test.each([
  [fr.delta.overdueHeading(2, false), '2 échéances dépassées au registre :'],
  [en.delta.overdueHeading(1, true), '1 deadline overdue since the last report:'],
  [fr.inconsistencies.heading(2), '2 écarts relevés'],
  [en.inconsistencies.heading(0), '0 discrepancies found'],
  [fr.inconsistencies.subtitle(1, 'mercredi 15 juillet'), '1 pièce lue · registre au mercredi 15 juillet'],
  [fr.outstanding.chainStep('10/07/2026', 4), '10/07/2026 (CR n°4)'],
  [fr.outstanding.chainStep('10/07/2026', 4, 'pluie'), '10/07/2026 (CR n°4, pluie)'],
  [fr.prepare.commitments(), '3. Engagements écrits reçus'],
  [fr.answer.postponedChain(1, 'a', 'b'), ' Reportée une fois : a → b.'],
  [en.answer.postponedChain(2, 'a', 'b'), ' Postponed twice: a → b.'],
  [
    fr.answer.actionSummary('Poser', 'Paul', 'GO', 3, { closed: false, date: null, status: 'sans date' }),
    ' — Poser. Responsable Paul (GO), ouverte au CR n°3, sans date.',
  ],
])('%s', (worded, expected) => {
  expect(worded).toBe(expected)
})
