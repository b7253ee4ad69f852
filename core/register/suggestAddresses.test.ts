import { expect, test } from 'vitest'
import { aStakeholder } from '../worksheets/testSite.ts'
import { offersFor } from './suggestAddresses.ts'
import { fromWorkbook, site } from './testPeople.ts'

test.each([
  // firm                   who wrote                                                   offered, with those that are sure
  ['Menuiserie Le Goff', 'Yann <yann@legoff.example>', 'sure'],
  ['Menuiserie Le Goff', 'Yann <yann@menuiserie-legoff.example>', 'sure'],
  ['Élec’Ouest', 'T. Riou <t.riou@elec-ouest.example>', 'sure'],
  ['Topline Roofing', 'Sam <sam@mail.topline-roofing.co.uk>', 'sure'],
  ['Thermique du Val', 'Aïcha <a.rahmani@thermique-val.example>', 'sure'],
  ['Topline Roofing', 'News <news@roofing.example>', ''],
  ['Mercer Interiors', 'Deals <deals@interiors-weekly.example>', ''],
  ['Kerbrat Gros Œuvre', 'Erwan <e@kerbrat-avocats.example>', 'singly'],
  ['Sanitherm', 'Sanitherm <no-reply@factures-en-ligne.example>', 'singly'],
  ['Menuiserie Kervadec', 'Menuiserie Kervadec <kervadec@gmail.com>', 'singly'],
  ['Menuiserie Le Goff', 'Yann Le Goff <ylg@orange.fr>', 'singly'],
  ['Didier', 'Didier Leroy <didier@promo-outillage.example>', ''],
])('to %s, %s is offered %s', (company, author, how) => {
  const [offer] = offersFor(site([fromWorkbook('TCE', company)], [author]), company)
  expect(offer ? (offer.isSure ? 'sure' : 'singly') : '').toBe(how)
})

test('the likeliest address comes first, then the newest, and one that somebody has is not offered', () => {
  const firm = fromWorkbook('MIN', 'Menuiserie Le Goff')
  const authors = ['Promo Le Goff <promo@gmail.com>', 'Bureau <bureau@legoff.example>', 'Yann <yann@legoff.example>']
  const colleague = aStakeholder('MIN', { company: 'Yann', email: 'yann@legoff.example' })
  expect(offersFor(site([firm, colleague], authors), firm.company)).toEqual([
    { name: 'Bureau', address: 'bureau@legoff.example', subject: 'Mail 1', isSure: true },
    { name: 'Promo Le Goff', address: 'promo@gmail.com', subject: 'Mail 0', isSure: false },
  ])
})

test('a host that is called like another firm of the site is that one’s', () => {
  const [brothers, painters] = [fromWorkbook('PLA', 'Martin Frères'), fromWorkbook('PEI', 'Martin Peinture')]
  const ctx = site([brothers, painters], ['Julie Martin <julie@martin-peinture.example>'])
  expect([brothers, painters].map(({ company }) => offersFor(ctx, company).length)).toEqual([0, 1])
})
