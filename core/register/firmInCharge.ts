// Whom a name means, and whose an action is. A wrong guess ends in a letter to a stranger: in doubt, an action is nobody's.

import type { ActionEntry, Stakeholder } from '../siteRecords.ts'
import { plainAddress } from './firmAddresses.ts'
import {
  answersTo,
  isCalled,
  isNobody,
  isSeveral,
  isUnassignedOwner,
  lineWithName,
  nameKey,
  namesIn,
} from './firmNames.ts'
import { isOthersToo, isOurName } from './ourName.ts'
import {
  addressOf,
  onePerFirm,
  type PeopleContext,
  peopleOf,
  type Person,
  samePeople,
  underTheirFirm,
} from './sitePeople.ts'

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
  const writer = plainAddress(name) && underTheirFirm(people, { name, address: name })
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
