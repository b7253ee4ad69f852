/*
 * Checks the label of a commitment by disposition, reference and deadline, with the French texts
 * that the store's translator gives here.
 */
import { expect, test } from 'vitest'
import type { Commitment } from '../../../core/siteRecords.ts'
import { t } from '../../store/interfaceLanguage.ts'
import { dispositionLabel } from './MailRow.tsx'

// A closing without a reference, or a postponement without a day, falls back to the label of a new
// action.
test.each([
  ['close-action', 'A-104', undefined, 'Solder A-104'],
  ['close-action', undefined, undefined, 'Nouvelle action au registre'],
  ['postpone-deadline', 'A-104', '2026-07-24', 'Reporter A-104 au 24/07/2026'],
  ['postpone-deadline', 'A-104', undefined, 'Nouvelle action au registre'],
  ['new-action', 'A-104', '2026-07-24', 'Nouvelle action au registre'],
] as const)('%s of %s to %s is "%s"', (disposition, actionRef, deadline, label) => {
  expect(dispositionLabel(t, { disposition, actionRef, deadline } as Commitment)).toBe(label)
})
