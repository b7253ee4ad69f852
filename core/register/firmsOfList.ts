import type { RegisterRow } from '../intakeRecords.ts'
import { firmInCharge, isUnassignedOwner, nameKey, type PeopleContext, type Person } from './firmInCharge.ts'
import { areApart, partsOf } from './firmNames.ts'
import { tradesOf } from './ownerNames.ts'

type Named = Pick<RegisterRow, 'owner' | 'tradeCode'>

/**
 * Which firm each line of a list means: one that the site knows, a new one, or null for nobody's. They are told apart
 * over all lines first, full names before short ones: beside "Hamon Peinture" and "Hamon Plomberie", "Hamon" is
 * nobody's.
 */
export function firmsOfList(ctx: PeopleContext, lines: readonly Named[]): (line: Named) => Person | null {
  const keyOf = ({ owner, tradeCode }: Named) => `${tradeCode}\n${owner}`
  const found = new Map<string, Person | null>()
  let people = ctx
  function firmOf(line: Named): Person | null {
    const { owner, tradeCode } = line
    const known = found.get(keyOf(line))
    if (known !== undefined) return known
    let firm = isUnassignedOwner(owner.trim()) ? null : firmInCharge(people, owner, tradeCode, true)
    // Nobody knows which of the two the "Hamon" is that a meeting or another list has named.
    if (firm && tradesOf(firm).length === 0 && nameKey(firm.company) !== nameKey(owner) && hasCousin(owner)) {
      firm = { company: owner.trim(), contact: owner.trim(), tradeCode, email: '' }
    }
    if (firm && !firm.stakeholder && !people.newFirms?.includes(firm)) {
      people = { ...people, newFirms: [...(people.newFirms ?? []), firm] }
    }
    found.set(keyOf(line), firm)
    return firm
  }
  const named = [...new Map(lines.map((line) => [keyOf(line), line])).values()]
  function hasCousin(owner: string): boolean {
    const { joined, trades } = partsOf(owner)
    return named.some((other) => {
      const another = partsOf(other.owner)
      return another.joined === joined && areApart(another.trades, trades)
    })
  }
  for (const line of named.toSorted((one, other) => wordsIn(other) - wordsIn(one))) firmOf(line)
  return firmOf
}

function wordsIn({ owner }: Named): number {
  const { own, common, trades } = partsOf(owner)
  return own.length + common.length + trades.length
}
