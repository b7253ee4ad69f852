// What the user's own practice is called on the site: nobody writes to themselves.

import type { Firm, SiteRecord, Stakeholder } from '../siteRecords.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { bearsName, isNamedAfter, ownHost, wordsOf } from './firmAddresses.ts'
import { isSameFirmName, partsOf, type SaidName, tradesOfCode } from './firmNames.ts'
import { writersOf } from './whoHasWritten.ts'

/** Whoever could bear a name. */
interface Everybody extends Pick<WorksheetContext, 'firm' | 'pieces'> {
  site: Pick<SiteRecord, 'client' | 'designer'>
  stakeholders: readonly Stakeholder[]
}

/** What people call themselves in a list of their own. */
const OURSELVES = ['OPC', 'moi', 'nous', 'me', 'us']

/**
 * Whether a name is the user's own: their practice's, or one of its people's. "Hartnell" is Hartnell Coordination, and "AH"
 * Ann Hartnell, as long as nobody else of the site is called so.
 */
export function isOurName(ctx: Everybody, name: string): boolean {
  return isOurFullName(ctx.firm, name) || (isPartOfOurs(ctx.firm, name) && !isBorneByOthers(ctx, name))
}

/**
 * Whether a part of our names is somebody else's too, who is meant then. In a list, one name of ours alone may be a firm's:
 * beside Claire Martin, the mason is called "Martin". "Claire" is one only beside a trade.
 */
export function isOthersToo(ctx: Everybody, { name, tradeCode = 'TCE', isWritten = false }: SaidName): boolean {
  const isFirstName = tradesOfCode(tradeCode).length === 0 && isOurFirstName(ctx.firm, name)
  const mayBeFirms = isWritten && !isFirstName && partsOf(name).words.length === 1
  return (mayBeFirms || isPartOfOurs(ctx.firm, name)) && !isOurName(ctx, name)
}

function isOurFirstName({ members }: Firm, name: string): boolean {
  return members.some((member) => wordsOf(member.name)[0] === wordsOf(name).join(' '))
}

function isOurFullName({ branding, members }: Firm, name: string): boolean {
  const names = [...OURSELVES, branding.name, ...members.map((member) => member.name)]
  const words = wordsOf(name).join(' ')
  return words !== '' && names.some((ours) => wordsOf(ours).join(' ') === words)
}

function isPartOfOurs({ branding, members }: Firm, name: string): boolean {
  if (members.some((member) => areInitials(name, member.name) || isInShort(name, member.name))) return true
  const words = wordsOf(branding.name)
  return wordsOf(name).every((word) => words.includes(word)) && isSameFirmName(name, branding.name)
}

function areInitials(name: string, person: string): boolean {
  const words = wordsOf(person)
  return words.length > 1 && words.map((word) => word[0]).join('') === wordsOf(name).join('')
}

/** "C. Guéguen" and "Claire G." are Claire Guéguen. "Le Goff" and "Jean-Luc" are one name alone, as many a firm's. */
function isInShort(name: string, person: string): boolean {
  const said = wordsOf(name)
  const isSaid = wordsOf(person).map((word) => {
    const at = said.findIndex((part) => isWordOrInitial(part, word))
    return at >= 0 && said.splice(at, 1).length > 0
  })
  return said.length === 0 && isSaid.length > 1 && isSaid[0]! && isSaid.at(-1)!
}

function isWordOrInitial(said: string, word: string): boolean {
  return said === word || said === word[0]
}

function isBorneByOthers({ site, firm, stakeholders, pieces }: Everybody, name: string): boolean {
  const writers = writersOf(pieces)
  // Coordinators file their own mails too.
  const ourHosts = writers.flatMap((writer) => (isOurFullName(firm, writer.name) ? ownHost(writer.address) : []))
  const isOurHost = (host: string) =>
    host !== '' && (ourHosts.includes(host) || (isNamedAfter(host, firm.branding.name) && !isNamedAfter(host, name)))
  // What a list has called so is the very name in question.
  const isNameAlone = ({ company, contact, email }: Stakeholder) =>
    !email && (!contact || contact === company) && isPartOfOurs(firm, company)
  const everybody = [
    ...[site.client, site.designer].map((party) => ({ names: [party], email: '' })),
    ...stakeholders.flatMap((one) => (isNameAlone(one) ? [] : { names: [one.company, one.contact], email: one.email })),
    ...writers.map((writer) => ({ names: [writer.name], email: writer.address })),
  ]
  return everybody.some(({ names, email }) => {
    if (isOurHost(ownHost(email)) || names.some((one) => isOurFullName(firm, one))) return false
    const words = names.flatMap(wordsOf)
    if (names.some((one) => areInitials(name, one))) return true
    const isTheirs = (said: string) => words.some((word) => isWordOrInitial(said, word))
    return wordsOf(name).every(isTheirs) || bearsName(ownHost(email), name)
  })
}
