import type { RegisterRow } from '../intakeRecords.ts'
import { firmInCharge, isUnassignedOwner, type PeopleContext, type Person } from './firmInCharge.ts'

type Named = Pick<RegisterRow, 'owner' | 'tradeCode'>

/**
 * Which firm each line of a list means: one that the site knows, a new one, or null for nobody's. Full names go before
 * short ones: beside "Hamon Peinture" and "Hamon Plomberie", "Hamon" is nobody's.
 */
export function firmsOfList(ctx: PeopleContext, lines: readonly Named[]): (line: Named) => Person | null {
  const found = new Map<string, Person | null>()
  let people = ctx
  function firmOf({ owner, tradeCode }: Named): Person | null {
    const key = `${tradeCode}\n${owner}`
    const known = found.get(key)
    if (known !== undefined) return known
    const firm = isUnassignedOwner(owner.trim()) ? null : firmInCharge(people, owner, tradeCode, true)
    if (firm && !firm.stakeholder && !people.newFirms?.includes(firm)) {
      people = { ...people, newFirms: [...(people.newFirms ?? []), firm] }
    }
    found.set(key, firm)
    return firm
  }
  for (const line of lines.toSorted((one, other) => other.owner.length - one.owner.length)) firmOf(line)
  return firmOf
}
