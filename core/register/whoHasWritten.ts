import { sortFeed } from '../feedOrder.ts'
import type { Piece, Stakeholder } from '../siteRecords.ts'
import { normalize } from '../search/withoutAccents.ts'
import { signatureOf } from '../search/dropQuotesAndSignatures.ts'
import { isNamedAfter, ownHost, plainAddress } from './firmAddresses.ts'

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
    const { name, address } = nameAndAddress(author)
    if (address && !found.has(address)) found.set(address, { name, address, subject: title })
  }
  const all = [...found.values()]
  if (Object.isFrozen(pieces)) writers.set(pieces, all)
  return all
}

/**
 * Whether a mail comes from a firm: from its address, or its own host, or signed with its name. Anybody may call themselves
 * as they like, so the author's name only counts where no address stands beside it.
 */
export function isFrom(
  mail: Piece,
  { company, contact = '', email }: Pick<Stakeholder, 'company' | 'email'> & { contact?: string },
): boolean {
  const { author = '' } = mail
  const { address } = nameAndAddress(author)
  const host = ownHost(address)
  const isNamed = (text: string, name = company) =>
    name !== '' && ` ${normalize(text)} `.includes(` ${normalize(name)} `)
  if (isNamed(signatureOf(mail)) || (!address && (isNamed(author) || isNamed(author, contact)))) return true
  if (address && address === email.toLowerCase()) return true
  return host !== '' && (host === ownHost(email) || isNamedAfter(host, company))
}

/** Of "Paul Petit <paul@petit.fr>" */
function nameAndAddress(author: string): Pick<Writer, 'name' | 'address'> {
  const [, name = '', bracketed] = /^\s*"?([^"<>]*)"?\s*<([^<>]*)>\s*$/.exec(author) ?? []
  return { name: name.trim(), address: plainAddress(bracketed ?? author).toLowerCase() }
}
