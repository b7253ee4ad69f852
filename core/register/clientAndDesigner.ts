// The client and the designer: the site's sheet has their names and addresses, and lists call them "MOA", "Council", "Archi".

import type { SiteRecord, Stakeholder } from '../siteRecords.ts'
import { domainOf, plainAddress } from './firmAddresses.ts'
import { answersTo, isCalled, nameKey, partsOf, tradesOfCode } from './firmNames.ts'

export type PartiesOnSheet = Pick<SiteRecord, 'client' | 'designer' | 'clientEmail' | 'designerEmail'>

/** Both, as the site's sheet gives them. */
export function partiesOf({ client, designer, clientEmail, designerEmail }: PartiesOnSheet) {
  return [
    { tradeCode: 'MOA', company: client, email: plainAddress(clientEmail) },
    { tradeCode: 'MOE', company: designer, email: plainAddress(designerEmail) },
  ] as const
}

/** The client or the designer, if somebody is one of them, whatever a list calls them. */
export function partyOf(site: PartiesOnSheet, { company, tradeCode }: Pick<Stakeholder, 'company' | 'tradeCode'>) {
  const parties = partiesOf(site)
  const isCalledSo = (party: Pick<Stakeholder, 'company' | 'tradeCode'>) =>
    [party.company, party.tradeCode].some((name) => nameKey(name) === nameKey(company))
  const trades = tradesOfCode(tradeCode)
  // "Roussin", a mason, isn't "Atelier Roussin".
  const mayBe = parties.filter((party) => {
    return trades.length === 0 || tradesOfCode(party.tradeCode).some((trade) => trades.includes(trade))
  })
  return parties.find(isCalledSo) ?? mayBe.find((party) => answersTo(company)({ ...party, contact: '' }))
}

/** What the register has for one of them, first whoever is called as on the site's sheet. */
export function firmsOfParty(
  site: PartiesOnSheet,
  firms: readonly Stakeholder[],
  party: ReturnType<typeof partiesOf>[number],
): Stakeholder[] {
  const called = firms.filter((one) => isCalled(one, party.company))
  const theirs = firms.filter((one) => !called.includes(one) && partyOf(site, one)?.tradeCode === party.tradeCode)
  // "Roussin" with an address of its own isn't "Atelier Roussin", but "Client" is the client.
  const isAnother = ({ company, email, receives }: Stakeholder) => {
    const domain = domainOf(email)
    const isTheirs = email === party.email || (domain !== '' && domain === domainOf(party.email))
    return receives === 'all' && email !== '' && !isTheirs && partsOf(company).words.length > 0
  }
  return [...called, ...theirs.filter((one) => !isAnother(one))]
}
