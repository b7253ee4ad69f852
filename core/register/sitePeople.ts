// Who the site's people are, and where letters to them go. Somebody who has only written, whom a mail names or whom a model
// found is none of them.

import type { ActionEntry, Piece, Stakeholder } from '../siteRecords.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { firmsOfParty, partiesOf, type PartiesOnSheet, partyOf } from './clientAndDesigner.ts'
import { bearsName, bearsWholeName, domainOf, nameOfHost, ownHost, usableAddress } from './firmAddresses.ts'
import { answersTo, isCalled, type Known, nameKey } from './firmNames.ts'
import { type Writer, writersOf } from './whoHasWritten.ts'

/** What of a site tells who its people are. */
export interface PeopleContext extends Pick<WorksheetContext, 'firm' | 'pieces'> {
  site: PartiesOnSheet
  stakeholders: readonly Stakeholder[]
  register: readonly Pick<ActionEntry, 'stakeholderId'>[]
  /** Of a list that is just being taken over. */
  newFirms?: readonly Person[]
}

export interface Person extends Known {
  /** Where letters to them go, '' for nowhere. */
  email: string
  /** Their entry among the stakeholders, if they have one. */
  stakeholder?: Stakeholder
  /** The user's own office has a name, and gets no letter. */
  ours?: true
}

/** Whether a stakeholder was entered by the user, or owns actions. */
export function isSitePerson({ register }: Pick<PeopleContext, 'register'>): (one: Stakeholder) => boolean {
  const owners = new Set(register.map(({ stakeholderId }) => stakeholderId))
  return ({ id, receives }) => receives === 'all' || owners.has(id)
}

/**
 * Where letters to a stakeholder go: to the address that the user has given or taken, be it on the site's sheet. '' for none,
 * and for one that nobody reads.
 */
export function addressOf(site: PartiesOnSheet, one: Stakeholder): string {
  const { email, receives } = one
  const given = receives === 'all' ? usableAddress(email) : ''
  return given || usableAddress(partyOf(site, one)?.email)
}

/**
 * Whoever can be meant by a name: the site's people, the user, and those who wrote from a firm's own host, under that firm.
 * A model is told of them, and its answer is read by them.
 */
export function peopleOf(ctx: PeopleContext): Person[] {
  const people = namedPeople(ctx)
  const known = new Set(people.map(({ contact }) => nameKey(contact)))
  const writers = writersOf(ctx.pieces).filter(({ name }) => name && !known.has(nameKey(name)))
  return [...people, ...writers.flatMap((writer) => underTheirFirm(people, writer) ?? [])]
}

function namedPeople(ctx: PeopleContext): Person[] {
  const { site, firm, stakeholders, newFirms = [] } = ctx
  const firms = stakeholders.filter(isSitePerson(ctx))
  const parties = partiesOf(site).flatMap((party): Person[] => {
    const [stakeholder] = firmsOfParty(site, firms, party)
    const known = stakeholder && { stakeholder, email: addressOf(site, stakeholder) }
    return party.company ? [{ ...party, contact: '', ...known }] : []
  })
  const members = firm.members.filter(({ name }) => name)
  return [
    ...firms.map((stakeholder) => {
      const { tradeCode } = parties.find((party) => isCalled(stakeholder, firmName(party))) ?? stakeholder
      return { ...stakeholder, tradeCode, email: addressOf(site, stakeholder), stakeholder }
    }),
    // Whom the register calls otherwise answers to both names.
    ...parties.filter(({ company, stakeholder }) => !stakeholder || !isCalled(stakeholder, company)),
    ...newFirms,
    ...members.map(({ name }) => {
      return { company: firm.branding.name, contact: name, tradeCode: 'OPC', email: '', ours: true as const }
    }),
  ]
}

/**
 * Somebody who wrote from a host that bears the name of one of the site's firms, as one of its people. Where a firm has its
 * address is not enough: its tenants and its rivals may write from there.
 */
export function underTheirFirm(
  people: readonly Person[],
  { name, address }: Pick<Writer, 'name' | 'address'>,
): Person | undefined {
  const host = ownHost(address)
  const called = people.filter(({ company, ours }) => !ours && bearsName(host, company))
  const isAddressKnown = called.some(({ email }) => ownHost(email))
  // "metropole-loire.fr" is called after the same place as "Étanche Loire", who may write from "etanche-loire.fr".
  const isTheirs = (one: Person) =>
    domainOf(one.email) === domainOf(address) ||
    bearsWholeName(host, one.company) ||
    // "groupe-legoff.fr", but not "legoff-avocats.fr".
    (!isAddressKnown && answersTo(nameOfHost(host))(one))
  const firms = onePerFirm(called.filter(isTheirs))
  return firms.length === 1 ? { ...firms[0]!, contact: name } : undefined
}

/** Two people of one firm are that firm, by the name that the register has for it. */
export function onePerFirm(people: readonly Person[]): Person[] {
  const named = people.map((one) => (one.company === firmName(one) ? one : { ...one, company: firmName(one) }))
  const firms = named.map(({ company }) => nameKey(company))
  return named.filter((_, at) => firms.indexOf(firms[at]!) === at)
}

function firmName({ company, stakeholder }: Pick<Person, 'company' | 'stakeholder'>): string {
  return stakeholder?.company ?? company
}

const latest = new WeakMap<readonly Piece[], PeopleContext>()

/** One and the same context until people or pieces change, so that what is remembered under it outlives a click. */
export function samePeople(ctx: PeopleContext): PeopleContext {
  const { site, firm, stakeholders, pieces } = ctx
  if (!Object.isFrozen(pieces) || ctx.newFirms) return ctx
  const register = stakeholders.filter(isSitePerson(ctx)).map(({ id }) => ({ stakeholderId: id }))
  const before = latest.get(pieces)
  const isSame =
    before?.site === site &&
    before.firm === firm &&
    before.stakeholders === stakeholders &&
    before.register.length === register.length &&
    before.register.every(({ stakeholderId }, at) => stakeholderId === register[at]!.stakeholderId)
  if (isSame) return before
  const people = { site, firm, stakeholders, pieces, register }
  latest.set(pieces, people)
  return people
}
