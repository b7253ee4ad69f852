/*
 * Checks who gets a report, who may still be added and which addresses are refused. Each test
 * replaces the whole desk state, then calls functions that read it or write to its stakeholders.
 * `receives` carries the outcome: 'all' and 'reports' make a reader, 'nothing' keeps the entry
 * without sending, and a missing value leaves the question open.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Piece, Stakeholder } from '../../../core/siteRecords.ts'
import { anAction, aPiece, aStakeholder } from '../../../core/worksheets/testSite.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { peopleIn } from '../register/usePeople.ts'
import { takeAddress, updateStakeholder } from '../register/changeStakeholders.ts'
import { seed } from '../initialState.ts'
import { type DeskState, getState, replaceState } from '../state.ts'
import {
  otherReaders,
  recipientsAgain,
  reportRecipients,
  sendReportsTo,
  sendReportsToWriter,
  unusableAddresses,
} from './reportRecipients.ts'

// The client's name expected below is a translated text, used because `client` is empty there.
beforeEach(() => followLanguage('fr'))

/**
 * Parts replace whole fields of the seed, so a test that changes one field of `site` has to spread
 * the rest.
 */
function open(parts: Partial<DeskState>): void {
  replaceState({ ...seed(), ready: true, ...parts })
}

const emails = (people: Stakeholder[]) => people.map(({ email }) => email)
const others = () => otherReaders(peopleIn(getState()), getState().microsoftAccount)

test('a report goes once to the client, the designer and whoever has a plain address', () => {
  const { site, stakeholders } = seed()
  const given = [
    'moa@a.example',
    'MOA@A.example',
    'same@b.example',
    'same@b.example',
    '',
    'x@b.example, y@b.example',
    'no-reply@b.example',
  ]
  open({
    site: { ...site, clientEmail: 'Moa@a.example', designerEmail: 'moa@a.example', client: '' },
    stakeholders: given.map((email, index) => ({ ...stakeholders[index]!, email })),
  })
  // Addresses are compared in lower case: the designer's and the first two given equal the
  // client's, and the repeated one counts once, which leaves two recipients.
  const recipients = reportRecipients()
  expect(emails(recipients)).toEqual(['Moa@a.example', 'same@b.example'])
  expect(recipients[0]).toMatchObject({ id: 'moa', company: 'Maîtrise d’ouvrage' })
  // The empty address is not told of, since nothing was given there.
  expect(unusableAddresses(getState())).toEqual(given.slice(-2))
})

/** A site as a folder makes it: the firms of its register have no address, and everybody else has only written. */
function openKeptSite(parts: Partial<DeskState> = {}): void {
  const firms = ['Menuiserie Le Goff', 'Kerbrat Gros Œuvre']
  const { site } = seed()
  const authors = [
    'Promo Outillage <promo@outils.example>',
    'Yann Le Goff <yann@legoff.example>',
    'OPC <claire@morvan-opc.example>',
    'Hélène Kerdraon <helene@gmail.com>',
  ]
  const mail = (author: string, at: number): Piece => aPiece(`EM-${at}`, { kind: 'email', author })
  open({
    site: { ...site, clientEmail: '', designerEmail: '' },
    stakeholders: firms.map((company) => {
      // Without `receives` the firm is no reader, and its empty address keeps it out of `asked` as
      // well.
      const { receives: _, ...firm } = aStakeholder('GO', { id: company, company, contact: company, email: '' })
      return firm
    }),
    actions: firms.map((owner, index) => anAction(`A-${index}`, { owner, stakeholderId: owner })),
    pieces: authors.map(mail),
    microsoftAccount: { name: 'C. Morvan', email: 'Claire@morvan-opc.example' },
    ...parts,
  })
}

test('nobody gets a report for having written; who was added gets nothing else, until taken off again', () => {
  openKeptSite()
  expect(reportRecipients()).toEqual([])
  const { asked, writers } = others()
  expect(asked).toEqual([])
  expect(writers.map(({ address }) => address)).toEqual(['promo@outils.example', 'yann@legoff.example'])

  // `writers` was read before both changes. The firm stands first among the stakeholders, so the
  // address it takes comes before that of the writer added at the end.
  takeAddress('Menuiserie Le Goff', writers[1]!)
  sendReportsToWriter(writers[0]!)
  expect(emails(reportRecipients())).toEqual(['yann@legoff.example', 'promo@outils.example'])
  expect(getState().stakeholders[0]).toMatchObject({ contact: 'Yann Le Goff', receives: 'all' })
  const added = getState().stakeholders.at(-1)!
  expect(added).toMatchObject({ company: 'Promo Outillage', receives: 'reports' })
  expect(others().writers).toEqual([])

  // Taking off sets 'nothing' and keeps the entry; its address no longer counts as known, so the
  // writer is offered again.
  sendReportsTo([added.id], false)
  expect(emails(reportRecipients())).toEqual(['yann@legoff.example'])
  sendReportsToWriter(others().writers[0]!)
  // Two firms and one added: the second request reuses the entry of the first.
  expect(getState().stakeholders).toHaveLength(3)
})

test('whom an earlier version knew by a mail is asked about until the user answers', () => {
  const { receives: _, ...sender } = aStakeholder('TCE', { id: 'x', email: 'm@lebrun.example', summoned: false })
  openKeptSite({ stakeholders: [sender] })
  expect(reportRecipients()).toEqual([])
  expect(emails(others().asked)).toEqual(['m@lebrun.example'])
  sendReportsTo(['x'], true)
  expect([emails(reportRecipients()), others().asked]).toEqual([['m@lebrun.example'], []])
})

test('a firm keeps its place among the people of an issue while its address changes', () => {
  const people = ['a', 'b', 'c'].map((id) => aStakeholder('GO', { id, email: `${id}@firm.example` }))
  openKeptSite({ stakeholders: people })
  // Only a and b belong to the issue. Once a is taken off, b is found by its id at the new
  // address, and c must not come in although the site has it.
  const recipients = people.slice(0, 2).map(({ id, company, email }) => ({ id, company, email }))
  sendReportsTo(['a'], false)
  updateStakeholder('b', { email: 'bureau@firm.example' })
  expect(emails(recipientsAgain({ recipients }))).toEqual(['bureau@firm.example'])
})
