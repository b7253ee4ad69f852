import type { Handlers } from '../../bridge/operations.ts'
import type { MailAccount, MailLink, OutgoingMail } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { getWin, sites } from '../app/engine.ts'
import { track } from '../app/tellFeatures.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { MICROSOFT_CLIENT_ID, PACKAGED } from '../build.ts'
import { listFolders } from './mailboxFolders.ts'
import { MailFollow } from './followMailbox.ts'
import { Graph } from './microsoftGraph.ts'
import { Identity } from './microsoftSignIn.ts'
import { send } from './sendFromMailbox.ts'

interface MailSetup {
  clientId: string
  /** Another address for Graph. */
  graph?: string
  /** A token that stands in for the sign-in. */
  token?: string
}

/** What the build was given; a developer may name a Graph and a token of their own. */
export function mailSetup(env = process.env, packaged = PACKAGED): MailSetup {
  if (packaged) return { clientId: MICROSOFT_CLIENT_ID }
  return {
    clientId: MICROSOFT_CLIENT_ID,
    graph: env.QUILLBEAM_GRAPH || undefined,
    token: env.QUILLBEAM_GRAPH_TOKEN || undefined,
  }
}

type Access = Pick<Identity, 'account' | 'accessToken' | 'connect' | 'disconnect'>

/** The user's Microsoft 365 mailbox, and what the window may ask of it. */
export function startMicrosoft(setup: MailSetup) {
  const graph = new Graph(() => access.accessToken(), setup.graph)
  const access: Access = setup.token ? developmentAccess(setup.token, graph) : new Identity(setup.clientId)
  const follow = new MailFollow(graph, () => access.account())

  const requests = {
    microsoftAccount: () => access.account(),

    async connectMicrosoft() {
      const account = await access.connect()
      // They began in another mailbox.
      await follow.interrupt()
      getWin()?.restore()
      getWin()?.focus()
      return account
    },

    async disconnectMicrosoft() {
      const ended = follow.interrupt()
      access.disconnect()
      await ended
      return true
    },

    mailFolders: () => listFolders(graph, shutdownWork.signal),

    async linkMail(siteId, chosen) {
      const link = chosen && linkFrom(chosen, await access.account())
      // No wait between the two: a fetch that began there would store the old link again.
      const ended = follow.interrupt(siteId)
      const linked = sites().linkMail(siteId, link)
      await ended
      return linked
    },

    async fetchMail(siteId, senders) {
      const { newCount, messages, error } = await follow.fetchMailbox(siteId, addresses(senders))
      if (error) refuse(error)
      return { siteId, newCount, ...(messages && { messages }) }
    },

    trackMail(siteId, senders) {
      follow.track(siteId, addresses(senders))
      return true
    },

    async sendMail(message) {
      await send(graph, message)
      if (message.kind === 'report') track('cr_send_accepted')
      return true
    },
  } satisfies Partial<Handlers>

  return {
    requests,
    send: (message: OutgoingMail) => send(graph, message),
    stopMailTracking: (siteId: string) => follow.stopMailTracking(siteId),
  }
}

/** The window chooses what is linked. Where a fetch goes on is nobody's to say but this part's. */
function linkFrom({ folderId, folderName, inbox }: MailLink, account: MailAccount | null): MailLink {
  if ((folderId !== null && typeof folderId !== 'string') || typeof folderName !== 'string') {
    refuse('requete_invalide')
  }
  return { folderId, folderName, inbox: Boolean(inbox), ...(account && { account: account.email }) }
}

function addresses(senders: unknown): string[] {
  return Array.isArray(senders) ? senders.filter((sender) => typeof sender === 'string') : []
}

function developmentAccess(token: string, graph: Graph): Access {
  let connected: MailAccount | null = null
  return {
    account: async () => connected ?? { name: 'Compte de développement', email: 'dev@quillbeam.test' },
    accessToken: async () => token,
    async connect() {
      const me = await graph.json<{ displayName?: string; mail?: string; userPrincipalName?: string }>('/me')
      return (connected = { name: me.displayName || 'Compte', email: me.mail || me.userPrincipalName || '' })
    },
    disconnect: () => void (connected = null),
  }
}
