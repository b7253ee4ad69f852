/*
 * Runs recallWords over one stakeholder per case and compares the resulting `receives` in the same
 * order.
 */
import { expect, test } from 'vitest'
import { fingerprint } from '../../../core/fingerprint.ts'
import type { Stakeholder } from '../../../core/siteRecords.ts'
import { recallWords } from './addressesFromMails.ts'

test('of the addresses that a site has stored, those count which the user typed or wrote to', () => {
  const stored = (id: string, email: string, more: object = {}): Stakeholder => {
    return { id, siteId: 'parc', tradeCode: 'TCE', company: id, contact: id, email, summoned: true, ...more }
  }
  // The id keeps the fingerprint of the address that came first, while `more` may replace the
  // email. That is how `corrected` no longer matches its id and counts as typed.
  const brought = (email: string, more: object) =>
    stored(`int-parc-x-${fingerprint(email)}`, email, { summoned: false, ...more })
  // The capital letter checks that addresses are compared in lower case.
  const letter = { kind: 'reminder', status: 'sent', to: 'Written@firm.example' }
  const state = {
    mode: 'real' as const,
    stakeholders: [
      stored('typed', 'typed@firm.example', { getsReports: true }),
      stored('written', 'written@firm.example'),
      stored('unknown', 'unknown@firm.example'),
      stored('nameless', ''),
      brought('added@firm.example', { getsReports: true }),
      brought('declined@firm.example', { getsReports: false }),
      brought('corrected@firm.example', { email: 'by.hand@firm.example', getsReports: true }),
    ],
    worksheets: [{ proposals: [letter] }] as never[],
  }
  recallWords(state)
  const words = state.stakeholders.map(({ receives }) => receives)
  // `added` gets no word despite `getsReports: true`, because its id still bears its address and
  // it was not summoned.
  expect(words).toEqual(['all', 'all', undefined, undefined, undefined, 'nothing', 'all'])
  expect(state.stakeholders.map(({ email }) => email)).toContain('added@firm.example')
})
