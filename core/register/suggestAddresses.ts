// The addresses that mails have brought for a site's firms. Nothing goes there until the user takes them.

import type { Stakeholder } from '../siteRecords.ts'
import {
  bearsName,
  doesTheBooks,
  domainOf,
  isNamedAfter,
  isUnread,
  ownHost,
  ownWords,
  plainAddress,
  wordsOf,
} from './firmAddresses.ts'
import { partiesOf } from './clientAndDesigner.ts'
import type { PeopleContext } from './sitePeople.ts'
import { answersTo, isCalled, nameKey } from './firmNames.ts'
import { type Writer, writersOf } from './whoHasWritten.ts'

/** An address that a mail has brought, for a firm that has none. */
export interface Offer extends Writer {
  /** There is nothing to choose, so that it may be taken together with those of other firms. */
  isSure: boolean
}

/** The addresses that may be a firm's, the likeliest and then the newest first, and last those that do its books. */
export function offersFor(ctx: PeopleContext, company: string): Offer[] {
  const likely = likelyOf(ctx, company)
  const isTheirHost = ({ address }: Writer) => isNamedAfter(ownHost(address), company)
  // Who writes from a provider may be the firm's own man, beside whom a look-alike host is a stranger's.
  const [only, another] = likely.filter((one) => !doesTheBooks(one))
  const isOthersToo = ({ address }: Writer) =>
    othersThan(ctx, company).some((other) => likelyOf(ctx, other).some((one) => one.address === address))
  // Of two hosts of its name one is a stranger's, be it that only robots and the books have written from the other.
  const hosts = writersOf(ctx.pieces).filter(({ address }) => bearsName(ownHost(address), company))
  const isOnlyHost = ({ address }: Writer) => hosts.every((one) => domainOf(one.address) === domainOf(address))
  const sure = only && !another && isTheirHost(only) && isOnlyHost(only) && !isOthersToo(only) ? only : undefined
  const given = ctx.stakeholders.filter(({ receives }) => receives === 'all')
  const taken = new Set([...given, ...partiesOf(ctx.site)].map(({ email }) => email.toLowerCase()))
  const rank = (one: Writer) => (doesTheBooks(one) ? 2 : isTheirHost(one) ? 0 : 1)
  return likely
    .filter(({ address }) => !taken.has(address))
    .toSorted((a, b) => rank(a) - rank(b))
    .map((one) => ({ ...one, isSure: one === sure }))
}

const known = new WeakMap<PeopleContext, Map<string, Writer[]>>()

/** Whoever may write for a firm. Each is asked about for itself and for all others. */
function likelyOf(ctx: PeopleContext, company: string): Writer[] {
  const firms = known.get(ctx) ?? new Map<string, Writer[]>()
  known.set(ctx, firms)
  const found = firms.get(company) ?? findFor(ctx, company)
  firms.set(company, found)
  return found
}

function findFor(ctx: PeopleContext, company: string): Writer[] {
  const wrote = writersOf(ctx.pieces)
  const firm = ctx.stakeholders.filter((one) => isCalled(one, company))
  const kept = firm.flatMap(({ contact, email }): Writer[] => {
    const address = plainAddress(email).toLowerCase()
    const writer = wrote.find((one) => one.address === address)
    return address ? [writer ?? { name: contact, address, subject: '' }] : []
  })
  // "martin-peinture.fr" is Martin Peinture's, and not Martin Frères'.
  const isAnothers = ({ address }: Writer) => {
    const host = ownHost(address)
    return !isNamedAfter(host, company) && othersThan(ctx, company).some((other) => isNamedAfter(host, other))
  }
  const isTheirs = (one: Writer) => !kept.includes(one) && isLike(one, company, firm) && !isAnothers(one)
  return [...kept, ...wrote.filter(isTheirs)].filter((one) => !isUnread(one))
}

/** Everybody else who may have people that write: the other firms, the client, the designer and the user's practice. */
function othersThan({ site, firm, stakeholders }: PeopleContext, company: string): string[] {
  const everybody = [...stakeholders.map((one) => one.company), site.client, site.designer, firm.branding.name]
  return everybody.filter((other) => other && nameKey(other) !== nameKey(company))
}

/** Whether a writer bears the firm's name, or a word of it that is its own, or is somebody known of it. */
function isLike({ name, address }: Writer, company: string, firm: PeopleContext['stakeholders']): boolean {
  const host = ownHost(address)
  const names = [company, ...firm.map(({ contact }) => contact)]
  if (names.some((called) => called && nameKey(called) === nameKey(name))) return true
  if (bearsName(host, company)) return true
  // One word may be the first name by which a meeting called somebody.
  const words = wordsOf(company)
  const said = words.length > 1 ? wordsOf(name) : wordsOf(name).slice(1)
  return said.some((word) => ownWords(company).includes(word))
}

/** Whether a firm's contact, as the user has typed it, is the writer: "M. Ronan Corlay, conducteur" is Ronan Corlay. */
export function isTheirContact(firm: Stakeholder, { name }: Writer): boolean {
  const { company, contact } = firm
  if (!contact || contact === company) return false
  return answersTo(name)(firm) || answersTo(contact)({ company: '', contact: name, tradeCode: '' })
}
