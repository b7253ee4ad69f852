import { isUnassignedOwner, nameKey } from '../../../core/register/owners.ts'
import type { Report, ReportRecipient, Stakeholder } from '../../../core/records.ts'
import { t } from '../language.ts'
import { plainAddress } from '../mail/addresses.ts'
import { DEFAULT_COORDINATOR_NAME, definedName } from '../seeds.ts'
import { type DeskState, getState, set } from '../state.ts'

// Whom a report goes to. Whoever writes to a site becomes a stakeholder, an advertiser and the other side's lawyer too:
// they get no report until the user says so.

type Site = Pick<DeskState, 'site' | 'stakeholders' | 'actions' | 'settings' | 'microsoftAccount'>

/** The client, the designer, then every stakeholder with another address who is more than a sender, or was added. */
export function reportRecipients(state: Site = getState()): Stakeholder[] {
  const isOnlyASender = senders(state)
  return reachable(state, [
    ...partiesOf(state.site),
    ...state.stakeholders.filter((one) => one.getsReports ?? !isOnlyASender(one)),
  ])
}

/** The people of an issue at their addresses of now, less those who were taken off since. */
export function recipientsAgain({ recipients }: Pick<Report, 'recipients'>, state: Site = getState()): Stakeholder[] {
  // A report of an earlier version, or one that was for nobody.
  if (!recipients?.length) return reportRecipients(state)
  const now = new Map([...partiesOf(state.site), ...state.stakeholders].map((one) => [one.id, one]))
  const people = recipients.flatMap(({ id }) => now.get(id) ?? [])
  return reachable(
    state,
    people.filter(({ getsReports }) => getsReports !== false),
  )
}

export function recipientOf({ id, company, email }: Stakeholder): ReportRecipient {
  return { id, company, email: plainAddress(email) }
}

/** The parties of the site's sheet. */
function partiesOf({ id: siteId, client, designer, clientEmail, designerEmail }: Site['site']): Stakeholder[] {
  const party = (id: string, company: string, email?: string): Stakeholder => ({
    id,
    siteId,
    tradeCode: id.toUpperCase(),
    company,
    contact: '',
    email: plainAddress(email),
    summoned: true,
  })
  return [
    party('moa', client || t('store.recipient.client'), clientEmail),
    party('moe', designer || t('store.recipient.designer'), designerEmail),
  ]
}

/** Those with a plain address, each address once, and never the user's own. */
function reachable({ microsoftAccount }: Site, people: Stakeholder[]): Stakeholder[] {
  const listed = new Set(['', microsoftAccount?.email.trim().toLowerCase()])
  return people.filter(({ email }) => {
    const address = plainAddress(email).toLowerCase()
    return !listed.has(address) && listed.add(address)
  })
}

/** What was given as an address and is not one, or is several: no report goes there. */
export function unusableAddresses({ site, stakeholders }: Pick<Site, 'site' | 'stakeholders'>): string[] {
  const given = [site.clientEmail, site.designerEmail, ...stakeholders.map(({ email }) => email)]
  return given.flatMap((text) => text?.trim() || []).filter((text) => !plainAddress(text))
}

/** Tells of whom nothing is known but that they have written. */
function senders({ actions }: Pick<Site, 'actions'>): (stakeholder: Stakeholder) => boolean {
  const inCharge = new Set(actions.map(({ stakeholderId }) => stakeholderId))
  return ({ id, summoned, tradeCode }) => !summoned && tradeCode === 'TCE' && !inCharge.has(id)
}

export interface Senders {
  /** Their firm or their name is an owner's of the register. */
  owners: Stakeholder[]
  others: Stakeholder[]
  /** The user wants them to get the reports. */
  added: Stakeholder[]
  /** The user does not. */
  declined: Stakeholder[]
}

/** Those who have only written to the site, by what the user has said of them. */
export function sendersOf(state: Site): Senders {
  const isOnlyASender = senders(state)
  const recipients = new Set(reportRecipients(state).map(({ email }) => plainAddress(email).toLowerCase()))
  const isRecipient = ({ email }: Stakeholder): boolean => recipients.has(plainAddress(email).toLowerCase())
  const unasked = ({ getsReports }: Stakeholder): boolean => getsReports === undefined
  const left = reachable(state, state.stakeholders).filter((one) => !isRecipient(one) && !isTheUser(state, one))
  const owners = ownersOf(state)
  const isOwner = (one: Stakeholder): boolean => owners.some((owner) => standsIn(owner, one))
  const asked = left.filter((one) => isOnlyASender(one) && unasked(one))
  return {
    owners: asked.filter(isOwner),
    others: asked.filter((one) => !isOwner(one)),
    added: state.stakeholders.filter((one) => one.getsReports && isOnlyASender(one) && isRecipient(one)),
    declined: left.filter(({ getsReports }) => getsReports === false),
  }
}

/** The site's people for whoever has to know them: a sender under the one firm of the register that is theirs. */
export function peopleOf(
  state: Pick<Site, 'stakeholders' | 'actions'>,
): Pick<Stakeholder, 'company' | 'contact' | 'tradeCode'>[] {
  const isOnlyASender = senders(state)
  const owners = ownersOf(state)
  return state.stakeholders.map((one) => {
    const { company, contact, tradeCode } = one
    const [firm, another] = isOnlyASender(one) ? owners.filter((owner) => standsIn(owner, one)) : []
    const known = firm && !another && state.stakeholders.find((other) => other.company === firm)
    return known ? { company: firm, contact, tradeCode: known.tradeCode } : { company, contact, tradeCode }
  })
}

function ownersOf({ actions }: Pick<Site, 'actions'>): string[] {
  return [...new Set(actions.map(({ owner }) => owner))].filter((owner) => !isUnassignedOwner(owner))
}

/** Coordinators file their own mails too. */
function isTheUser({ settings }: Site, { contact }: Stakeholder): boolean {
  const name = definedName(settings.coordinatorName, DEFAULT_COORDINATOR_NAME)
  return name !== '' && nameKey(contact) === nameKey(name)
}

/**
 * Whether an owner of the register is this sender, whose company was read from the address: "Menuiserie Le Goff" and
 * yann@legoff.example. A family name alone is not enough: a lawyer may have the mason's.
 */
function standsIn(owner: string, { company, contact }: Stakeholder): boolean {
  const [wanted, firm] = [owner, company].map(letters) as [string, string]
  if (wanted === letters(contact) || (firm.length >= 4 && wanted.includes(firm))) return true
  const names = nameKey(contact).split(' ')
  const shared = nameKey(owner)
    .split(' ')
    .filter((word) => word.length >= 4 && names.includes(word))
  return company !== contact && shared.some((word) => firm.includes(word))
}

function letters(text: string): string {
  return nameKey(text).replace(/[^\p{L}\d]/gu, '')
}

/** What the user says of people who have only written. It is about reports alone, and holds whatever they write next. */
export function sendReportsTo(ids: readonly string[], getsReports: boolean): void {
  set((state) => {
    state.stakeholders = state.stakeholders.map((one) => (ids.includes(one.id) ? { ...one, getsReports } : one))
  })
}
