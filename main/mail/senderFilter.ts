import type { MailEntry } from '../../bridge/bridgeRecords.ts'

/** How many senders the inbox is asked for at once. Users of such filters report refusals above it. */
export const SENDERS_AT_ONCE = 10

export interface InboxEntry extends MailEntry {
  from?: { emailAddress?: { address?: string | null } | null } | null
}

/** The senders that the inbox is asked for, each once. */
export function followedSenders(addresses: string[]): string[] {
  return [...new Set(addresses.map((address) => address.trim().toLowerCase()).filter(Boolean))]
}

/** The value where it is an instant as Graph writes them. Nothing else may stand in a filter. */
export function isoInstant(value: unknown): string | null {
  return typeof value === 'string' && /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d{1,7})?Z$/.test(value) ? value : null
}

/** The day comes first: Graph refuses to sort by what the filter doesn't begin with. */
export function senderFilter(addresses: string[], since: string): string | null {
  const senders = followedSenders(addresses).map((one) => `from/emailAddress/address eq '${one.replaceAll("'", "''")}'`)
  if (senders.length === 0 || !isoInstant(since)) return null
  return `receivedDateTime ge ${since} and (${senders.join(' or ')})`
}

/** Whether the entry is what the filter asks for: Graph may ignore one without a word. */
export function isAskedFor(entry: InboxEntry, senders: string[], since: string): boolean {
  return isSince(entry, since) && senders.includes(senderOf(entry))
}

export function senderOf({ from }: InboxEntry): string {
  return from?.emailAddress?.address?.toLowerCase() ?? ''
}

export function isSince({ receivedDateTime }: MailEntry, since: string): boolean {
  return (receivedDateTime ?? '') >= since
}
