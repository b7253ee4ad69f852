/*
 * Checks in the stakeholders view that one click takes the addresses that leave no choice, and
 * that reminders then go to them. The function open fills the store with firms that have no
 * address, one action for each and the mails from which addresses can be drawn. A firm's place in
 * FIRMS ties it to its action, as f0 to A-000. The outcome is read from the proposals that ask
 * leaves and from the offers still on the page.
 */
import { act } from 'react'
import { expect, test } from 'vitest'
import { aPiece, aStakeholder, anAction } from '../../../core/worksheets/testSite.ts'
import { seed } from '../../store/initialState.ts'
import { replaceState } from '../../store/state.ts'
import { ask } from '../../store/worksheets/askQuestion.ts'
import { render } from '../../testing/render.tsx'
import { Stakeholders } from '../register/Stakeholders.tsx'

/**
 * The day has one digit because it is put after "2026-07-0": 8 gives 2026-07-08. Rozec's invoice
 * and no-reply mails, of the 8th and 9th, are newer than Léa Roux's of the 1st, yet hers is the
 * address expected below.
 */
const MAILS: [day: number, author: string, subject: string][] = [
  [8, 'Rozec <factures@rozec.example>', 'Votre facture 2231'],
  [1, 'Léa Roux <lea.roux@rozec.example>', 'Coffrages'],
  [9, 'Ne pas répondre <ne-pas-repondre@rozec.example>', 'Bon de livraison'],
  [5, 'Comptabilité <compta@menuiserie-gadal.example>', 'Situation 4'],
  [2, 'Yann Gadal <yann@menuiserie-gadal.example>', 'Seuils'],
  [6, 'Aline Sorel <a.sorel@peinture-sorel.example>', 'Teintes'],
  // One man for two firms.
  [3, 'Luc Briand <luc@briand.example>', 'Chauffage et tableau'],
  // Whoever writes from the other host isn't the tiler.
  [4, 'Inès Kerjean <ines@carrelage-kerjean.example>', 'Plinthes'],
  [9, 'Carrelage Kerjean <contact@kerjean-carrelage.example>', 'Nos nouvelles coordonnées'],
]
const FIRMS = [
  'Rozec',
  'Menuiserie Gadal',
  'Peinture Sorel',
  'Plomberie Briand',
  'Électricité Briand',
  'Carrelage Kerjean',
]

function open(): HTMLElement {
  const stakeholders = FIRMS.map((company, at) => {
    // The firm's own name stands in as its contact, which is why it appears as toName wherever no
    // address was taken.
    const { receives: _, ...firm } = aStakeholder('TCE', { id: `f${at}`, company, contact: company, email: '' })
    return firm
  })
  replaceState({
    ...seed(),
    stakeholders,
    actions: FIRMS.map((owner, at) =>
      anAction(`A-00${at}`, { owner, stakeholderId: `f${at}`, deadline: '2026-07-01' }),
    ),
    pieces: MAILS.map(([day, author, title], at) =>
      aPiece(`EM-${at}`, { kind: 'email', author, title, date: `2026-07-0${day}` }),
    ),
    reports: [],
  })
  return render(<Stakeholders focus={null} />).host
}

test('one click takes the addresses where there is nothing to choose, and letters go to people who read them', async () => {
  const host = open()
  const all = [...host.querySelectorAll('button')].find(({ textContent }) => textContent.startsWith('Prendre les'))!
  // Three firms are sure: Rozec, Menuiserie Gadal and Peinture Sorel. The two Briand firms share
  // one writer, and Kerjean is written for from two hosts, so these three are left to the user.
  expect(all.textContent).toContain('3')
  await act(async () => all.click())

  // Firms whose address is still open get their letter all the same, with an empty address.
  // Proposals of other kinds are dropped before comparing.
  const letters = ask('Relances', 'question', 'reminders')!.proposals
  expect(
    letters.flatMap((letter) => (letter.kind === 'reminder' ? [[letter.company, letter.toName, letter.to]] : [])),
  ).toEqual([
    ['Rozec', 'Léa Roux', 'lea.roux@rozec.example'],
    ['Menuiserie Gadal', 'Yann Gadal', 'yann@menuiserie-gadal.example'],
    ['Peinture Sorel', 'Aline Sorel', 'a.sorel@peinture-sorel.example'],
    ['Plomberie Briand', 'Plomberie Briand', ''],
    ['Électricité Briand', 'Électricité Briand', ''],
    ['Carrelage Kerjean', 'Carrelage Kerjean', ''],
  ])
  // What is left is chosen by the mail that brought it.
  const offers = [...host.querySelectorAll('.address-offers li')].map(({ textContent }) => textContent)
  // Name and address are joined by a dot, and the subject of the mail follows.
  expect(offers).toContain('Carrelage Kerjean · contact@kerjean-carrelage.example dans « Nos nouvelles coordonnées »')
})
