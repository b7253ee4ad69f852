/*
 * Checks how an owner's name, together with the action's trade, leads to one stakeholder or to
 * none. The stakeholders clash: Paul Petit is the contact of two firms, Loïc Martin is both a
 * contact and a company, and two firms share the trade GO.
 */
import { expect, test } from 'vitest'
import { isUnassignedOwner, stakeholderInCharge, stakeholderSpokenOf } from './owners.ts'
import { aStakeholder } from '../worksheets/aSite.ts'

const stakeholders = [
  aStakeholder('TCE', { id: 'advertiser', company: 'Promo-outillage', contact: 'contact' }),
  aStakeholder('GO', { id: 'rozec', company: 'Rozec Gros Œuvre', contact: 'Loïc Martin' }),
  aStakeholder('GO', { id: 'fondations', company: 'Fondations de l’Ouest', contact: 'Paul Petit' }),
  aStakeholder('CVC', { id: 'aven', company: 'Thermique de l’Aven', contact: 'Paul Petit' }),
  aStakeholder('PEI', { id: 'painter', company: 'Loïc Martin', contact: '' }),
]

// A company goes before a contact, so Loic Martin is the painter even under GO, which is Rozec's
// trade. Without an owner, the trade must have a single stakeholder: CVC gives aven, while GO has
// two and gives none.
test.each([
  // owner                                  trade  stakeholder
  ['Fondations de l’Ouest', 'GO', 'fondations'],
  [" FONDATIONS DE L'OUEST ", 'CVC', 'fondations'],
  ['Rozec gros oeuvre', 'TCE', 'rozec'],
  ['Loic Martin', 'GO', 'painter'],
  ['Paul Petit', 'CVC', 'aven'],
  ['Paul Petit', 'TCE', undefined],
  ['Paul Petit (Thermique de l’Aven)', 'TCE', 'aven'],
  ['Jeanne Morel', 'CVC', undefined],
  ['À affecter', 'CVC', 'aven'],
  ['', 'CVC', 'aven'],
  ['À affecter', 'GO', undefined],
  ['Unassigned', 'TCE', undefined],
])('an action of "%s" in the trade %s belongs to %s', (owner, tradeCode, id) => {
  expect(stakeholderInCharge(stakeholders, { owner, tradeCode })?.id).toBe(id)
})

test.each(['Unassigned', 'UNASSIGNED', 'À affecter', ' a AFFECTER ', '', undefined])('"%s" owns nothing', (owner) => {
  expect(isUnassignedOwner(owner)).toBe(true)
})

// Blanks alone aren't the empty string, so they count as an owner here; stakeholderInCharge trims
// before it asks.
test.each(['À confirmer', '  ', 'Électricité Morvan'])('"%s" is an owner', (owner) => {
  expect(isUnassignedOwner(owner)).toBe(false)
})

test.each([
  // called           trade  stakeholder
  ['Thibault', 'TCE', 'rozec'],
  ['thibault', 'CVC', 'rozec'],
  ['Paul', 'TCE', undefined],
  ['Paul', 'CVC', 'aven'],
  ['Promo', 'TCE', undefined],
  ['Paul Petit', 'GO', 'fondations'],
  ['', 'GO', undefined],
])('"%s", who speaks of the trade %s in a meeting, is %s', (name, tradeCode, id) => {
  // The advertiser's contact becomes its own company, which peopleCalled passes over. Ids that
  // aren't in the map keep their contact.
  const people = stakeholders.map((one) => ({
    ...one,
    contact: { rozec: 'Thibault Kerbrat', advertiser: one.company }[one.id] ?? one.contact,
  }))
  expect(stakeholderSpokenOf(people, name, tradeCode)?.id).toBe(id)
})
