// The site's people: whom a name means, and what may go to them. Somebody who has only written, whom a mail names or whom a
// model found is none of them. A wrong guess ends in a letter to a stranger: in doubt, an action is nobody's.

import type { ActionEntry, Piece, SiteRecord, Stakeholder } from '../siteRecords.ts'
import { comparable } from '../search/withoutAccents.ts'
import { WORDING } from '../wording/wording.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { bearsName, domainOf, ownHost, plainAddress, usableAddress } from './firmAddresses.ts'
import {
  answersTo,
  isNobody,
  isSeveral,
  type Known,
  lineWithName,
  namesIn,
  partsOf,
  tradesOfCode,
} from './firmNames.ts'
import { isOthersToo, isOurName } from './ourName.ts'
import { type Writer, writersOf } from './whoHasWritten.ts'

/** What of a site tells who its people are. */
export interface PeopleContext extends Pick<WorksheetContext, 'firm' | 'pieces'> {
  site: Pick<SiteRecord, 'client' | 'designer' | 'clientEmail' | 'designerEmail'>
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
  const firms = stakeholders.filter(isOneOfThem(ctx))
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

/** Whether somebody was entered by the user, or owns actions. */
export function isOneOfThem({ register }: Pick<PeopleContext, 'register'>): (one: Stakeholder) => boolean {
  const owners = new Set(register.map(({ stakeholderId }) => stakeholderId))
  return ({ id, receives }) => receives === 'all' || owners.has(id)
}

/** The client and the designer, as the site's sheet gives them. */
export function partiesOf({ client, designer, clientEmail, designerEmail }: PeopleContext['site']) {
  return [
    { tradeCode: 'MOA', company: client, email: plainAddress(clientEmail) },
    { tradeCode: 'MOE', company: designer, email: plainAddress(designerEmail) },
  ] as const
}

/** The client or the designer, if somebody is one of them, whatever a list calls them: "Client", "Council", "Archi". */
export function partyOf(
  site: PeopleContext['site'],
  { company, tradeCode }: Pick<Stakeholder, 'company' | 'tradeCode'>,
) {
  const parties = partiesOf(site)
  const isCalledSo = (party: Pick<Stakeholder, 'company' | 'tradeCode'>) =>
    [party.company, party.tradeCode].some((name) => nameKey(name) === nameKey(company))
  const trades = tradesOfCode(tradeCode)
  // "Roussin", a mason, isn't "Atelier Roussin".
  const mayBe = parties.filter((party) => {
    return trades.length === 0 || tradesOfCode(party.tradeCode).some((trade) => trades.includes(trade))
  })
  return parties.find(isCalledSo) ?? mayBe.find((party) => answersTo(company, '')({ ...party, contact: '' }))
}

/** What the register has for the client or the designer, first whoever is called as on the site's sheet. */
export function firmsOfParty(
  site: PeopleContext['site'],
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

/**
 * Whom a name means: the firm or the address that it is, else whoever fits all that it says. Several where that stays
 * open, which the trade decides, if one was named. Without a name, the only firm of its trade.
 *
 * At a meeting people call each other by their first names. Where a name is written beside a trade, in a list or by
 * hand, one name alone means nobody of another trade.
 */
export function whoIsMeant(ctx: PeopleContext, name: string, tradeCode = 'TCE', isWritten = false): Person[] {
  const { people } = lookedUpIn(ctx)
  const called = nameKey(name)
  // What no meeting gave a trade stands under the coordinator's own.
  const ofTrade = people.filter((one) => !['TCE', 'OPC'].includes(tradeCode) && one.tradeCode === tradeCode)
  function decided(meant: Person[]): Person[] {
    const theirs = meant.filter((one) => ofTrade.includes(one))
    return onePerFirm(theirs.length > 0 ? theirs : meant)
  }
  if (isUnassignedOwner(called)) {
    const firms = onePerFirm(ofTrade.filter(({ stakeholder }) => stakeholder))
    return firms.length === 1 ? firms : []
  }
  const exactly = people.filter(({ company, email, stakeholder, tradeCode: party }) =>
    [company, email, stakeholder ? '' : party].some((known) => nameKey(known) === called),
  )
  if (exactly.length > 0) return decided(exactly)
  // A mail without a name has only its address to tell who wrote.
  const writer = plainAddress(name) && underTheirFirm(people, { name, address: name, subject: '' })
  if (writer) return [writer]

  const each = namesIn(name).map((part) => whoIsMeant(ctx, part, 'TCE', isWritten)[0])
  const together = onePerFirm(each.flatMap((person) => person ?? []))
  if (together.length > 1) return together
  // "MOA + entreprises"
  if (isSeveral(name) && each.includes(undefined)) return []
  return decided(people.filter(answersTo(name, isWritten ? tradeCode : 'TCE')))
}

interface LookedUp {
  people: Person[]
  /** Who is in charge, by owner and trade. */
  firms: Map<string, Person | null>
}

const lookedUp = new WeakMap<PeopleContext, LookedUp>()

/** Every change of the register asks about thousands of names anew. */
function lookedUpIn(ctx: PeopleContext): LookedUp {
  const before = lookedUp.get(ctx)
  if (before) return before
  const same = samePeople(ctx)
  const found = lookedUp.get(same) ?? { people: peopleOf(same), firms: new Map() }
  lookedUp.set(same, found)
  lookedUp.set(ctx, found)
  return found
}

const latest = new WeakMap<readonly Piece[], PeopleContext>()

/** One and the same context until people or pieces change, so that what is remembered under it outlives a click. */
export function samePeople(ctx: PeopleContext): PeopleContext {
  const { site, firm, stakeholders, pieces } = ctx
  if (!Object.isFrozen(pieces) || ctx.newFirms) return ctx
  const register = stakeholders.filter(isOneOfThem(ctx)).map(({ id }) => ({ stakeholderId: id }))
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

/** How the register names whoever was said to act, and the trade, where a model has found none. */
export function namedOwner(ctx: PeopleContext, said: string, trade?: string): { owner: string; tradeCode: string } {
  const [person, another] = whoIsMeant(ctx, said, trade)
  // A model that finds no trade in the words answers with the coordinator's own.
  const found = trade !== 'OPC' && trade
  const name = person?.ours ? person.contact : person?.company
  return {
    owner: (said && !another && name) || said,
    tradeCode: found || (!another && person?.tradeCode) || 'OPC',
  }
}

/** Two people of one firm are that firm, by the name that the register has for it. */
function onePerFirm(people: Person[]): Person[] {
  const named = people.map((one) => (one.company === firmName(one) ? one : { ...one, company: firmName(one) }))
  const firms = named.map(({ company }) => nameKey(company))
  return named.filter((_, at) => firms.indexOf(firms[at]!) === at)
}

function firmName({ company, stakeholder }: Pick<Person, 'company' | 'stakeholder'>): string {
  return stakeholder?.company ?? company
}

/**
 * The firm that answers for an owner's action, known or new to the site. Null where that is open or everybody, and for the
 * user's own work.
 */
export function firmInCharge(ctx: PeopleContext, owner: string, tradeCode = 'TCE', isWritten = false): Person | null {
  const { firms } = lookedUpIn(ctx)
  const asked = [owner, tradeCode, isWritten].join('\n')
  const known = firms.get(asked)
  if (known !== undefined) return known
  const firm = findFirm(ctx, lineWithName(owner).trim(), tradeCode, isWritten)
  firms.set(asked, firm)
  return firm
}

function findFirm(ctx: PeopleContext, company: string, tradeCode: string, isWritten: boolean): Person | null {
  const [person, another] = whoIsMeant(ctx, company, tradeCode, isWritten)
  if (person && !(person.ours && isOthersToo(ctx, company, tradeCode, isWritten)))
    return another || person.ours ? null : person
  const isOpen = [isUnassignedOwner, isNobody, isSeveral].some((leavesOpen) => leavesOpen(company))
  if (isOpen || isOurName(ctx, company)) return null
  // Known by their full name alone, so far.
  const stakeholder = ctx.stakeholders.find(
    (one) => isCalled(one, company) || nameKey(one.contact) === nameKey(company),
  )
  const email = stakeholder ? addressOf(ctx.site, stakeholder) : ''
  return { company, contact: company, tradeCode, email, ...(stakeholder && { stakeholder }) }
}

/** The firm that an action or a promise is for, by the name that the site knows it by; else what it says. */
export function firmNamed(
  ctx: PeopleContext,
  { stakeholderId, owner, tradeCode = 'TCE' }: Pick<ActionEntry, 'owner'> & Partial<ActionEntry>,
): string {
  const known = stakeholderId && inCharge(ctx.stakeholders, { stakeholderId, owner, tradeCode })
  return (known || firmInCharge(ctx, owner, tradeCode))?.company ?? owner
}

/** A name without what differs from one hand to the next: capitals, accents, blanks and the shape of an apostrophe. */
export function nameKey(name: string): string {
  return comparable(name).replaceAll('œ', 'oe').replaceAll('’', "'").replace(/\s+/g, ' ')
}

const UNASSIGNED = new Set(Object.values(WORDING).map((words) => comparable(words.register.unassignedOwner)))

/** Whether an action still waits for an owner, in whichever language that was written. */
export function isUnassignedOwner(owner: string | undefined): boolean {
  return !owner || UNASSIGNED.has(comparable(owner))
}

/**
 * Where letters to somebody go: to the address that the user has given or taken, be it on the site's sheet. '' for none, and
 * for one that nobody reads.
 */
export function addressOf(site: PeopleContext['site'], one: Stakeholder): string {
  const { email, receives } = one
  const given = receives === 'all' ? usableAddress(email) : ''
  return given || usableAddress(partyOf(site, one)?.email)
}

/** Who answers for an action: of two people of a firm the one whom it names, or of its trade, else the first. */
export function inCharge(
  stakeholders: readonly Stakeholder[],
  { stakeholderId, tradeCode, owner: name }: Pick<ActionEntry, 'stakeholderId' | 'tradeCode' | 'owner'>,
): Stakeholder | undefined {
  const owner = stakeholders.find(({ id }) => id === stakeholderId)
  const isOfAllTrades = tradeCode === 'TCE' || tradeCode === 'OPC'
  if (!owner || isOfAllTrades || owner.tradeCode === tradeCode || nameKey(owner.contact) === nameKey(name)) return owner
  const colleagues = stakeholders.filter((one) => one.receives === 'all' && isCalled(one, owner.company))
  return colleagues.find((one) => one.tradeCode === tradeCode) ?? owner
}

export function isCalled({ company }: Pick<Stakeholder, 'company'>, name: string): boolean {
  return nameKey(company) === nameKey(name)
}

/** Whether an action is nobody else's, or was given to the coordinator by name: one writes no reminder to oneself. */
export function isOurs(
  ctx: PeopleContext,
  { stakeholderId, owner }: Pick<ActionEntry, 'stakeholderId' | 'owner'>,
): boolean {
  return !stakeholderId || isOurName(ctx, owner)
}

/** The firms that have to act on these and that no letter can reach, each once. */
export function unreachableFirms(
  ctx: PeopleContext,
  actions: readonly Pick<ActionEntry, 'stakeholderId' | 'owner' | 'tradeCode'>[],
): string[] {
  const firms = actions.flatMap((action) => {
    const { owner, tradeCode } = action
    const reader = inCharge(ctx.stakeholders, action)
    if (reader) return { company: reader.company, email: addressOf(ctx.site, reader) }
    return firmInCharge(ctx, owner, tradeCode) ?? []
  })
  const wanting = firms.filter(({ company, email }) => !email && !isOurName(ctx, company))
  return [...new Set(wanting.map(({ company }) => company))]
}

/**
 * Somebody who wrote from a host that bears the name of one of the site's firms, as one of its people. Where a firm has its
 * address is not enough: its tenants and its rivals may write from there.
 */
function underTheirFirm(people: readonly Person[], { name, address }: Writer): Person | undefined {
  const host = ownHost(address)
  const firms = onePerFirm(people.filter(({ company, ours }) => !ours && bearsName(host, company)))
  return firms.length === 1 ? { ...firms[0]!, contact: name } : undefined
}
