import { isUnassignedOwner } from '../../core/files.ts'
import type { Stakeholder } from '../../core/records.ts'
import type { DeskState } from './state.ts'

/** The stakeholder of an owner's name, created when it is missing; none for an unassigned owner. Part of a write. */
export function stakeholderFor(
  state: Pick<DeskState, 'site' | 'stakeholders'>,
  owner: string,
  tradeCode: string,
): Stakeholder | undefined {
  const name = owner.trim()
  if (isUnassignedOwner(name)) return undefined
  const known = state.stakeholders.find(({ company }) => company.toLowerCase() === name.toLowerCase())
  if (known) return known
  const stakeholder: Stakeholder = {
    id: `int-${state.site.id}-${slugId(name)}`,
    siteId: state.site.id,
    tradeCode: tradeCode || 'TCE',
    company: name,
    contact: name,
    email: '',
    summoned: true,
  }
  state.stakeholders = [...state.stakeholders, stakeholder]
  return stakeholder
}

export function slugId(text: string): string {
  const plain = text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
  return plain
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, 40)
}

/** The addresses whose mail belongs to the site. */
export function knownSenders({ stakeholders, site }: Pick<DeskState, 'stakeholders' | 'site'>): string[] {
  const addresses = [...stakeholders.map(({ email }) => email), site.clientEmail, site.designerEmail]
  return addresses.map((address) => address?.trim().toLowerCase() ?? '').filter(Boolean)
}
