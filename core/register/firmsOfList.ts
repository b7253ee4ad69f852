import type { RegisterRow } from '../intakeRecords.ts'
import { firmInCharge, isUnassignedOwner, type PeopleContext, type Person } from './firmInCharge.ts'
import { isSameFirmName, namesIn } from './firmNames.ts'

type Named = Pick<RegisterRow, 'owner' | 'tradeCode'>

/**
 * Which firm each line of a list means: one that the site knows, a new one, or null for nobody's. Full names go before
 * short ones: beside "Hamon Peinture" and "Hamon Plomberie", "Hamon" is nobody's.
 */
export function firmsOfList(ctx: PeopleContext, lines: readonly Named[]): (line: Named) => Person | null {
  const found = new Map<string, Person | null>()
  let people = ctx
  const alone = [...new Set(lines.map(({ owner }) => owner))].filter((owner) => namesIn(owner).length === 0)
  /** "Roy et Petit", where other lines are for Roy, and for Petit. */
  function areTwo(owner: string): boolean {
    const names = namesIn(owner)
    return names.length > 0 && names.every((name) => alone.some((other) => isSameFirmName(name, other)))
  }
  function firmOf({ owner, tradeCode }: Named): Person | null {
    const key = `${tradeCode}\n${owner}`
    const known = found.get(key)
    if (known !== undefined) return known
    const isOpen = isUnassignedOwner(owner.trim()) || areTwo(owner)
    const firm = isOpen ? null : firmInCharge(people, owner, tradeCode, true)
    if (firm && !firm.stakeholder && !people.newFirms?.includes(firm)) {
      people = { ...people, newFirms: [...(people.newFirms ?? []), firm] }
    }
    found.set(key, firm)
    return firm
  }
  for (const line of lines.toSorted((one, other) => other.owner.length - one.owner.length)) firmOf(line)
  return firmOf
}
