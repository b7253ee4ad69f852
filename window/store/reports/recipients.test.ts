/*
 * Checks who is offered a report, on states put straight into the store and read back through
 * reportRecipients, sendersOf and recipientsAgain. Incoming mail is played by passing author lines
 * to stakeholderFromAuthor. The state belongs to the store's module and outlives a test, so each
 * test first replaces it through open, directly or by way of openKeptSite. Addresses are compared
 * in the order and spelling in which they come out.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Stakeholder } from '../../../core/records.ts'
import { anAction, aStakeholder } from '../../../core/worksheets/aSite.ts'
import { followLanguage } from '../language.ts'
import { stakeholderFromAuthor } from '../mail/senders.ts'
import { updateStakeholder } from '../register/stakeholders.ts'
import { seed } from '../seeds.ts'
import { type DeskState, getState, replaceState, set } from '../state.ts'
import { recipientsAgain, reportRecipients, sendersOf, sendReportsTo } from './recipients.ts'

beforeEach(() => followLanguage('fr'))

/**
 * Each part given replaces its whole field of a new seed, which is why callers spread the seeded
 * site or settings into their own.
 */
function open(parts: Partial<DeskState>): void {
  replaceState({ ...seed(), ready: true, ...parts })
}

const emails = (people: Stakeholder[]) => people.map(({ email }) => email)
/**
 * The sender leaves the callback through a variable, so the `!` holds only because set runs its
 * callback before it returns.
 */
const writes = (author: string): Stakeholder => {
  let sender: Stakeholder | undefined
  set((state) => void (sender = stakeholderFromAuthor(state, author)))
  return sender!
}

test('a report goes once to the client, the designer and whoever has a plain address', () => {
  const { site, stakeholders } = seed()
  // The first two are the client's address in other cases, the next two are one address twice,
  // then come an empty field and a field with two addresses. Two recipients are left of these six
  // and the two on the site's sheet.
  const given = ['moa@a.example', 'MOA@A.example', 'same@b.example', 'same@b.example', '', 'x@b.example, y@b.example']
  open({
    site: { ...site, clientEmail: 'Moa@a.example', designerEmail: 'moa@a.example', client: '' },
    stakeholders: given.map((email, index) => ({ ...stakeholders[index]!, email, summoned: false })),
  })
  const recipients = reportRecipients()
  expect(emails(recipients)).toEqual(['Moa@a.example', 'same@b.example'])
  // Parties of the sheet are listed before the stakeholders, so the client's entry wins over
  // others with its address. Its empty name falls back to the French label.
  expect(recipients[0]).toMatchObject({ id: 'moa', company: 'Maîtrise d’ouvrage' })
})

/** A site as a folder makes it: the firms of its register have no address, and everybody else has only written. */
function openKeptSite(): void {
  const firms = ['Menuiserie Le Goff', 'Kerbrat Gros Œuvre', 'Élec’Ouest', 'Martin Peinture']
  const { site } = seed()
  open({
    site: { ...site, clientEmail: '', designerEmail: '' },
    stakeholders: firms.map((company) => aStakeholder('GO', { id: company, company, contact: company, email: '' })),
    actions: firms.map((owner, index) => anAction(`A-${index}`, { owner, stakeholderId: owner })),
    settings: { ...seed().settings, coordinatorName: 'Claire Morvan' },
    microsoftAccount: { name: 'C. Morvan', email: 'Claire@morvan-opc.example' },
  })
  // The lawyer shares a family name with a painter's firm, which standsIn accepts only if the
  // company has that word too. The last two authors are the user: one by the account's address,
  // compared without case, the other by the coordinator's name.
  for (const author of [
    'Promo Outillage <promo@outils.example>',
    'Paul Martin <p.martin@avocat-adverse.example>',
    'Yann Le Goff <yann@legoff.example>',
    'Erwan Kerbrat <e.kerbrat@kerbrat-go.example>',
    'Thomas Riou <t.riou@elec-ouest.example>',
    'OPC <claire@morvan-opc.example>',
    'Claire Morvan <claire@gmail.com>',
  ])
    writes(author)
}

test('nobody gets a report for having written to the site; firms of the register are offered together', () => {
  openKeptSite()
  expect(reportRecipients()).toEqual([])
  const { owners, others } = sendersOf(getState())
  expect(emails(owners)).toEqual(['yann@legoff.example', 'e.kerbrat@kerbrat-go.example', 't.riou@elec-ouest.example'])
  expect(emails(others)).toEqual(['promo@outils.example', 'p.martin@avocat-adverse.example'])
})

test('a yes and a no hold whatever mail comes next, and remove nobody', () => {
  openKeptSite()
  const { owners, others } = sendersOf(getState())
  const [promo, lawyer] = others as [Stakeholder, Stakeholder]
  const people = getState().stakeholders.length
  const ids = owners.map(({ id }) => id)
  sendReportsTo(ids, true)
  sendReportsTo([promo.id], false)
  // Everybody writes again under a known name and address, which must neither add a second
  // stakeholder nor undo an answer. Only the unknown author after them adds one, hence people + 1.
  for (const { contact, email } of [promo, lawyer, ...owners]) writes(`${contact} <${email}>`)
  writes('Une inconnue <jeanne@ailleurs.example>')
  expect(emails(reportRecipients())).toEqual(emails(owners))
  expect(emails(sendersOf(getState()).others)).toEqual([lawyer.email, 'jeanne@ailleurs.example'])
  expect(emails(sendersOf(getState()).declined)).toEqual([promo.email])
  expect(getState().stakeholders).toHaveLength(people + 1)

  // A no also holds when the register comes to name them, until their address is entered by hand.
  set((state) => void (state.actions = [...state.actions, anAction('A-9', { stakeholderId: promo.id })]))
  // The new action puts this sender in charge, so they are no longer only a sender, but a stored
  // false comes before that test in reportRecipients.
  expect(emails(reportRecipients())).not.toContain(promo.email)
  updateStakeholder(promo.id, { email: 'agence@outils.example' })
  expect(emails(reportRecipients())).toContain('agence@outils.example')
})

test('a firm keeps its place among the people of an issue while its address changes', () => {
  openKeptSite()
  const [first, second, third] = sendersOf(getState()).owners as [Stakeholder, Stakeholder, Stakeholder]
  sendReportsTo([first.id, second.id], true)
  const recipients = reportRecipients().map(({ id, company, email }) => ({ id, company, email }))
  sendReportsTo([third.id], true)
  sendReportsTo([first.id], false)
  updateStakeholder(second.id, { email: 'bureau@kerbrat-go.example' })
  // People of an issue are looked up by id, so the second firm comes out at its new address. The
  // first was declined since, and the third was added too late to be among the saved recipients.
  expect(emails(recipientsAgain({ recipients }))).toEqual(['bureau@kerbrat-go.example'])
})
