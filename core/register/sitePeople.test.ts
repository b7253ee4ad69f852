/*
 * Checks whom peopleOf adds to the stakeholders, and under which firm underTheirFirm puts a
 * writer, judging by the host of the address.
 */
import { expect, test } from 'vitest'
import { peopleOf, underTheirFirm } from './sitePeople.ts'
import { known, site, wrote } from './testPeople.ts'

test('a model is told of those by whom its answer is read', () => {
  const people = peopleOf(site(known, wrote))
  // The slice drops the entries that lead the list. The rest keeps the order of peopleOf: a party,
  // whose contact is empty, then the office's members, then those who wrote.
  expect(people.map(({ contact, company }) => `${contact} — ${company}`).slice(known.length)).toEqual([
    ' — Ville de Sarzac',
    'Jeanne Morel — Cabinet Morel',
    'Thibault Kerbrat — Rozec Gros Œuvre',
    'Yann Le Goff — Menuiserie Le Goff',
    'Rose Hamon — Ville de Sarzac',
  ])
})

const [NONE, GARREC, LOIRE] = ['', 'b.garrec@garrec.example', 'contact@etanche-loire.example']

// With an address known for “Garrec Frères”, “garrec.example” is theirs by its domain, and the
// looser match by name is off for “Garrec Peinture” too, so one firm is left. With no address for
// either, nothing singles one out.
test.each([
  // firms with their addresses                                  who wrote                           under whom they count
  [{ 'Étanche Loire': LOIRE }, 'metropole-loire', ''],
  [{ 'Étanche Loire': LOIRE }, 'loire', ''],
  [{ 'Étanche Loire': NONE }, 'metropole-loire', ''],
  [{ 'Étanche Loire': NONE }, 'etanche-loire', 'Étanche Loire'],
  // Firms write from two hosts of their own, and few lists say from which.
  [{ 'Plomberie Garrec': GARREC }, 'plomberie-garrec', 'Plomberie Garrec'],
  [{ 'SARL Plomberie Garrec': GARREC }, 'plomberie-garrec', 'SARL Plomberie Garrec'],
  [{ 'SARL Garrec': NONE }, 'groupe-garrec', 'SARL Garrec'],
  [{ 'SARL Garrec': 'b.garrec@orange.fr' }, 'garrec', 'SARL Garrec'],
  [{ Garrec: NONE }, 'garrec-avocats', ''],
  // Two firms have a word in common.
  [{ 'Étanche Loire': LOIRE, 'Loire Façades': NONE }, 'etanche-loire', 'Étanche Loire'],
  [{ 'Étanche Loire': LOIRE, 'Loire Façades': NONE }, 'loire-facades', 'Loire Façades'],
  [{ 'Étanche Loire': LOIRE, 'Loire Façades': NONE }, 'metropole-loire', ''],
  [{ 'Garrec Frères': GARREC, 'Garrec Peinture': NONE }, 'garrec', 'Garrec Frères'],
  [{ 'Garrec Frères': NONE, 'Garrec Peinture': NONE }, 'garrec', ''],
])('on a site with %j, who writes from %s.example counts under "%s"', (firms, host, company) => {
  const people = Object.entries(firms).map(([name, email]) => ({ company: name, contact: '', tradeCode: 'TCE', email }))
  // A writer who fits no firm, or more than one, gives undefined, which the table writes as an
  // empty name.
  expect(underTheirFirm(people, { name: 'Julien Faure', address: `j.faure@${host}.example` })?.company ?? '').toBe(
    company,
  )
})
