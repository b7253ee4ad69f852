/*
 * Checks which senders' addresses offersFor proposes for a firm, in which order, and which of them
 * it marks as sure. Each case builds a site from firms and mail authors, then reads the offers for
 * one firm. A sure offer may be taken together with those of other firms, while the others are
 * left for the user to take one by one.
 */
import { expect, test } from 'vitest'
import { aStakeholder } from '../worksheets/testSite.ts'
import { offersFor } from './suggestAddresses.ts'
import { fromWorkbook, site } from './testPeople.ts'

// A host that carries the firm's name makes an offer sure, even with its words turned round or
// below a subdomain; a mere trade word such as “roofing” offers nothing. The name of the sender
// alone, on a foreign host, is good for a single offer at most. A sign of an unread mailbox counts
// in the name as well as in the address, but “facture” inside “Manufacture” is no sign of a
// billing office.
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
  ['Sanitherm', 'Sanitherm <bonjour@factures-en-ligne.example>', 'singly'],
  // Nobody reads there, or only whoever pays.
  ['Sanitherm', 'Sanitherm <no-reply@sanitherm.example>', ''],
  ['Sanitherm', 'Ne pas répondre <contact@sanitherm.example>', ''],
  ['Sanitherm', 'sanitherm.do-not-reply@sanitherm.example', ''],
  ['Sanitherm', 'La newsletter <lettre@sanitherm.example>', ''],
  ['Sanitherm', 'notifications@sanitherm.example', ''],
  ['Sanitherm', 'Bruno Replat <bruno.replat@sanitherm.example>', 'sure'],
  ['Sanitherm', 'Sanitherm <facturation@sanitherm.example>', 'singly'],
  ['Manufacture du Val', 'Manufacture du Val <bonjour@manufacture-val.example>', 'sure'],
  ['Sanitherm', 'Accounts <office@sanitherm.example>', 'singly'],
  ['Menuiserie Kervadec', 'Menuiserie Kervadec <kervadec@gmail.com>', 'singly'],
  ['Menuiserie Le Goff', 'Yann Le Goff <ylg@orange.fr>', 'singly'],
  ['Didier', 'Didier Leroy <didier@promo-outillage.example>', ''],
])('to %s, %s is offered %s', (company, author, how) => {
  // Each row has one author, so the first offer is the one to judge, and an empty list leaves it
  // undefined.
  const [offer] = offersFor(site([fromWorkbook('TCE', company)], [author]), company)
  expect(offer ? (offer.isSure ? 'sure' : 'singly') : '').toBe(how)
})

test('the likeliest address comes first, then the newest, and one that somebody has is not offered', () => {
  const firm = fromWorkbook('MIN', 'Menuiserie Le Goff')
  // The subjects count from 0, the newest. “Promo” is newer than “Bureau” but comes second, as its
  // host isn't called after the firm. Yann's address is missing from the result because the
  // colleague already has it.
  const authors = ['Promo Le Goff <promo@gmail.com>', 'Bureau <bureau@legoff.example>', 'Yann <yann@legoff.example>']
  const colleague = aStakeholder('MIN', { company: 'Yann', email: 'yann@legoff.example' })
  expect(offersFor(site([firm, colleague], authors), firm.company)).toEqual([
    { name: 'Bureau', address: 'bureau@legoff.example', subject: 'Mail 1', isSure: false },
    { name: 'Promo Le Goff', address: 'promo@gmail.com', subject: 'Mail 0', isSure: false },
  ])
})

const ROUX = 'Léa Roux <lea@rozec.example>'

// Being sure takes a single candidate: Luc and Léa on one host rule each other out, while a
// billing or no-reply address on that same host doesn't compete with her. On a second host even
// such an address raises doubt about which host is the firm's. Subdomains of one host, “news.” and
// “mail.”, raise none.
test.each<[string[], string[], string | undefined]>([
  // the site's firms                       who wrote, the last one first                         taken with others
  [['Rozec'], ['Rozec <invoices@rozec.example>', 'no-reply@rozec.example', ROUX], 'lea@rozec.example'],
  [['Rozec'], ['Luc <luc@rozec.example>', ROUX], undefined],
  [['Rozec'], ['Léa Rozec <rozec@gmail.com>', ROUX], undefined],
  [['Rozec'], ['Rozec Martin <rozec@gmail.com>', ROUX], 'lea@rozec.example'],
  // One of the two hosts isn't the firm's.
  [['Charpente Rozec'], ['contact@rozec-charpente.example', 'Léa <lea@charpente-rozec.example>'], undefined],
  [['Charpente Rozec'], ['contact@rozec.example', 'Léa <lea@charpente-rozec-29.example>'], undefined],
  [['Charpente Rozec'], ['compta@rozec.example', 'Léa <lea@charpente-rozec.example>'], undefined],
  [['Charpente Rozec'], ['no-reply@rozec.example', 'Léa <lea@charpente-rozec.example>'], undefined],
  [['Rozec'], ['no-reply@news.rozec.example', 'Léa <lea@mail.rozec.example>'], 'lea@mail.rozec.example'],
  [['Plomberie Rozec', 'Électricité Rozec'], [ROUX], undefined],
  [['Plomberie Rozec', 'Rozec Frères'], ['Léa <lea@plomberie-rozec.example>'], 'lea@plomberie-rozec.example'],
  // The client and the user's own practice have people who write, too.
  [['Maçonnerie Sarzac'], ['Rose <rose@sarzac.example>'], undefined],
  [['Menuiserie Morel'], ['Jeanne Morel <jeanne@morel.example>'], undefined],
])('of %j, with mails of %j, the first one’s sure address is %s', (companies, authors, taken) => {
  const ctx = site(
    companies.map((company) => fromWorkbook('TCE', company)),
    authors,
  )
  // Undefined means that no offer is sure, not that there is none. Only the first firm is asked
  // about; the others are there to compete for the name.
  expect(offersFor(ctx, companies[0]!).find(({ isSure }) => isSure)?.address).toBe(taken)
})

test('the books come last, however new their mail is', () => {
  // The authors run from newest to oldest, so the expected order is almost the reverse: Léa on the
  // firm's host is the oldest and comes first, and the newest, “compta”, goes last.
  const ctx = site([fromWorkbook('TCE', 'Métal Rozec')], ['compta@rozec.example', 'Léa Rozec <lea@gmail.com>', ROUX])
  const addresses = offersFor(ctx, 'Métal Rozec').map(({ address }) => address)
  expect(addresses).toEqual(['lea@rozec.example', 'lea@gmail.com', 'compta@rozec.example'])
})

test('a host that is called like another firm of the site is that one’s', () => {
  const [brothers, painters] = [fromWorkbook('PLA', 'Martin Frères'), fromWorkbook('PEI', 'Martin Peinture')]
  // Both firms share “Martin” with the writer and the host, but “peinture” settles it. The first
  // firm gets no offer at all, not even an unsure one.
  const ctx = site([brothers, painters], ['Julie Martin <julie@martin-peinture.example>'])
  expect([brothers, painters].map(({ company }) => offersFor(ctx, company).length)).toEqual([0, 1])
})
