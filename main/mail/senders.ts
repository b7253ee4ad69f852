const MAX_SENDERS = 30

/** The senders that the inbox is asked for: each once, and the first thirty. */
export function followedSenders(addresses: string[]): string[] {
  const plain = addresses.map((address) => address.trim().toLowerCase()).filter(Boolean)
  return [...new Set(plain)].slice(0, MAX_SENDERS)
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
