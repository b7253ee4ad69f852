/*
 * Checks which stakeholder an action belongs to while companies are entered, renamed, completed
 * and removed, and whether that still holds once a site is opened again. The first tests run
 * against a stand-alone main part and a fresh store; where storage matters, they leave the site
 * for a second one and come back. The tests in the `describe` work on the seeded site with the
 * functions imported at the top. Throughout, an action carries its owner as text and its
 * stakeholder as an id, and the two may part: a removed company leaves its name behind.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { freshStore } from '../../testing/freshStore.ts'
import { seed } from '../initialState.ts'
import { getState, replaceState, set } from '../state.ts'
import { addAction, updateAction } from './changeActions.ts'
import { addStakeholder, removeStakeholder, takeAddress, updateStakeholder } from './changeStakeholders.ts'

let main: MainPart
beforeEach(() => {
  main = startMainPart()
})
afterEach(() => main.stop())

test('somebody who was removed stays removed, although actions still carry the name', async () => {
  const gare = main.addSite('Gare')
  const parc = main.addSite('Parc')
  // The functions are imported only after this call, so that they write into the store whose
  // `getState` is read here. Their local names hide the imports at the top.
  const { initialize, openSite, getState } = await freshStore()
  const { addAction, updateAction } = await import('./changeActions.ts')
  const { addStakeholder, removeStakeholder } = await import('./changeStakeholders.ts')
  const companies = () => getState().stakeholders.map(({ company }) => company)
  // Going to the other site and back makes the store load this one again, which is when a name in
  // an action could bring its company back.
  const reopen = async () => {
    await openSite(gare.id)
    await openSite(parc.id)
  }
  await initialize()
  await openSite(parc.id)
  const { ref, stakeholderId } = addAction({ description: 'Livrer', owner: 'Rozec', deadline: '2026-07-24' })!
  addAction({ description: 'Poser', owner: 'Abgrall', deadline: '2026-07-24' })

  removeStakeholder(stakeholderId!)
  await reopen()
  // Owner and trade stay as they are, so updateAction hands on the stakeholder id that removal
  // left instead of looking the name up again.
  updateAction(ref, { description: 'Livrer les menuiseries' })
  await reopen()
  expect(companies()).toEqual(['Abgrall'])
  expect(getState().actions[0]).toMatchObject({ owner: 'Rozec', description: 'Livrer les menuiseries' })

  // Entered again by hand, the company has its actions back at once.
  const again = addStakeholder({ company: 'rozec' })!
  expect(getState().actions[0]).toMatchObject({ stakeholderId: again.id })
  await reopen()
  // The regained link has to be stored too, not just held in memory.
  expect(getState().actions[0]).toMatchObject({ stakeholderId: again.id })
})

test('an action of nobody’s that was stored as an advertiser’s is nobody’s again', async () => {
  const gare = main.addSite('Gare')
  const parc = main.addSite('Parc')
  const { initialize, openSite, getState, set } = await freshStore()
  const { addAction } = await import('./changeActions.ts')
  const { addStakeholder } = await import('./changeStakeholders.ts')
  await initialize()
  await openSite(parc.id)
  const stakeholderId = addStakeholder({ company: 'Promo-outillage' })!.id
  const action = addAction({ description: 'Trier', deadline: '2026-07-24' })!
  // The link is planted by a direct write, because addAction gives an action without an owner no
  // stakeholder.
  set((state) => void (state.actions = [{ ...action, stakeholderId }]))
  await openSite(gare.id)
  await openSite(parc.id)
  // Opening the site drops the link, although the company it pointed to was entered properly.
  expect(getState().actions[0]?.stakeholderId).toBeUndefined()
})

test('the client is one stakeholder and gets one letter, whatever lists and the site’s sheet call it', async () => {
  const gare = main.addSite('Gare')
  const parc = main.addSite('Parc')
  const { initialize, openSite, getState } = await freshStore()
  const { addAction } = await import('./changeActions.ts')
  const { ask } = await import('../worksheets/askQuestion.ts')
  const { updateSite } = await import('../site/updateSiteSheet.ts')
  await initialize()
  await openSite(parc.id)
  // These become A-001 to A-003 while the site has no client yet. "Trust" is part of the client's
  // later name; "Marram Joinery" shares a word with it but is another firm.
  for (const owner of ['Trust', 'Marram House Trust', 'Marram Joinery']) {
    addAction({ description: `Livrer ${owner}`, owner, deadline: '2026-01-05' })
  }
  updateSite({ client: 'Marram House Trust', clientEmail: 'office@marram.example' })
  await openSite(gare.id)
  await openSite(parc.id)
  // Opened after the client is known, so the general word "Client" has to lead to the company on
  // the site's sheet.
  addAction({ description: 'Choisir les teintes', owner: 'Client', deadline: '2026-01-05' })

  expect(getState().stakeholders.map(({ company }) => company)).toEqual(['Marram House Trust', 'Marram Joinery'])
  const { proposals } = ask('Relances')!
  // One letter gathers the three actions of the client under the address from the sheet. The
  // joinery keeps its own letter, with no address.
  expect(proposals).toMatchObject([
    { to: 'office@marram.example', refs: ['A-001', 'A-002', 'A-004'] },
    { to: '', refs: ['A-003'] },
  ])
})

test('whoever has an address of their own at the client stays, and has the actions of mere names', async () => {
  const gare = main.addSite('Gare')
  const parc = main.addSite('Parc')
  const { initialize, openSite, getState } = await freshStore()
  const { addAction } = await import('./changeActions.ts')
  const { addStakeholder } = await import('./changeStakeholders.ts')
  const { updateSite } = await import('../site/updateSiteSheet.ts')
  await initialize()
  await openSite(parc.id)
  addAction({ description: 'Livrer', owner: 'Marram House Trust', deadline: '2026-01-05' })
  // Each company is a part of the client's full name, and the index gives each its own address: 0@
  // and 1@.
  const [ann, bob] = ['Marram', 'House Trust'].map((company, at) => {
    return addStakeholder({ company, contact: company, email: `${at}@marram.example` })!
  })
  updateSite({ client: 'Marram House Trust', clientEmail: 'office@marram.example' })
  await openSite(gare.id)
  await openSite(parc.id)
  // Both entries stay exactly as addStakeholder returned them, and no third one appears with the
  // office address.
  expect(getState().stakeholders).toEqual([ann, bob])
  // The action keeps its owner's text and is linked by id alone to the first of the two.
  expect(getState().actions[0]).toMatchObject({ owner: 'Marram House Trust', stakeholderId: ann!.id })
})

test('a company that a validated action brings is known at once, and a missing name is nobody’s', async () => {
  const gare = main.addSite('Gare')
  const parc = main.addSite('Parc')
  const { initialize, openSite, getState, set } = await freshStore()
  const { ask } = await import('../worksheets/askQuestion.ts')
  const { validateProposal } = await import('../worksheets/validateProposals.ts')
  await initialize()
  await openSite(parc.id)
  const { id } = ask('Et la grue ?')!
  const create = { kind: 'create', status: 'proposed', tradeCode: 'GO', deadline: '2026-07-24' } as const
  // The second owner is the text that stands where a name is missing from the settings, and must
  // not become a company.
  const proposals = ['Rozec', 'Votre nom (Réglages)'].map((owner, i) => {
    return { ...create, id: `p${i}`, description: `Livrer ${i}`, owner, cites: [] }
  })
  // The sheet's own proposals are replaced, so the test decides what is validated and by which id.
  set((state) => void (state.worksheets = state.worksheets.map((sheet) => ({ ...sheet, proposals }))))
  for (const proposal of proposals) validateProposal(id, proposal.id)
  // Read before any reopening: validating must link the new company by itself, without waiting for
  // the site to be loaded.
  expect(getState().actions[0]?.stakeholderId).toBe(getState().stakeholders[0]?.id)
  expect(getState().journal[0]?.detail).toContain('par l’OPC')

  await openSite(gare.id)
  await openSite(parc.id)
  // After the reopening the missing name reads as unassigned, while Rozec keeps its action and its
  // entry.
  expect(getState().actions.map(({ owner }) => owner)).toEqual(['Rozec', 'À affecter'])
  expect(getState().stakeholders.map(({ company }) => company)).toEqual(['Rozec'])
})

test('two people of one firm stand side by side, and each keeps an address', async () => {
  const parc = main.addSite('Parc')
  const { initialize, openSite, getState } = await freshStore()
  const { addAction } = await import('./changeActions.ts')
  const { addStakeholder, removeStakeholder } = await import('./changeStakeholders.ts')
  await initialize()
  await openSite(parc.id)
  const company = 'Thermique du Val'
  const people = () => getState().stakeholders.map(({ contact, email, tradeCode }) => [contact, email, tradeCode])
  addAction({ description: 'Tubes', owner: company, tradeCode: 'PLB', deadline: '2026-07-24' })
  // The action has created an entry that bears only the company's name. Marc completes it instead
  // of adding a second, and the general trade TCE does not replace PLB.
  addStakeholder({ company, contact: 'Marc', email: 'marc@val.example', tradeCode: 'TCE' })
  expect(people()).toEqual([['Marc', 'marc@val.example', 'PLB']])
  // Another contact with another address is a second person, so this adds an entry.
  addStakeholder({ company, contact: 'Léa', email: 'lea@val.example', tradeCode: 'CVC' })
  // The same contact again only replaces the address, and the trade CVC stays although none is
  // given.
  addStakeholder({ company, contact: 'Léa', email: 'lea.roux@val.example' })
  // With no contact named, the address goes to the firm's first entry, which keeps Marc as its
  // contact.
  addStakeholder({ company, email: 'bureau@val.example' })
  expect(people()).toEqual([
    ['Marc', 'bureau@val.example', 'PLB'],
    ['Léa', 'lea.roux@val.example', 'CVC'],
  ])
  // When one of two people goes, the firm is still there, so the action passes to Léa, who is now
  // first in the list.
  removeStakeholder(getState().stakeholders[0]!.id)
  expect(getState().actions[0]?.stakeholderId).toBe(getState().stakeholders[0]!.id)
})

// These store nothing, and need no fresh store.
describe('on the site that is open', () => {
  const action = (ref: string) => getState().actions.find((entry) => entry.ref === ref)!
  beforeEach(() => replaceState({ ...seed(), mode: 'real', ready: true }))

  test('a company is completed, renamed with its actions, and removed without them', () => {
    const company = 'Rozec Construction'
    const before = getState().stakeholders.length
    // Capitals do not make another company. The known spelling is kept, the address is trimmed,
    // and an empty contact does not wipe out the one on record.
    const known = addStakeholder({ company: company.toUpperCase(), email: ' new@rozec.example ', contact: '' })!
    expect(known).toMatchObject({ company, email: 'new@rozec.example', contact: 'Moussa Diarra', tradeCode: 'GO' })
    expect(getState().stakeholders).toHaveLength(before)
    // A direct write changes the owner's text alone and leaves the link as it was, so the rename
    // below has to find A-098 by its name.
    set((state) => {
      state.actions = state.actions.map((entry) => (entry.ref === 'A-098' ? { ...entry, owner: company } : entry))
    })
    updateStakeholder(known.id, { company: 'Rozec BTP' })
    expect([action('A-098'), action('A-104')]).toMatchObject([
      { owner: 'Rozec BTP', stakeholderId: known.id },
      { owner: 'Rozec BTP' },
    ])
    // Removal clears the link but not the text, so the register still tells who the action was
    // meant for.
    removeStakeholder(known.id)
    expect(action('A-104')).toMatchObject({ owner: 'Rozec BTP', stakeholderId: '' })
  })

  // A typed contact stays when it can be the sender, even with a title, a job or just an initial.
  // Otherwise the sender's name replaces it: a shared surname is not enough, and neither is the
  // firm's own name.
  test.each([
    // typed                          who wrote                whom letters greet
    ['M. Ronan Briand, conducteur', 'Ronan BRIAND', 'M. Ronan Briand, conducteur'],
    ['R. Briand', 'Ronan Briand', 'R. Briand'],
    ['M. Ronan Briand, conducteur', 'Maud Briand', 'Maud Briand'],
    ['Charpente Briand', 'Ronan Briand', 'Ronan Briand'],
    // An earlier click took the address of a robot.
    ['Ne pas répondre', 'Ronan Briand', 'Ronan Briand'],
  ])('with the contact "%s", the address of %s is taken for %s', (contact, name, greeted) => {
    const company = 'Charpente Briand'
    const before = getState().stakeholders.length
    addStakeholder({ company, contact, email: 'no-reply@briand.example' })
    takeAddress(company, { name, address: 'r@briand.example', subject: '' })
    // The slice holds what was added since `before`. Exactly one entry shows that the address went
    // to the firm just entered and not to a new one.
    expect(getState().stakeholders.slice(before)).toMatchObject([{ contact: greeted, email: 'r@briand.example' }])
  })

  test('a firm that is entered without its trade has the actions that name it with its trade', () => {
    const open = () => addAction({ description: 'Peindre', owner: 'Salaun (peintre)', deadline: '2026-07-24' })!
    const { ref, stakeholderId } = open()
    // Takes away the entry that opening the action has made, so that "Salaun" is entered afresh
    // with no trade in its name.
    removeStakeholder(stakeholderId!)
    const { id } = addStakeholder({ company: 'Salaun' })!
    // The action that was there before and one opened afterwards must both reach the new entry,
    // though they write "Salaun (peintre)".
    expect([action(ref).stakeholderId, open().stakeholderId]).toEqual([id, id])
    // Two entries of one firm are made one.
    const second = addStakeholder({ company: 'Salaun Peinture' })!
    // A changed owner makes updateAction look the stakeholder up again, which moves the action to
    // the second entry.
    updateAction(ref, { owner: second.company })
    expect(action(ref).stakeholderId).toBe(second.id)
    removeStakeholder(second.id)
    // The action falls back to the remaining entry of the same firm instead of being left without
    // one.
    expect(action(ref).stakeholderId).toBe(id)
  })

  // The architect holds an action by a part of his firm's name only until a firm of just that name
  // is entered. The trade MOE or the word "Architecte" keeps it with him, and a firm with the
  // action's own trade keeps it too.
  test.each([
    // named       beside   who had it until now         who has it once the painter Kervella is entered
    ['Kervella', 'TCE', 'Atelier Kervella Bosc', 'Kervella'],
    ['Kervella', 'MOE', 'Atelier Kervella Bosc', 'Atelier Kervella Bosc'],
    ['Architecte', 'TCE', 'Atelier Kervella Bosc', 'Atelier Kervella Bosc'],
    // A plumber has boilers, whoever else is called like him.
    ['Kervella', 'CVC', 'Kervella Plomberie', 'Kervella Plomberie'],
  ])('a firm that is entered has what the architect had in its name: "%s" (%s)', (owner, tradeCode, before, after) => {
    set((state) => void (state.site = { ...state.site, designer: 'Atelier Kervella Bosc' }))
    // Only the plumber's row needs its holder entered beforehand; in the others it is the designer
    // set on the site.
    if (tradeCode === 'CVC') addStakeholder({ company: before, tradeCode })
    const { ref } = addAction({ description: 'Livrer', owner, tradeCode, deadline: '2026-07-24' })!
    // Looks the link up anew on each call, so the same check serves before and after the painter
    // is entered.
    const company = () => getState().stakeholders.find(({ id }) => id === action(ref).stakeholderId)?.company
    expect(company()).toBe(before)
    // Entered after the action on purpose: what is tested is whether an existing link moves, not
    // how a new action finds its firm.
    addStakeholder({ company: 'Kervella', tradeCode: 'PEI' })
    expect(company()).toBe(after)
  })

  // Signs count when companies are told apart: "&" and "," leave the same words here, yet each
  // name must get an id of its own.
  test('companies whose names differ in signs alone are two stakeholders', () => {
    const [first, second] = ['Le Goff & Fils', 'Le Goff, Fils'].map((company) => addStakeholder({ company })!.id)
    expect(first).not.toBe(second)
  })
})
