import { FETCH_EVERY_MS } from '../../../bridge/fetchMailEvery.ts'
import type { MailFetchResult } from '../../../bridge/bridgeRecords.ts'
import { knownSenders } from '../../../core/register/followedMailSenders.ts'
import { bridge } from '../bridge.ts'
import { peopleIn } from '../register/usePeople.ts'
import { entryOf } from '../site/catalogEntry.ts'
import { getState } from '../state.ts'

let followedFor = ''
let followedAt = 0

/** Has the open site's mail fetched at once, and by itself from then on. */
export function followMail(): Promise<boolean> {
  const senders = knownSenders(peopleIn(getState())).addresses
  followedFor = senders.join()
  followedAt = Date.now()
  return bridge().trackMail(getState().site.id, senders)
}

export function followNoMail(): void {
  void bridge().trackMail(null, [])
}

/** The follow knows the senders of the moment at which it began. The dossier may have learnt others since. */
export function followNewSenders(): void {
  const state = getState()
  const link = entryOf(state)?.mail
  if (link?.inbox && !state.frozen && knownSenders(peopleIn(state)).addresses.join() !== followedFor) void followMail()
}

const RETRY_MS = 30_000

/** The fetches that reached a mailbox lately, also in vain. */
let ended: (Pick<MailFetchResult, 'siteId' | 'messages'> & { at: number })[] = []

export function noteFetchEnd({ siteId, messages }: Pick<MailFetchResult, 'siteId' | 'messages'>): void {
  ended = [...ended.filter(isRecent), { siteId, messages, at: Date.now() }]
}

function isRecent({ at }: { at: number }): boolean {
  return Date.now() - at < FETCH_EVERY_MS
}

/**
 * Whether the open site's mailbox may hold mail that the dossier lacks. It is asked again where no fetch has reached it: a
 * machine that has just woken is without a network for a while.
 */
export function isMailComing(): boolean {
  const { site, pieces } = getState()
  const fetches = ended.filter((fetch) => fetch.siteId === site.id && isRecent(fetch))
  const patience = navigator.onLine ? RETRY_MS : FETCH_EVERY_MS
  if (fetches.length === 0 && Date.now() - followedAt > patience) void followMail()
  const messages = fetches.flatMap((fetch) => fetch.messages ?? [])
  if (messages.length === 0) return fetches.length === 0
  const there = new Set(pieces.map(({ href }) => href))
  return messages.some((path) => !there.has(path))
}
