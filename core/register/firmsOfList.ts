import type { RegisterRow } from '../intakeRecords.ts'
import { firmMeant } from './whoIsMeant.ts'
import type { PeopleContext, Person } from './sitePeople.ts'
import { isSameFirmName, isUnassignedOwner, namesIn, partsOf, tradesOf } from './firmNames.ts'

type Named = Pick<RegisterRow, 'owner' | 'tradeCode'>

interface RegisterContext extends PeopleContext {
  register: readonly (PeopleContext['register'][number] & Named)[]
}

/**
 * Which firm each line of a list means: one that the site knows, a new one, or null for nobody's. Full names go before
 * short ones: beside "Hamon Peinture" and "Hamon Plomberie", "Hamon" is nobody's.
 */
export function firmsOfList(ctx: RegisterContext, lines: readonly Named[]): (line: Named) => Person | null {
  const found = new Map<string, Person | null>()
  let people: PeopleContext = ctx
  const alone = [...new Set(lines.map(({ owner }) => owner))].filter((owner) => namesIn(owner).length === 0)
  /** "Roy et Petit", where other lines are for Roy, and for Petit. */
  function areTwo(owner: string): boolean {
    const names = namesIn(owner)
    return names.length > 0 && names.every((name) => alone.some((other) => isSameFirmName(name, other)))
  }
  /** "Toupin (peintre)" is the site's Toupin, as long as nobody of that name is known for another trade. */
  function knownWithoutTrade(named: Person): Person | null {
    const [name, trades] = [withoutTrade(named.company), tradesOf(named)]
    const firm = firmMeant(people, { name, isWritten: true })
    if (!firm?.stakeholder || withoutTrade(firm.company) !== name) return null
    const listed = [...lines, ...ctx.register].map((line) => ({ ...line, company: line.owner }))
    const namesakes = [firm, ...ctx.stakeholders, ...listed].filter(({ company }) => withoutTrade(company) === name)
    // "martin.toiture@…" tells a trade, too.
    const known = [partsOf(firm.email).trades, ...namesakes.map(tradesOf)]
    const isAnother = known.some((others) => others.length > 0 && !others.some((trade) => trades.includes(trade)))
    return isAnother ? null : firm
  }
  function firmOf({ owner, tradeCode }: Named): Person | null {
    const key = `${tradeCode}\n${owner}`
    const known = found.get(key)
    if (known !== undefined) return known
    const isOpen = isUnassignedOwner(owner.trim()) || areTwo(owner)
    const named = isOpen ? null : firmMeant(people, { name: owner, tradeCode, isWritten: true })
    const firm = (named && isNew(named) && knownWithoutTrade(named)) || named
    if (firm && !firm.stakeholder && !people.newFirms?.includes(firm)) {
      people = { ...people, newFirms: [...(people.newFirms ?? []), firm] }
    }
    found.set(key, firm)
    return firm
  }
  for (const line of lines.toSorted((one, other) => other.owner.length - one.owner.length)) firmOf(line)
  return firmOf
}

/** Whether the site knows nothing of somebody but the name that was just read. */
function isNew({ stakeholder, company, contact }: Person): boolean {
  return !stakeholder && contact === company
}

function withoutTrade(name: string): string {
  return partsOf(name).words.join(' ')
}
