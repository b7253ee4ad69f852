import { expect, test } from 'vitest'
import { peopleOf } from './sitePeople.ts'
import { known, site, wrote } from './testPeople.ts'

test('a model is told of those by whom its answer is read', () => {
  const people = peopleOf(site(known, wrote))
  expect(people.map(({ contact, company }) => `${contact} — ${company}`).slice(known.length)).toEqual([
    ' — Ville de Sarzac',
    'Jeanne Morel — Cabinet Morel',
    'Thibault Kerbrat — Rozec Gros Œuvre',
    'Yann Le Goff — Menuiserie Le Goff',
    'Rose Hamon — Ville de Sarzac',
  ])
})
