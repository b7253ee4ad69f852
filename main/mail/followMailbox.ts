import type { MailAccount, MailLink } from '../../bridge/bridgeRecords.ts'
import { FETCH_EVERY_MS } from '../../bridge/fetchMailEvery.ts'
import { messageOf, refuse } from '../../core/failureCodes.ts'
import { base, catalog, send, sites } from '../app/engine.ts'
import { logEntry } from '../app/log.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { fetchInto } from './fetchMail.ts'
import type { Graph } from './microsoftGraph.ts'
import { MailMemory } from './fetchedMessages.ts'

const INTERRUPTED = 'm365_releve_interrompu'

interface Outcome {
  newCount: number
  /** The files of these messages, if there are any. */
  messages?: string[]
  more?: boolean
  /** All came but a message that will be asked for again. */
  error?: 'm365_message_non_releve'
}

interface Fetch {
  outcome: Promise<Outcome>
  end: AbortController
  /** The user waits for it, and has its count from the answer. */
  asked?: true
}

/** Fetches the sites' mail: when the user asks, and by itself for the one site that is followed. */
export class MailFollow {
  private readonly graph: Graph
  private readonly account: () => Promise<MailAccount | null>
  private readonly inFlight = new Map<string, Fetch>()
  private followed: { siteId: string; senders: string[]; timer: NodeJS.Timeout } | null = null

  constructor(graph: Graph, account: () => Promise<MailAccount | null>) {
    this.graph = graph
    this.account = account
  }

  /** One fetch of a site at a time: a second request joins the first. */
  fetchMailbox(siteId: string, senders: string[]): Promise<Outcome> {
    const fetch = this.inFlight.get(siteId) ?? this.begin(siteId, senders)
    fetch.asked = true
    return fetch.outcome
  }

  /** Ends the fetch of a site, or of all. What has come stays; the rest is found again by the next one. */
  async interrupt(siteId?: string): Promise<void> {
    const fetches = [...this.inFlight].filter(([id]) => siteId === undefined || id === siteId)
    for (const [, { end }] of fetches) end.abort()
    await Promise.allSettled(fetches.map(([, { outcome }]) => outcome))
  }

  /** Follows a site from now on, or nobody. */
  track(siteId: string | null, senders: string[] = []): void {
    clearInterval(this.followed?.timer)
    this.followed = null
    if (siteId === null) return
    this.followed = { siteId, senders, timer: setInterval(() => void this.fetchOpen(), FETCH_EVERY_MS).unref() }
    void this.fetchOpen()
  }

  stopMailTracking(siteId: string): void {
    if (this.followed?.siteId === siteId) this.track(null)
  }

  private async fetchOpen(): Promise<void> {
    const { followed } = this
    if (!followed) return
    const { siteId, senders } = followed
    try {
      if (!linkOf(siteId)) return
      // Whoever began that one tells of it: the window would journal the same messages twice.
      if (this.inFlight.has(siteId)) return
      const fetch = this.begin(siteId, senders)
      const { newCount, messages, error, more } = await fetch.outcome
      if (error) logEntry('error', 'fetchMail', error)
      if (error || !fetch.asked)
        send('onFetch', { siteId, newCount, ...(messages && { messages }), ...(error && { error }) })
      if (more && newCount > 0) await this.fetchOpen()
    } catch (failure) {
      const error = messageOf(failure)
      if (error === INTERRUPTED) return
      logEntry('error', 'fetchMail', error)
    }
  }

  private begin(siteId: string, senders: string[]): Fetch {
    const end = new AbortController()
    const signal = AbortSignal.any([end.signal, shutdownWork.signal])
    const outcome = sites()
      .work(siteId, () =>
        this.fetchInternal(siteId, senders, signal).catch((error: unknown) => {
          if (signal.aborted) refuse(INTERRUPTED)
          noteFailure(siteId, messageOf(error))
          throw error
        }),
      )
      .finally(() => this.inFlight.delete(siteId))
    const fetch = { outcome, end }
    this.inFlight.set(siteId, fetch)
    return fetch
  }

  private async fetchInternal(siteId: string, senders: string[], signal: AbortSignal): Promise<Outcome> {
    const { dir, mail } = catalog().find(({ id }) => id === siteId) ?? {}
    if (!dir || !mail) return { newCount: 0 }
    const account = await this.account()
    if (!account) refuse('m365_non_connecte')
    if (mail.account && mail.account.toLowerCase() !== account.email.toLowerCase()) refuse('m365_autre_compte')
    const memory = new MailMemory(base(), siteId)
    const { failure: _, ...read } = mail
    const order = { graph: this.graph, dir, memory, link: read, senders, now: new Date(), signal }
    const { link, messages, newlyFailed, more } = await fetchInto(order)
    // Whoever links the site anew ends this fetch first.
    signal.throwIfAborted()
    sites().linkMail(siteId, { ...link, fetchedAt: new Date().toISOString() })
    const newCount = messages.length
    return {
      newCount,
      ...(newCount > 0 && { messages }),
      more,
      ...(newlyFailed && { error: 'm365_message_non_releve' }),
    }
  }
}

/** Whoever asked for the fetch: the site's mailbox is not read from now on, until one succeeds. */
function noteFailure(siteId: string, error: string): void {
  const mail = linkOf(siteId)
  if (mail) sites().linkMail(siteId, { ...mail, failure: error })
  send('onFetch', { siteId, newCount: 0, error, ...(mail?.failure && { before: mail.failure }) })
}

function linkOf(siteId: string): MailLink | null | undefined {
  return catalog().find(({ id }) => id === siteId)?.mail
}
