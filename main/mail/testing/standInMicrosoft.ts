/*
 * Plays the sign-in host and the Graph host with one HTTPS server that tells them apart by the
 * Host header. signIn stores a grant under a fresh code and posts that code to the application's
 * callback; the application then trades it at token for an access and a refresh token. The access
 * token is added to the mailbox, which accepts Graph requests from then on, and the refresh token
 * becomes a grant of its own for the next renewal.
 */
import { createHash, randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { makeCertificate } from '../../models/testing/certificate.ts'
import { Mailbox, OWNER } from './standInMailbox.ts'

export const CLIENT_ID = '00000000-0000-4000-8000-00000000c1e7'
const TENANT = '00000000-0000-4000-8000-0000000000aa'
/**
 * The first is the sign-in host, by position. Both names go into the certificate.
 */
const HOSTS = ['login.microsoftonline.com', 'graph.microsoft.com']

type Person = typeof OWNER
const base64 = (value: object): string => Buffer.from(JSON.stringify(value)).toString('base64url')

/** Microsoft's identity platform and Graph under their real names, on one port of this machine. */
export class Microsoft {
  readonly mailbox = new Mailbox('https://graph.microsoft.com/v1.0')
  /** Every token that was given out. */
  readonly secrets: string[] = []
  /** The library renews a token that has less than five minutes left. */
  expiresIn = 3600
  /** A renewal waits for it. */
  renewing: () => unknown = () => {}
  revoked = false
  /**
   * The fields are set up in this order for a reason: the certificate is made in this folder, and
   * the server needs the certificate.
   */
  private readonly folder = mkdtempSync(join(tmpdir(), 'quillbeam-microsoft-'))
  readonly certificate = makeCertificate(this.folder, HOSTS)
  private readonly grants = new Map<string, { person: Person; challenge?: string | null }>()
  private readonly server = createServer(this.certificate, (request, response) => {
    // The comparison is exact, so any other Host, even the first one with a port added, goes to
    // the mailbox.
    void (request.headers.host === HOSTS[0] ? this.token(request, response) : this.mailbox.serve(request, response))
  })

  static async start(): Promise<Microsoft> {
    const microsoft = new Microsoft()
    await once(microsoft.server.listen(0, '127.0.0.1'), 'listening')
    return microsoft
  }

  get port(): number {
    return (this.server.address() as AddressInfo).port
  }

  stop(): void {
    this.server.close().closeAllConnections()
    rmSync(this.folder, { recursive: true, force: true })
  }

  /** What the user's browser does on the sign-in page. Answers the page that it is shown in the end. */
  async signIn(address: string, person = OWNER): Promise<string> {
    const asked = new URL(address).searchParams
    const code = randomUUID()
    // The challenge is kept so that token can match it with the verifier that comes along with the
    // code.
    this.grants.set(code, { person, challenge: asked.get('code_challenge') })
    const body = new URLSearchParams({ code, state: asked.get('state') ?? '' })
    // Goes to the IPv4 loopback address, whatever localhost resolves to on the machine.
    const callback = asked.get('redirect_uri')!.replace('localhost', '127.0.0.1')
    return (await fetch(callback, { method: 'POST', body })).text()
  }

  private async token(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const form = new URLSearchParams(await text(request))
    const isRenewal = form.get('grant_type') === 'refresh_token'
    const grant = this.grants.get(form.get(isRenewal ? 'refresh_token' : 'code') ?? '')
    const proof = createHash('sha256').update(form.get('code_verifier') ?? '')
    // For a code, the SHA-256 of the verifier in base64url has to equal the stored challenge. For
    // a renewal, revoked is read before the wait below, so changing it during that wait affects
    // only later renewals.
    const isProved = isRenewal ? !this.revoked : proof.digest('base64url') === grant?.challenge
    if (isRenewal) await this.renewing()
    if (!grant || !isProved || form.get('client_id') !== CLIENT_ID) {
      return void response
        .writeHead(400)
        .end(JSON.stringify({ error: 'invalid_grant', error_description: 'AADSTS70000' }))
    }
    const [access_token, refresh_token] = [`access-${randomUUID()}`, `refresh-${randomUUID()}`]
    this.secrets.push(access_token, refresh_token)
    // Has to happen before the answer goes out, as the client may use the token at once.
    this.mailbox.tokens.add(access_token)
    this.grants.set(refresh_token, { person: grant.person })
    const { name, email } = grant.person
    // Derived from the address, so a person keeps the same account id at each sign-in and renewal.
    const oid = createHash('md5').update(email).digest('hex')
    // The token is unsigned: nothing follows its last dot.
    const id_token = `${base64({ alg: 'none' })}.${base64({ aud: CLIENT_ID, oid, tid: TENANT, name, preferred_username: email })}.`
    const client_info = base64({ uid: oid, utid: TENANT })
    const answer = { token_type: 'Bearer', scope: form.get('scope'), expires_in: this.expiresIn }
    response.end(JSON.stringify({ ...answer, access_token, refresh_token, id_token, client_info }))
  }
}
