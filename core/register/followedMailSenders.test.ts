/*
 * Checks which addresses knownSenders follows and which firms it reports as having none, on one
 * site whose stakeholders differ in what they receive and in whether the register names them.
 */
import { expect, test } from 'vitest'
import type { Stakeholder } from '../siteRecords.ts'
import { aStakeholder } from '../worksheets/testSite.ts'
import { knownSenders } from './followedMailSenders.ts'
import { fromWorkbook, site } from './testPeople.ts'

test('the mailbox follows the client and whoever owns actions or was entered, and nobody else', () => {
  const at = (id: string, receives?: Stakeholder['receives']): Stakeholder => {
    const { receives: _, ...one } = aStakeholder('TCE', { id, company: id, email: `${id}@firm.example` })
    return receives ? { ...one, receives } : one
  }
  const stakeholders = [
    at('entered', 'all'),
    at('older'),
    at('sender'),
    at('director', 'reports'),
    at('refused', 'nothing'),
  ]
  const nameless = fromWorkbook('TCE', 'Mercer Interiors')
  // The refused firm owns an action, yet receiving 'nothing' keeps its address out and puts its
  // name in without, beside the firm that has no address.
  const register = [{ stakeholderId: 'older' }, { stakeholderId: 'refused' }, { stakeholderId: nameless.id }]
  expect(knownSenders({ ...site([]), stakeholders: [...stakeholders, nameless], register })).toEqual({
    addresses: ['mairie@sarzac.example', 'entered@firm.example', 'older@firm.example'],
    without: ['refused', 'Mercer Interiors'],
  })
})
