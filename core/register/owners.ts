// Whose action it is. A wrong guess ends in a letter to a stranger: in doubt, it is nobody's.

import { comparable } from '../search/foldedLetters.ts'
import type { ActionEntry, Stakeholder } from '../records.ts'
import { WORDING } from '../wording/wording.ts'

/** The stakeholder whom an action's owner names. Without an owner, the only stakeholder of its trade. */
export function stakeholderInCharge(
  stakeholders: readonly Stakeholder[],
  { owner, tradeCode }: Pick<ActionEntry, 'owner' | 'tradeCode'>,
): Stakeholder | undefined {
  if (!isUnassignedOwner(owner.trim())) return stakeholderNamed(stakeholders, owner, tradeCode)
  return tradeCode === 'TCE' ? undefined : theOnly(ofTrade(stakeholders, tradeCode))
}

/** The stakeholder of that company, else of that contact. The trade decides between namesakes. */
export function stakeholderNamed(
  stakeholders: readonly Stakeholder[],
  owner: string,
  tradeCode = 'TCE',
): Stakeholder | undefined {
  const name = nameKey(owner)
  if (!name) return undefined
  const company = stakeholders.filter((stakeholder) => nameKey(stakeholder.company) === name)
  if (company.length > 0) return (tradeCode !== 'TCE' && ofTrade(company, tradeCode)[0]) || company[0]
  const people = stakeholders.filter(({ contact, company: firm }) =>
    [contact, `${contact} (${firm})`, `${firm} (${contact})`].some((names) => nameKey(names) === name),
  )
  return theOnly(people) ?? (tradeCode === 'TCE' ? undefined : theOnly(ofTrade(people, tradeCode)))
}

/** Whom a meeting calls by that first name. */
export function peopleCalled(stakeholders: readonly Stakeholder[], name: string): Stakeholder[] {
  const called = nameKey(name)
  return stakeholders.filter(({ company, contact }) => {
    // The contact of a firm that a workbook named is the firm again.
    return called && contact !== company && nameKey(contact).split(' ')[0] === called
  })
}

/** The one stakeholder of whom a meeting speaks, often by a first name alone. The trade decides between namesakes. */
export function stakeholderSpokenOf(
  stakeholders: readonly Stakeholder[],
  name: string,
  tradeCode = 'TCE',
): Stakeholder | undefined {
  const people = peopleCalled(stakeholders, name)
  return (
    stakeholderNamed(stakeholders, name, tradeCode) ??
    theOnly(people) ??
    (tradeCode === 'TCE' ? undefined : theOnly(ofTrade(people, tradeCode)))
  )
}

/** A name without what differs from one hand to the next: capitals, accents, blanks and the shape of an apostrophe. */
export function nameKey(name: string): string {
  return comparable(name).replaceAll('œ', 'oe').replaceAll('’', "'").replace(/\s+/g, ' ')
}

function ofTrade(stakeholders: readonly Stakeholder[], tradeCode: string): Stakeholder[] {
  return stakeholders.filter((stakeholder) => stakeholder.tradeCode === tradeCode)
}

function theOnly<T>(items: readonly T[]): T | undefined {
  return items.length === 1 ? items[0] : undefined
}

const UNASSIGNED = new Set(Object.values(WORDING).map((words) => comparable(words.register.unassignedOwner)))

/** Whether an action still waits for an owner, in whichever language that was written. */
export function isUnassignedOwner(owner: string | undefined): boolean {
  return !owner || UNASSIGNED.has(comparable(owner))
}
