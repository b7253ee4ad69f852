// The site's people: whom a name means, and what may go to them. Somebody who has only written, whom a mail names or whom a
// model found is none of them. A wrong guess ends in a letter to a stranger: in doubt, an action is nobody's.

import type { ActionEntry, Firm, Piece, SiteRecord, Stakeholder } from '../records.ts'
import { sortFeed } from '../pieces.ts'
import { comparable } from '../search/foldedLetters.ts'
import { WORDING } from '../wording/wording.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { isNamedAfter, ownHost, ownWords, plainAddress, sharesName, wordsOf } from './addresses.ts'

/** What of a site tells who its people are. */
export interface PeopleContext extends Pick<WorksheetContext, 'firm' | 'pieces'> {
  site: Pick<SiteRecord, 'client' | 'designer' | 'clientEmail' | 'designerEmail'>
  stakeholders: readonly Stakeholder[]
  register: readonly Pick<ActionEntry, 'stakeholderId'>[]
}

export interface Person {
  company: string
  contact: string
  tradeCode: string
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
  const { site, firm, stakeholders } = ctx
  const firms = stakeholders.filter(isOneOfThem(ctx))
  const parties = partiesOf(site).filter(({ company }) => company && !firms.some((one) => isCalled(one, company)))
  const members = firm.members.filter(({ name }) => name)
  return [
    ...firms.map((stakeholder) => ({ ...stakeholder, email: addressOf(site, stakeholder), stakeholder })),
    ...parties.map((party) => ({ ...party, contact: '' })),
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

/**
 * Whom a name means: a firm, somebody by their full name, or by the first name alone. Several where that stays open, which
 * the trade decides, if one was named. Without a name, the only firm of its trade.
 */
export function whoIsMeant(ctx: PeopleContext, name: string, tradeCode = 'TCE'): Person[] {
  const called = nameKey(name)
  const people = namedPeople(ctx)
  // What no meeting gave a trade stands under the coordinator's own.
  const hasTrade = tradeCode !== 'TCE' && tradeCode !== 'OPC'
  const ofTrade = (some: Person[]) => some.filter((one) => hasTrade && one.tradeCode === tradeCode)
  if (isUnassignedOwner(called)) {
    const firms = onePerFirm(ofTrade(people.filter(({ stakeholder }) => stakeholder)))
    return firms.length === 1 ? firms : []
  }
  const ways: ((person: Person) => boolean)[] = [
    ({ company, stakeholder, tradeCode: party }) =>
      nameKey(company) === called || (!stakeholder && nameKey(party) === called),
    ({ company, contact }) =>
      [contact, `${contact} (${company})`, `${company} (${contact})`].some((names) => nameKey(names) === called),
    // The contact of a firm that a workbook named is the firm again.
    ({ company, contact }) => contact !== company && nameKey(contact).split(' ')[0] === called,
  ]
  for (const isMeant of ways) {
    const writers = writersOf(ctx.pieces).filter(({ name: contact }) => isMeant({ ...NOBODY, contact }))
    const meant = [...people.filter(isMeant), ...writers.flatMap((writer) => underTheirFirm(people, writer) ?? [])]
    const decided = ofTrade(meant)
    if (meant.length > 0) return onePerFirm(decided.length > 0 ? decided : meant)
  }
  return []
}

const NOBODY: Person = { company: '', contact: '', tradeCode: '', email: '' }

/** Two people of one firm are that firm. */
function onePerFirm(people: Person[]): Person[] {
  const firms = people.map(({ company }) => nameKey(company))
  return people.filter((_, at) => firms.indexOf(firms[at]!) === at)
}

const EVERYBODY =
  /^(?:tous|toutes|tout le monde|all|everyone|everybody)(?: (?:les |the )?(?:lots|entreprises|corps d'?etat|intervenants|trades|contractors|subcontractors|firms|companies|parties))?$/

/** Whether an owner is nobody in particular: everybody, or two firms at once. */
export function isSeveral(owner: string): boolean {
  return EVERYBODY.test(nameKey(owner)) || owner.split(/[/+;\n]/).filter((name) => name.trim().length > 2).length > 1
}

/**
 * The firm that answers for an owner's action, known or new to the site. Null where that is open or everybody, and for the
 * user's own work.
 */
export function firmInCharge(ctx: PeopleContext, owner: string, tradeCode = 'TCE'): Person | null {
  const company = owner.trim()
  const [person, another] = whoIsMeant(ctx, company, tradeCode)
  if (person) return another || person.ours ? null : person
  if (isUnassignedOwner(company) || isSeveral(company) || isOurName(ctx.firm, company)) return null
  // Known by their full name alone, so far.
  const stakeholder = ctx.stakeholders.find(
    (one) => isCalled(one, company) || nameKey(one.contact) === nameKey(company),
  )
  const email = stakeholder ? addressOf(ctx.site, stakeholder) : ''
  return { company, contact: company, tradeCode, email, ...(stakeholder && { stakeholder }) }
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

/** Where letters to somebody go: to the address that the user has given or taken, be it on the site's sheet. '' for none. */
export function addressOf(site: PeopleContext['site'], { company, email, receives }: Stakeholder): string {
  const given = receives === 'all' ? plainAddress(email) : ''
  const isThem = (party: { company: string; tradeCode: string }) =>
    [party.company, party.tradeCode].some((name) => nameKey(name) === nameKey(company))
  return given || (partiesOf(site).find(isThem)?.email ?? '')
}

/** Who answers for an action: of two people of a firm the one of its trade, else the first. */
export function inCharge(
  stakeholders: readonly Stakeholder[],
  { stakeholderId, tradeCode }: Pick<ActionEntry, 'stakeholderId' | 'tradeCode'>,
): Stakeholder | undefined {
  const owner = stakeholders.find(({ id }) => id === stakeholderId)
  if (!owner || owner.tradeCode === tradeCode) return owner
  const colleagues = stakeholders.filter((one) => one.receives === 'all' && isCalled(one, owner.company))
  return colleagues.find((one) => one.tradeCode === tradeCode) ?? owner
}

function isCalled({ company }: Pick<Stakeholder, 'company'>, name: string): boolean {
  return nameKey(company) === nameKey(name)
}

/** Whether an action is nobody else's, or was given to the coordinator by name: one writes no reminder to oneself. */
export function isOurs(firm: Firm, { stakeholderId, owner }: Pick<ActionEntry, 'stakeholderId' | 'owner'>): boolean {
  return !stakeholderId || isOurName(firm, owner)
}

function isOurName({ branding, members }: Firm, name: string): boolean {
  const names = ['OPC', branding.name, ...members.map((member) => member.name)].filter(Boolean)
  return names.map(nameKey).includes(nameKey(name))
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
  const wanting = firms.filter(({ company, email }) => !email && !isOurName(ctx.firm, company))
  return [...new Set(wanting.map(({ company }) => company))]
}

/**
 * The addresses whose mail belongs to the site, and the firms that have none. Those that a mail brought to an earlier
 * version are followed until the user says.
 */
export function knownSenders(ctx: PeopleContext): { addresses: string[]; without: string[] } {
  const people = ctx.stakeholders.filter(isOneOfThem(ctx))
  const followed = people.filter(({ receives }) => receives !== 'nothing')
  const addresses = [...partiesOf(ctx.site), ...followed].map(({ email }) => plainAddress(email).toLowerCase())
  const isFollowed = (company: string) =>
    followed.some((one) => isCalled(one, company) && (plainAddress(one.email) || addressOf(ctx.site, one)))
  const without = people.map(({ company }) => company).filter((name) => !isFollowed(name) && !isOurName(ctx.firm, name))
  return { addresses: [...new Set(addresses.filter(Boolean))], without: [...new Set(without)] }
}

export interface Writer {
  name: string
  address: string
  /** Of the last mail. */
  subject: string
}

const writers = new WeakMap<readonly Piece[], Writer[]>()

/** Who has written to the site, by address, the last one first. */
export function writersOf(pieces: readonly Piece[]): Writer[] {
  const known = writers.get(pieces)
  if (known) return known
  const found = new Map<string, Writer>()
  const mails = pieces.filter(({ kind, author }) => kind === 'email' && author)
  for (const { author = '', title } of sortFeed(mails)) {
    const [, name = '', bracketed] = /^\s*"?([^"<>]*)"?\s*<([^<>]*)>\s*$/.exec(author) ?? []
    const address = plainAddress(bracketed ?? author).toLowerCase()
    if (address && !found.has(address)) found.set(address, { name: name.trim(), address, subject: title })
  }
  const all = [...found.values()]
  if (Object.isFrozen(pieces)) writers.set(pieces, all)
  return all
}

/** Somebody who wrote from the host of one of the site's firms, as one of its people. */
function underTheirFirm(people: readonly Person[], { name, address }: Writer): Person | undefined {
  const host = ownHost(address)
  const isTheirs = ({ company, email, ours }: Person) =>
    !ours && host !== '' && (ownHost(email) === host || isNamedAfter(host, company))
  const firms = onePerFirm(people.filter(isTheirs))
  return firms.length === 1 ? { ...firms[0]!, contact: name } : undefined
}

/** An address that a mail has brought, for a firm that has none. */
export interface Offer extends Writer {
  /** Its host is called as the firm is, so that it may be taken with others. */
  isSure: boolean
}

/** The addresses that may be a firm's, the likeliest and then the newest first. */
export function offersFor(ctx: Pick<PeopleContext, 'stakeholders' | 'pieces'>, company: string): Offer[] {
  const wrote = writersOf(ctx.pieces)
  const firm = ctx.stakeholders.filter((one) => isCalled(one, company))
  const kept = firm.flatMap(({ contact, email }): Writer[] => {
    const address = plainAddress(email).toLowerCase()
    const writer = wrote.find((one) => one.address === address)
    return address ? [writer ?? { name: contact, address, subject: '' }] : []
  })
  const taken = new Set(
    ctx.stakeholders.flatMap(({ email, receives }) => (receives === 'all' ? email.toLowerCase() : [])),
  )
  const offered = [...kept, ...wrote.filter((one) => !kept.includes(one) && isLike(one, company, firm))]
  return offered
    .filter(({ address }) => !taken.has(address))
    .map((writer) => ({ ...writer, isSure: isNamedAfter(ownHost(writer.address), company) }))
    .toSorted((a, b) => Number(b.isSure) - Number(a.isSure))
}

/** Whether a writer bears the firm's name, or a word of it that is its own, or is somebody known of it. */
function isLike({ name, address }: Writer, company: string, firm: readonly Stakeholder[]): boolean {
  const host = ownHost(address)
  const names = [company, ...firm.map(({ contact }) => contact)]
  if (names.some((known) => known && nameKey(known) === nameKey(name))) return true
  if (isNamedAfter(host, company) || sharesName(host, company)) return true
  // One word may be the first name by which a meeting called somebody.
  const words = wordsOf(company)
  return words.length > 1 && wordsOf(name).some((word) => ownWords(company).includes(word))
}
