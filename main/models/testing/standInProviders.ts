import { createHash, randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import http, { type IncomingMessage, type ServerResponse } from 'node:http'
import https from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ModelKind } from '../../../core/models/providers.ts'
import { AZURE_ENDPOINT, KEYS, usualModels } from './testAccounts.ts'
import { mistralRefusal, type Obstacle, OBSTACLES } from './accountObstacles.ts'
import { readCall, type Call } from './calls.ts'
import { makeCertificate } from './certificate.ts'
import { chatReply, emptiestOf, HANG_UP, refusalBy, Reply, transcriptionReply } from './providerReplies.ts'
import { faultOf } from './providerRules.ts'

export { AZURE_ENDPOINT, type Call, HANG_UP, KEYS, Reply }

// One server that plays every provider under its real name, and a model server on this machine. It refuses what they
// refuse (providerRules.ts) before any script is asked.
//
//   providers.script = (call) => (call.name === 'Engagements' ? { commitments: [] } : undefined)
//   providers.script = () => new Reply(429, {}, { 'retry-after': '0.05' })       or HANG_UP
//   const held = providers.hold(); …; await held.arrived; …; held.release()
//   providers.obstacles.mistral = 'no pay-as-you-go'    what is wrong with the account (accountObstacles.ts)
//   providers.work()                                  the chats and recordings that it got, without connection tests

/**
 * Answers a call to a model, at once or later: a value or a text for a chat, a text or a whole body for a recording, or
 * a `Reply`. With nothing, the answer is the emptiest that the schema allows.
 */
export type Script = (call: Call) => unknown

export class Providers {
  /** Every request, the refused ones too. */
  readonly calls: Call[] = []
  /** Why requests were refused as malformed. */
  readonly faults: string[] = []
  readonly models = usualModels()
  /** The key that each provider accepts. */
  readonly keys: Record<string, string> = { ...KEYS }
  readonly obstacles: Partial<Record<ModelKind, Obstacle>> = {}
  /** Is not asked for connection tests. */
  script: Script = () => undefined
  /** Is asked first, for any request at all. */
  intercept: (call: Call) => Reply | void | Promise<Reply | void> = () => {}

  readonly #folder = mkdtempSync(join(tmpdir(), 'quillbeam-providers-'))
  readonly certificate = makeCertificate(this.#folder)
  readonly #cloud = https.createServer(this.certificate, (request, response) => void this.#serve(request, response))
  readonly #local = http.createServer((request, response) => void this.#serve(request, response))
  readonly #challenges = new Map<string, string>()
  readonly #holds = new Set<(call: Call) => Promise<void> | undefined>()

  static async start(): Promise<Providers> {
    const providers = new Providers()
    await Promise.all([providers.#cloud, providers.#local].map((one) => once(one.listen(0, '127.0.0.1'), 'listening')))
    return providers
  }

  /** Where the providers' names are to be led (detour.ts). */
  get port(): number {
    return (this.#cloud.address() as AddressInfo).port
  }

  /** The address of the model server. */
  get localAddress(): string {
    return `http://127.0.0.1:${(this.#local.address() as AddressInfo).port}`
  }

  /** The arguments of `connectModel` for a provider. */
  pasted(kind: ModelKind): [text: string, endpoint: string, expected: ModelKind] {
    return [kind === 'ollama' ? this.localAddress : this.keys[kind]!, kind === 'azure' ? AZURE_ENDPOINT : '', kind]
  }

  work(): Call[] {
    return this.calls.filter(isWork)
  }

  /** Keeps the answers to some calls back until they are released. */
  hold(which: (call: Call) => boolean = isWork): { arrived: Promise<Call>; release: () => void } {
    const [arrived, released] = [Promise.withResolvers<Call>(), Promise.withResolvers<void>()]
    this.#holds.add((call) => {
      if (!which(call)) return undefined
      arrived.resolve(call)
      return released.promise
    })
    return { arrived: arrived.promise, release: released.resolve }
  }

  /** The user agrees on the router's page, at the address that was opened: answers where the browser is sent next. */
  agree(opened: string): string {
    const asked = new URL(opened).searchParams
    const code = randomUUID()
    if (asked.get('code_challenge_method') === 'S256') this.#challenges.set(code, asked.get('code_challenge') ?? '')
    const callback = new URL(asked.get('callback_url') ?? '')
    callback.searchParams.set('code', code)
    return callback.href
  }

  stop(): void {
    for (const server of [this.#cloud, this.#local]) server.close().closeAllConnections()
    rmSync(this.#folder, { recursive: true, force: true })
  }

  async #serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const reply = await readCall(request)
      .then((call) => this.#answer(call))
      .catch((error) => {
        if (request.complete) this.faults.push(String(error))
        return new Reply(500)
      })
    if (reply === HANG_UP) return void response.destroy()
    const { status, headers, body } = reply
    response.writeHead(status, { 'content-type': 'application/json', ...headers })
    response.end(typeof body === 'string' ? body : JSON.stringify(body))
  }

  async #answer(call: Call): Promise<Reply> {
    this.calls.push(call)
    await Promise.all([...this.#holds].flatMap((hold) => hold(call) ?? []))
    const early = (await this.intercept(call)) ?? this.#refusal(call)
    if (early) return early
    if (call.service === 'models') return this.#list(call)
    if (call.service === 'exchange') return this.#exchange(call)
    if (call.service === 'credits') return new Reply(200, { data: { total_credits: 0, total_usage: 0 } })
    if (call.service === 'key') return new Reply(200, { data: { limit: 10, usage: 1.5, limit_remaining: 8.5 } })
    const scripted: unknown = isWork(call) ? await this.script(call) : undefined
    if (scripted instanceof Reply) return scripted
    if (call.service === 'decisions') return new Reply(200, { model: call.model, answers: scripted ?? {} })
    if (call.service === 'transcription') return transcriptionReply(call, scripted ?? 'La réunion est ouverte.')
    return chatReply(call, scripted ?? emptiestOf(call.schema))
  }

  #refusal(call: Call): Reply | undefined {
    const { provider, service, key, model } = call
    if (service === 'unknown') return refusalBy(call, 404, 'Not found')
    const isOpen =
      provider === 'ollama' || service === 'exchange' || (provider === 'openrouter' && service === 'models')
    if (!isOpen && key !== this.keys[provider]) return refusalBy(call, 401, `Incorrect key: ${key}`, 'invalid_api_key')
    const obstacle = this.obstacles[provider]
    const stopped = obstacle && OBSTACLES[obstacle](call)
    if (stopped) return stopped
    const listed = this.models[provider].find(({ id }) => id === model || id.replace(/-\d{8}$/, '') === model)
    if ((service === 'chat' || service === 'transcription') && (!listed || listed.shutdown_date || listed.withdrawn)) {
      if (provider === 'mistral') return mistralRefusal(400, 'invalid_model')
      return refusalBy(call, 404, `The model ${model} does not exist`, 'model_not_found')
    }
    if (listed?.tooLarge) {
      return refusalBy(call, 500, 'model requires more system memory (14.9 GiB) than is available (7.2 GiB)')
    }
    const isBlind = call.images.length > 0 && listed?.capabilities?.includes('vision') === false
    const fault = isBlind ? 'this model reads no images' : faultOf(call, listed?.model ?? model)
    if (!fault) return undefined
    this.faults.push(`${provider}: ${fault}`)
    return refusalBy(call, 400, fault)
  }

  #list({ provider, path }: Call): Reply {
    const all = this.models[provider]
    if (provider === 'ollama') return new Reply(200, { models: all.map(({ id, ...told }) => ({ name: id, ...told })) })
    if (provider !== 'openrouter') return new Reply(200, { data: all })
    return new Reply(200, { data: all.filter(({ id }) => id.includes('whisper') === path.endsWith('=transcription')) })
  }

  #exchange(call: Call): Reply {
    const { code, code_verifier = '', code_challenge_method } = call.body
    const challenge = createHash('sha256').update(code_verifier).digest('base64url')
    const isProved = code_challenge_method === 'S256' && this.#challenges.get(code) === challenge
    this.#challenges.delete(code)
    return isProved ? new Reply(200, { key: this.keys.openrouter }) : refusalBy(call, 403, 'Invalid code')
  }
}

function isWork({ service, text }: Call): boolean {
  return ['chat', 'transcription', 'decisions'].includes(service) && !text.endsWith('Réponds {"ok": true}.')
}
