import type { AccountInfo, INetworkModule, NetworkRequestOptions, PublicClientApplication } from '@azure/msal-node'
import type { MailAccount } from '../../bridge/bridgeRecords.ts'
import { failureOf, refuse } from '../../core/failureCodes.ts'
import { base } from '../app/engine.ts'
import { exchange } from '../app/network.ts'
import { shell } from '../app/runningShell.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { mainLanguage, tm } from '../app/lookUpText.ts'

/** Work and school accounts of any organisation. */
const AUTHORITY = 'https://login.microsoftonline.com/organizations'
const SCOPES = ['User.Read', 'Mail.Read', 'Mail.Send', 'offline_access']
const TOKEN_TIMEOUT_MS = 20_000
/** The page that asks for an administrator's approval never comes back by itself. */
const SIGN_IN_MS = 5 * 60_000

/** The secret that holds the tokens. */
export const SECRET_CACHE = 'm365-cache'

/** Who is signed in to Microsoft 365. The tokens lie encrypted in the database, and never reach the window. */
export class Identity {
  private readonly clientId: string
  private readonly signInMs: number
  /** Only this client reads and writes the secret: what an earlier one still renews is not stored. */
  private current: PublicClientApplication | null = null
  private signingIn: AbortController | null = null

  constructor(clientId: string, signInMs = SIGN_IN_MS) {
    this.clientId = clientId
    this.signInMs = signInMs
  }

  async account(): Promise<MailAccount | null> {
    const found = await this.signedIn()
    return found && shown(found.account)
  }

  async accessToken(): Promise<string> {
    const found = await this.signedIn()
    if (!found) refuse('m365_non_connecte')
    const { client, account } = found
    const { accessToken } = await client.acquireTokenSilent({ account, scopes: SCOPES })
    if (client !== this.current) refuse('m365_non_connecte')
    return accessToken
  }

  /** Signs in through the system's browser. The account that comes of it takes the place of any other. */
  async connect(): Promise<MailAccount> {
    if (!this.clientId) refuse('m365_non_enregistre')
    if (!shell().desk.vault.available()) refuse('coffre_indisponible')
    this.signingIn?.abort()
    const attempt = (this.signingIn = new AbortController())
    const timer = setTimeout(() => attempt.abort(), this.signInMs)
    const ended = AbortSignal.any([attempt.signal, shutdownWork.signal])
    let opened: string | undefined
    const giveUp = (): void => void (opened && answerInPlaceOfBrowser(opened))
    ended.addEventListener('abort', giveUp)
    try {
      const client = await this.newClient(ended)
      const { account, uniqueId } = await client.acquireTokenInteractive({
        scopes: SCOPES,
        prompt: 'select_account',
        successTemplate: page(tm('main.oauth.successTitle'), tm('main.oauth.successBody')),
        errorTemplate: page(tm('main.oauth.failureTitle'), tm('main.oauth.failureBody')),
        async openBrowser(address) {
          ended.throwIfAborted()
          await shell().desk.openAddress((opened = address))
        },
      })
      ended.throwIfAborted()
      base().putSecret(SECRET_CACHE, client.getTokenCache().serialize())
      this.current = null
      return { name: account?.name || account?.username || uniqueId, email: account?.username ?? '' }
    } catch (error) {
      throw ended.aborted ? failureOf('m365_delai') : error
    } finally {
      clearTimeout(timer)
      ended.removeEventListener('abort', giveUp)
    }
  }

  disconnect(): void {
    this.signingIn?.abort()
    this.current = null
    base().putSecret(SECRET_CACHE, null)
  }

  private async signedIn(): Promise<{ client: PublicClientApplication; account: AccountInfo } | null> {
    // The library is slow to load, and most starts have no use for it.
    if (!this.clientId || !base().getSecret(SECRET_CACHE)) return null
    if (!this.current) {
      const made = await this.newClient()
      this.current ??= made
    }
    const client = this.current
    const [account] = await client.getTokenCache().getAllAccounts()
    if (client !== this.current) return this.signedIn()
    return account ? { client, account } : null
  }

  private async newClient(signal?: AbortSignal): Promise<PublicClientApplication> {
    const { PublicClientApplication } = await import('@azure/msal-node')
    const client: PublicClientApplication = new PublicClientApplication({
      auth: { clientId: this.clientId, authority: AUTHORITY },
      system: { networkClient: networkClient(signal) },
      cache: {
        cachePlugin: {
          beforeCacheAccess: async ({ tokenCache }) => {
            const stored = client === this.current && base().getSecret(SECRET_CACHE)
            if (stored) tokenCache.deserialize(stored)
          },
          afterCacheAccess: async ({ tokenCache, cacheHasChanged }) => {
            if (cacheHasChanged && client === this.current) base().putSecret(SECRET_CACHE, tokenCache.serialize())
          },
        },
      },
    })
    return client
  }
}

function shown({ name, username }: AccountInfo): MailAccount {
  return { name: name || username, email: username }
}

/** The library's own requests have no time limit, and know no proxy. */
function networkClient(ended?: AbortSignal): INetworkModule {
  async function ask<Body>(method: string, address: string, options: NetworkRequestOptions = {}) {
    const signal = AbortSignal.any([AbortSignal.timeout(TOKEN_TIMEOUT_MS), ...(ended ? [ended] : [])])
    try {
      const answer = await exchange(address, { method, headers: options.headers, body: options.body, signal })
      const body = JSON.parse((await answer.bytes()).toString()) as Body
      return { status: answer.status, headers: answer.headers as Record<string, string>, body }
    } catch (error) {
      if (signal.aborted) refuse('m365_delai')
      // A proxy's own page, for instance.
      throw error instanceof SyntaxError ? new Error('fetch failed') : error
    }
  }
  return {
    sendGetRequestAsync: (address, options) => ask('GET', address, options),
    sendPostRequestAsync: (address, options) => ask('POST', address, options),
  }
}

/** The library waits for ever. A refusal, posted as the browser would, ends its wait and closes its port. */
async function answerInPlaceOfBrowser(signInPage: string): Promise<void> {
  const asked = new URL(signInPage).searchParams
  await exchange(asked.get('redirect_uri') ?? '', {
    method: 'POST',
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams({ error: 'access_denied', state: asked.get('state') ?? '' }).toString(),
    signal: AbortSignal.timeout(TOKEN_TIMEOUT_MS),
  }).then(
    (answer) => answer.discard(),
    // The browser's own answer came first.
    () => {},
  )
}

/** The library serves it without a content type. */
function page(title: string, text: string): string {
  return `<!doctype html><meta charset="utf-8"><html lang="${mainLanguage()}"><title>Quillbeam</title>
<body style="max-width:36em;margin:18vh auto;padding:0 1em;background:#fbfaf7;color:#1d232b;font:17px/1.6 Georgia,serif">
<h1 style="font-size:28px;font-weight:500;line-height:1.2">${title}</h1><p>${text}</p></body></html>`
}
