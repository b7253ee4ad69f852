// The addresses that mails have brought for a site's firms. Nothing goes there until the user takes them.

import type { Stakeholder } from '../siteRecords.ts'
import { bearsName, isNamedAfter, ownHost, ownWords, plainAddress, wordsOf } from './firmAddresses.ts'
import { isCalled, nameKey, type PeopleContext } from './firmInCharge.ts'
import { type Writer, writersOf } from './whoHasWritten.ts'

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
  // "martin-peinture.fr" is Martin Peinture's, and not Martin Frères'.
  const isAnothers = ({ address }: Writer) => {
    const host = ownHost(address)
    const isTheirs = (one: Pick<Stakeholder, 'company'>) => !isCalled(one, company) && isNamedAfter(host, one.company)
    return !isNamedAfter(host, company) && ctx.stakeholders.some(isTheirs)
  }
  const isOffered = (one: Writer) => !kept.includes(one) && isLike(one, company, firm) && !isAnothers(one)
  const offered = [...kept, ...wrote.filter(isOffered)]
  return offered
    .filter(({ address }) => !taken.has(address))
    .map((writer) => ({ ...writer, isSure: isNamedAfter(ownHost(writer.address), company) }))
    .toSorted((a, b) => Number(b.isSure) - Number(a.isSure))
}

/** Whether a writer bears the firm's name, or a word of it that is its own, or is somebody known of it. */
function isLike({ name, address }: Writer, company: string, firm: PeopleContext['stakeholders']): boolean {
  const host = ownHost(address)
  const names = [company, ...firm.map(({ contact }) => contact)]
  if (names.some((known) => known && nameKey(known) === nameKey(name))) return true
  if (bearsName(host, company)) return true
  // One word may be the first name by which a meeting called somebody.
  const words = wordsOf(company)
  return words.length > 1 && wordsOf(name).some((word) => ownWords(company).includes(word))
}
