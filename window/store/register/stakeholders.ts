import { isUnassignedOwner, nameKey, stakeholderNamed } from '../../../core/register/owners.ts'
import type { Stakeholder } from '../../../core/records.ts'
import { type DeskState, edit, set } from '../state.ts'

type People = Pick<DeskState, 'site' | 'stakeholders'>

/** The stakeholder whom an owner names, created when it is missing; none for an unassigned owner. Part of a write. */
export function stakeholderFor(state: People, owner: string, tradeCode: string): Stakeholder | undefined {
  const name = owner.trim()
  if (isUnassignedOwner(name)) return undefined
  return stakeholderNamed(state.stakeholders, name, tradeCode) ?? newStakeholder(state, name, tradeCode)
}

function newStakeholder(state: People, name: string, tradeCode: string): Stakeholder {
  const stakeholder: Stakeholder = {
    id: freeId(state, `int-${state.site.id}-${slugId(name)}`),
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

/** An id is made of a name or an address, which its first bearer may have changed since. */
export function freeId({ stakeholders }: People, wanted: string): string {
  const taken = new Set(stakeholders.map(({ id }) => id))
  let id = wanted
  for (let n = 2; taken.has(id); n++) id = `${wanted}-${n}`
  return id
}

export function slugId(text: string): string {
  const plain = text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
  return plain
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, 40)
}

/** Gives the actions that nobody answers for to the stakeholders whom they name. Part of a write. */
export function takeUpActions(state: Pick<DeskState, 'actions' | 'stakeholders'>): void {
  state.actions = state.actions.map((action) => {
    const named = !action.stakeholderId && stakeholderNamed(state.stakeholders, action.owner, action.tradeCode)
    return named ? { ...action, stakeholderId: named.id } : action
  })
}

/** The addresses whose mail belongs to the site. */
export function knownSenders({ stakeholders, site }: Pick<DeskState, 'stakeholders' | 'site'>): string[] {
  // Only the first thirty are followed.
  const addresses = [site.clientEmail, site.designerEmail, ...stakeholders.map(({ email }) => email)]
  return addresses.map((address) => address?.trim().toLowerCase() ?? '').filter(Boolean)
}

interface StakeholderInput {
  company: string
  contact?: string
  email?: string
  tradeCode?: string
}

/** Adds a stakeholder, or completes the one of that company. It answers for the actions that name it. Null without a company. */
export function addStakeholder({ company, contact, email, tradeCode }: StakeholderInput): Stakeholder | null {
  const name = company.trim()
  if (isUnassignedOwner(name)) return null
  return edit((state) => {
    const known =
      state.stakeholders.find((entry) => nameKey(entry.company) === nameKey(name)) ??
      newStakeholder(state, name, tradeCode || 'TCE')
    const completed = {
      ...known,
      contact: contact?.trim() || known.contact,
      email: email?.trim() || known.email,
      tradeCode: tradeCode || known.tradeCode,
      ...(email?.trim() && { getsReports: true }),
    }
    state.stakeholders = state.stakeholders.map((entry) => (entry === known ? completed : entry))
    takeUpActions(state)
    return completed
  })
}

/** A company that changes its name takes its actions along. */
export function updateStakeholder(id: string, patch: Partial<Omit<Stakeholder, 'id' | 'siteId'>>): void {
  set((state) => {
    const before = state.stakeholders.find((stakeholder) => stakeholder.id === id)
    if (!before) return
    const email = (patch.email ?? before.email).trim()
    const after = { ...before, ...patch, email }
    // Who enters somebody's address wants to reach them. An empty one says nothing of the next that a mail brings.
    if (email !== before.email) {
      if (email) after.getsReports = true
      else delete after.getsReports
    }
    state.stakeholders = state.stakeholders.map((entry) => (entry === before ? after : entry))
    if (!patch.company || !before.company) return
    state.actions = state.actions.map((action) =>
      action.stakeholderId === id || action.owner === before.company
        ? { ...action, owner: after.company, stakeholderId: id }
        : action,
    )
  })
}

/** Removes a stakeholder for good. Its actions stay, under the name that they already show. */
export function removeStakeholder(id: string): void {
  set((state) => {
    const removed = state.stakeholders.find((stakeholder) => stakeholder.id === id)
    if (!removed) return
    state.stakeholders = state.stakeholders.filter((stakeholder) => stakeholder !== removed)
    state.actions = state.actions.map((action) =>
      action.stakeholderId === id || (!action.stakeholderId && action.owner === removed.company)
        ? { ...action, stakeholderId: '' }
        : action,
    )
  })
}
