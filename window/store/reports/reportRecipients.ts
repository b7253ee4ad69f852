import { isUnread, plainAddress, usableAddress } from '../../../core/register/firmAddresses.ts'
import { partiesOf } from '../../../core/register/clientAndDesigner.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import { type PeopleContext, peopleOf } from '../../../core/register/sitePeople.ts'
import { type Writer, writersOf } from '../../../core/register/whoHasWritten.ts'
import type { Report, ReportRecipient, Stakeholder } from '../../../core/siteRecords.ts'
import { t } from '../interfaceLanguage.ts'
import { addReader } from '../register/changeStakeholders.ts'
import { type DeskState, getState, set } from '../state.ts'

// Whom a report goes to: the site's people at the addresses that the user has given or taken, and whoever was added.

type Site = Pick<DeskState, 'site' | 'stakeholders' | 'microsoftAccount'>

/** The client, the designer, then every stakeholder with another address whom the user lets have it. */
export function reportRecipients(state: Site = getState()): Stakeholder[] {
  return reachable(state, [...partiesAsStakeholders(state.site), ...state.stakeholders.filter(isReader)])
}

function isReader({ receives }: Stakeholder): boolean {
  return receives === 'all' || receives === 'reports'
}

/** The people of an issue at their addresses of now, less those who were taken off since. */
export function recipientsAgain({ recipients }: Pick<Report, 'recipients'>, state: Site = getState()): Stakeholder[] {
  // A report of an earlier version, or one that was for nobody.
  if (!recipients?.length) return reportRecipients(state)
  const now = new Map([...partiesAsStakeholders(state.site), ...state.stakeholders].map((one) => [one.id, one]))
  const people = recipients.flatMap(({ id }) => now.get(id) ?? [])
  return reachable(
    state,
    people.filter(({ receives }) => receives !== 'nothing'),
  )
}

export function recipientOf({ id, company, email }: Stakeholder): ReportRecipient {
  return { id, company, email: plainAddress(email) }
}

function partiesAsStakeholders(site: Site['site']): Stakeholder[] {
  const names = { MOA: t('store.recipient.client'), MOE: t('store.recipient.designer') }
  return partiesOf(site).map(({ tradeCode, company, email }) => {
    const id = tradeCode.toLowerCase()
    const name = company || names[tradeCode]
    return { id, siteId: site.id, tradeCode, company: name, contact: '', email, summoned: true }
  })
}

/** Those whose address somebody reads, each address once, and never the user's own. */
function reachable({ microsoftAccount }: Pick<Site, 'microsoftAccount'>, people: Stakeholder[]): Stakeholder[] {
  const listed = new Set(['', microsoftAccount?.email.trim().toLowerCase()])
  return people.filter(({ email }) => {
    const address = usableAddress(email).toLowerCase()
    return !listed.has(address) && listed.add(address)
  })
}

/** What was given as an address and is none, or several, or one that nobody reads: no report goes there. */
export function unusableAddresses({ site, stakeholders }: Pick<Site, 'site' | 'stakeholders'>): string[] {
  const given = [site.clientEmail, site.designerEmail, ...stakeholders.filter(isReader).map(({ email }) => email)]
  return given.flatMap((text) => text?.trim() || []).filter((text) => !usableAddress(text))
}

/**
 * Those who may be added to a report's readers: the ones whom an earlier version knew by a mail, about whom the user is
 * asked once, and whoever else has written.
 */
export function otherReaders(
  people: PeopleContext,
  account: Site['microsoftAccount'],
): { asked: Stakeholder[]; writers: Writer[] } {
  const owners = new Set(people.register.map(({ stakeholderId }) => stakeholderId))
  const asked = people.stakeholders.filter(
    ({ id, email, receives }) => usableAddress(email) && !receives && !owners.has(id),
  )
  const known = new Set(
    [...partiesOf(people.site), ...people.stakeholders.filter(({ receives }) => receives !== 'nothing')].map(
      ({ email }) => email.toLowerCase(),
    ),
  )
  // Coordinators file their own mails too.
  const ours = new Set(peopleOf(people).flatMap((one) => (one.ours ? nameKey(one.contact) : [])))
  const isOurs = ({ name, address }: Writer) => address === account?.email.toLowerCase() || ours.has(nameKey(name))
  const writers = writersOf(people.pieces).filter(
    (writer) => !known.has(writer.address) && !isUnread(writer) && !isOurs(writer),
  )
  return { asked, writers }
}

/** What the user says of people who have only written. It is about reports alone, and holds whatever they write next. */
export function sendReportsTo(ids: readonly string[], yes: boolean): void {
  const receives = yes ? 'reports' : 'nothing'
  set((state) => {
    state.stakeholders = state.stakeholders.map((one) => (ids.includes(one.id) ? { ...one, receives } : one))
  })
}

/** Lets somebody who has only written have the reports, and nothing else. */
export function sendReportsToWriter(writer: Writer): void {
  set((state) => addReader(state, writer))
}
