import type { MailEntry, MailLink } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { type Graph, type GraphPage, GraphRefusal } from './microsoftGraph.ts'
import type { MailMemory } from './fetchedMessages.ts'
import { download, MailShelf } from './saveMailAndAttachments.ts'
import {
  followedSenders,
  type InboxEntry,
  isAskedFor,
  isoInstant,
  isSince,
  senderFilter,
  senderOf,
  SENDERS_AT_ONCE,
} from './senderFilter.ts'

const WINDOW_DAYS = 60
/** How much later than newer ones a mail may reach the inbox: out of the junk folder, for instance. */
const LATE_DAYS = 14
const PAGE_SIZE = 50
const MAX_PAGES = 40
const FIELDS = '$select=id,subject,receivedDateTime,hasAttachments'

interface Fetched {
  /** The link as the next fetch has to find it. */
  link: MailLink
  /** The files of the new messages. */
  messages: string[]
  /** Some message failed that had not failed before. */
  newlyFailed: boolean
  /** The linked folder holds more than one fetch reads. */
  more: boolean
}

interface FetchOrder {
  graph: Graph
  dir: string
  memory: MailMemory
  link: MailLink
  senders: string[]
  now: Date
  signal: AbortSignal
}

/** Brings what is new in the linked folder and the inbox into the site's folder. */
export async function fetchInto({ graph, dir, memory, link, senders, now, signal }: FetchOrder): Promise<Fetched> {
  const shelf = await MailShelf.open(dir, memory)
  const arrivals = new Arrivals(graph, shelf, memory, signal)
  const since = daysBefore(now, WINDOW_DAYS)
  const { failed: earlier = [], ...next } = link
  let more = false
  try {
    if (link.folderId) ({ delta: next.delta, more } = await readFolder(arrivals, link.folderId, link.delta, since))
    if (link.inbox) Object.assign(next, await readInbox(arrivals, link, senders, since))
    // A round of changes never names a message again. Somebody else's stays where it is.
    const known = followedSenders(senders)
    for (const entry of earlier) if (!entry.sender || known.includes(entry.sender)) await arrivals.addMessage(entry)
  } finally {
    await arrivals.written
  }
  const failed = [...arrivals.failed.values()]
  return {
    link: { ...next, ...(failed.length > 0 && { failed }) },
    messages: arrivals.messages,
    newlyFailed: failed.some(({ id }) => !earlier.some((entry) => entry.id === id)),
    more,
  }
}

function daysBefore(moment: Date, days: number): string {
  return new Date(moment.getTime() - days * 86_400_000).toISOString().replace(/\.\d+Z$/, 'Z')
}

/** The messages of one fetch on their way to the disk. One that fails by itself blocks no other. */
class Arrivals {
  readonly graph: Graph
  readonly signal: AbortSignal
  readonly failed = new Map<string, MailEntry>()
  readonly messages: string[] = []
  /** The last message is written while the next one is asked for. */
  written = Promise.resolve()
  private readonly shelf: MailShelf
  private readonly memory: MailMemory
  /** The mailbox may name a message twice while it is on its way. */
  private readonly met = new Set<string>()

  constructor(graph: Graph, shelf: MailShelf, memory: MailMemory, signal: AbortSignal) {
    this.graph = graph
    this.shelf = shelf
    this.memory = memory
    this.signal = signal
  }

  async addMessage({ id, subject, receivedDateTime, hasAttachments, sender }: MailEntry): Promise<void> {
    const entry = { id, subject, receivedDateTime, hasAttachments, ...(sender && { sender }) }
    if (this.met.has(id) || this.memory.has(entry)) return
    this.met.add(id)
    const files = await download(this.graph, entry, this.shelf.placeOf(entry), this.signal).catch((error: Error) => {
      if (!(error instanceof GraphRefusal) && error.message !== 'm365_delai') throw error
      // One that is not found any more was deleted meanwhile.
      if (error.message !== 'm365_404') this.failed.set(id, entry)
    })
    if (!files) return
    if (await this.shelf.holds(entry, files)) return this.memory.add(entry)
    await this.written
    this.signal.throwIfAborted()
    this.written = this.shelf.put(entry, files).then((path) => {
      if (!path) return void this.failed.set(id, entry)
      this.memory.add(entry)
      this.messages.push(path)
    })
    // Its failure is met by whoever waits for it next.
    this.written.catch(() => {})
  }
}

/** Reads the changes of the linked folder, and answers the link at which the next fetch goes on. */
async function readFolder(
  arrivals: Arrivals,
  folderId: string,
  stored: string | null | undefined,
  since: string,
): Promise<{ delta: string | null; more: boolean }> {
  const { graph, signal } = arrivals
  const filter = encodeURIComponent(`receivedDateTime ge ${since}`)
  // No `$top`: here it is no page size, and would end the whole round.
  const first = `/me/mailFolders/${encodeURIComponent(folderId)}/messages/delta?${FIELDS}&$filter=${filter}`
  let next = stored?.startsWith(graph.address) ? stored : first
  let restarted = false
  for (let pages = 0; pages < MAX_PAGES; pages++) {
    let page: GraphPage<MailEntry & { '@removed'?: unknown }>
    try {
      page = await graph.json(next, { signal, prefer: `odata.maxpagesize=${PAGE_SIZE}` })
    } catch (error) {
      const status = error instanceof GraphRefusal ? error.status : 0
      if (next === first && status === 404) refuse('m365_dossier_supprime')
      // A link may die at any time, and has many names for it.
      if (restarted || next === first || status < 400 || status > 499) throw error
      ;[next, restarted] = [first, true]
      continue
    }
    // An entry without a day only tells that its message was marked as read.
    for (const entry of page.value ?? [])
      if (!entry['@removed'] && entry.receivedDateTime) await arrivals.addMessage(entry)
    const { '@odata.deltaLink': delta = null, '@odata.nextLink': following } = page
    const link = delta ?? following
    if (link && !graph.isGraphOrigin(link)) refuse('m365_lien_etranger')
    if (delta || !following) return { delta, more: false }
    next = following
  }
  return { delta: next === first ? null : next, more: true }
}

/**
 * Reads what the known senders wrote since the last time, and some days more for what came late; of one who was not known
 * then, all of the sixty days.
 */
async function readInbox(
  arrivals: Arrivals,
  link: MailLink,
  addresses: string[],
  since: string,
): Promise<Pick<MailLink, 'lastReceived' | 'senders'>> {
  const senders = followedSenders(addresses)
  const last = isoInstant(link.lastReceived)
  const known = new Set(last ? link.senders : [])
  const asked = senders.filter((sender) => known.has(sender))
  const fresh = senders.filter((sender) => !known.has(sender))
  const early = last ? daysBefore(new Date(last), LATE_DAYS) : since
  // All pages first: they are found by counting rows, which move while messages are written.
  const entries = [
    ...(await listInbox(arrivals, asked, early > since ? early : since)),
    ...(await listInbox(arrivals, fresh, since)),
  ]
  for (const entry of entries) await arrivals.addMessage(entry)
  const days = entries.map((entry) => isoInstant(entry.receivedDateTime))
  return {
    lastReceived:
      [last, ...days]
        .filter((day) => day !== null)
        .sort()
        .at(-1) ?? null,
    senders,
  }
}

/** What these senders wrote, asked for a few of them at a time. */
async function listInbox(arrivals: Arrivals, senders: string[], since: string): Promise<InboxEntry[]> {
  const asked = senders.slice(0, SENDERS_AT_ONCE)
  const filter = senderFilter(asked, since)
  if (!filter) return []
  const query = `$filter=${encodeURIComponent(filter)}&${FIELDS},from&$orderby=receivedDateTime%20desc&$top=${PAGE_SIZE}`
  const path = `/me/mailFolders/inbox/messages?${query}`
  const { graph, signal } = arrivals
  const entries = await graph.all<InboxEntry>(path, { signal }, (entry) => isSince(entry, since))
  return [
    ...entries
      .filter((entry) => isAskedFor(entry, asked, since))
      .map((entry) => ({ ...entry, sender: senderOf(entry) })),
    ...(await listInbox(arrivals, senders.slice(SENDERS_AT_ONCE), since)),
  ]
}
