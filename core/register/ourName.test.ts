/*
 * Tests when a name means the user's own practice and when it means somebody else. One practice
 * serves all the cases: its name shares Roussel with one member, while the other, Le Goff, has
 * nothing in common with it. The cases vary who else is on the site and who has written, first for
 * isOurName, then where the same names are looked up as firms and recipients.
 */
import { expect, test } from 'vitest'
import type { Stakeholder } from '../siteRecords.ts'
import { aStakeholder } from '../worksheets/testSite.ts'
import { unreachableFirms } from './firmOfAction.ts'
import { firmMeant } from './whoIsMeant.ts'
import { isOurName } from './ourName.ts'
import { fromWorkbook, site } from './testPeople.ts'

const firm = {
  id: 'x',
  branding: { name: 'Roussel Coordination', accent: '', footerLine: '', whiteLabel: false },
  members: ['Claire Roussel', 'Yann Le Goff'].map((name) => {
    return { id: name, name, role: '', initials: '', accessRole: 'owner' as const }
  }),
}
/** The tracker has called the user so. */
const listed = fromWorkbook('TCE', 'Roussel')

// A full name is the user's whoever else is there, a part of one only while nobody else bears it:
// CR is Claire Roussel until Carl Riou has the same initials. Claire Roussel's mail makes its host
// the user's, so Bureau at that host is no other Roussel, while Jean at roussel-toitures is.
test.each<[string, Stakeholder[], string[], boolean]>([
  // name                    other firms                                      who wrote       is it the user?
  ['ROUSSEL COORDINATION', [], [], true],
  ['Claire Roussel', [fromWorkbook('PLB', 'Roussel Plomberie')], [], true],
  ['OPC', [], [], true],
  ['moi', [], [], true],
  ['CR', [], [], true],
  ['CR', [aStakeholder('PLB', { company: 'Sanitherm', contact: 'Carl Riou' })], [], false],
  ['C. Roussel', [fromWorkbook('TCE', 'C. Roussel')], [], true],
  ['ROUSSEL Claire', [], [], true],
  ['Claire R.', [], [], true],
  ['Claire C.', [], [], false],
  ['C. Roussel', [aStakeholder('PLB', { company: 'Sanitherm', contact: 'Chloé Roussel' })], [], false],
  ['Y. Le Goff', [], [], true],
  // One name alone may be a firm's, unless the practice is called so.
  ['Le Goff', [], [], false],
  ['Claire', [], [], false],
  ['Roussel', [], [], true],
  ['Roussel Plomberie', [], [], false],
  ['Coordination SPS', [], [], false],
  ['Roussel', [fromWorkbook('PLB', 'Roussel Plomberie')], [], false],
  ['Roussel', [aStakeholder('PLB', { company: 'Sanitherm', contact: 'Jean Roussel' })], [], false],
  ['Roussel', [], ['Jean Roussel <jean@gmail.com>'], false],
  ['Roussel', [], ['Jean <jean@roussel-toitures.example>'], false],
  // The user's own mails lie in the folder as well.
  ['Roussel', [], ['Claire Roussel <claire@roussel.example>', 'Bureau <bureau@roussel.example>'], true],
  ['Roussel', [], ['bureau@roussel-coordination.example'], true],
])('"%s", beside %j and mails of %j', (name, others, authors, isOurs) => {
  expect(isOurName(site([listed, ...others], authors, { firm }), name)).toBe(isOurs)
})

test('the client may bear the name, too', () => {
  const ctx = site([listed], [], { firm })
  // The client is weighed like a stakeholder: the one word shared with Fondation Roussel is
  // enough.
  expect(isOurName({ ...ctx, site: { ...ctx.site, client: 'Fondation Roussel' } }, 'Roussel')).toBe(false)
})

test('the user is no recipient without an address, and a list brings a firm of that name only where one has written', () => {
  const actions = ['Roussel', 'Rozec'].map((owner) => ({ owner, tradeCode: 'TCE', stakeholderId: owner }))
  expect(unreachableFirms(site([listed, fromWorkbook('GO', 'Rozec')], [], { firm }), actions)).toEqual(['Rozec'])
  // With no stakeholder on the site, the mail alone decides: Jean's host bears the name, so it is
  // no longer just the user's.
  const called = (authors: string[]) =>
    firmMeant(site([], authors, { firm }), { name: 'Roussel', isWritten: true })?.company
  expect([called([]), called(['Jean <jean@roussel-toitures.example>'])]).toEqual([undefined, 'Roussel'])
})

// A surname alone may be a firm's in a list, but not in speech. A first name needs a trade beside
// it: Yann is a firm under PEINTU, not under TCE or OPC.
test.each([
  // name, trade, in a list?   firm
  ['Le Goff', 'TCE', true, 'Le Goff'],
  ['Le Goff', 'TCE', false, undefined],
  ['Y. Le Goff', 'TCE', true, undefined],
  ['Yann', 'TCE', true, undefined],
  ['Yann', 'OPC', true, undefined],
  ['Yann', 'PEINTU', true, 'Yann'],
  ['SARL Yann', 'TCE', true, 'SARL Yann'],
])('"%s" under the trade %s, in a list: %s, is the firm %s beside Yann Le Goff', (name, trade, isWritten, company) => {
  expect(firmMeant(site([], [], { firm }), { name, tradeCode: trade, isWritten })?.company).toBe(company)
})
