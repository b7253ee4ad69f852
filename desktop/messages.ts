import { readFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { createRequire } from 'node:module'
import type { Duplex } from 'node:stream'
import { Packr } from 'msgpackr'
import { type WebSocket, WebSocketServer } from 'ws'
import { BRIDGE_PATH } from './server.ts'
import type { Off, Sender } from './shell.ts'

// Requests and messages between the pages and the main part. Sets, `undefined` and byte arrays arrive as they were.

/** What travels, in both directions: the kind comes first. */
export type Parcel =
  | ['request', id: number, channel: string, args: unknown[]]
  | ['answer', id: number, value: unknown]
  | ['refusal', id: number, message: string]
  | ['message', channel: string, payload: unknown]

/** The road to one frame of a page. */
export interface Line {
  send(channel: string, payload?: unknown): void
  close(): void
}

type Handler = (from: Sender, ...args: unknown[]) => unknown
type Listener = (from: Sender, payload: unknown) => void

export const packer = new Packr({ structuredClone: true })

/** The same packer for the page, as the text of a script. */
export const packerScript = readFileSync(
  createRequire(import.meta.url)
    .resolve('msgpackr')
    .replace(/[^\\/]+$/, 'index-no-eval.min.js'),
  'utf8',
)

export class Switchboard {
  private handlers = new Map<string, Handler>()
  private listeners = new Map<string, Set<Listener>>()
  private words = new Map<string, (from: Sender) => void>()
  private sockets = new WebSocketServer({
    noServer: true,
    maxPayload: 2 ** 31 - 1,
    perMessageDeflate: false,
  })
  private connected: (from: Sender, line: Line) => void

  constructor(connected: (from: Sender, line: Line) => void) {
    this.connected = connected
  }

  answer(channel: string, handler: Handler): Off {
    if (this.handlers.has(channel)) throw new Error(`"${channel}" is answered already`)
    this.handlers.set(channel, handler)
    return () => {
      if (this.handlers.get(channel) === handler) this.handlers.delete(channel)
    }
  }

  listen(channel: string, listener: Listener): Off {
    const listeners = this.listeners.get(channel) ?? new Set()
    this.listeners.set(channel, listeners.add(listener))
    return () => void listeners.delete(listener)
  }

  /**
   * A frame tells a random word to the browser, which names the frame to us, and opens its socket with the same word.
   * No other program on the machine, and no other page, can know such a word.
   */
  vouch(word: string, from: Sender): void {
    const waiting = this.words.get(word)
    this.words.set(word, () => {})
    if (waiting) waiting(from)
    else this.vouched.set(word, from)
  }
  private vouched = new Map<string, Sender>()

  async open(incoming: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
    const word = (incoming.url ?? '').slice(BRIDGE_PATH.length + 1)
    const from = await this.senderOf(word)
    if (!from) return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    this.sockets.handleUpgrade(incoming, socket, head, (accepted) => this.serve(accepted, from))
  }

  /** The word may arrive a moment after the socket: they travel on different roads. */
  private async senderOf(word: string): Promise<Sender | null> {
    const known = this.vouched.get(word)
    if (known) {
      this.vouched.delete(word)
      return known
    }
    if (this.words.has(word)) return null
    return new Promise((resolve) => {
      const timer = setTimeout(() => {
        this.words.delete(word)
        resolve(null)
      }, 3000)
      this.words.set(word, (from) => {
        clearTimeout(timer)
        resolve(from)
      })
    })
  }

  private serve(socket: WebSocket, from: Sender): void {
    const post = (parcel: Parcel) => {
      if (socket.readyState === socket.OPEN) socket.send(packer.pack(parcel))
    }
    socket.on('error', () => socket.terminate())
    socket.on('message', (data: Buffer) => {
      const parcel = packer.unpack(data) as Parcel
      if (parcel[0] === 'request') void this.handle(from, parcel[1], parcel[2], parcel[3], post)
      else if (parcel[0] === 'message') this.spread(from, parcel[1], parcel[2])
    })
    this.connected(from, {
      send: (channel, payload) => post(['message', channel, payload]),
      close: () => socket.close(),
    })
  }

  private async handle(from: Sender, id: number, channel: string, args: unknown[], post: (parcel: Parcel) => void) {
    try {
      const handler = this.handlers.get(channel)
      if (!handler) throw new Error(`nothing answers "${channel}"`)
      post(['answer', id, await handler(from, ...args)])
    } catch (error) {
      post(['refusal', id, error instanceof Error ? error.message : String(error)])
    }
  }

  private spread(from: Sender, channel: string, payload: unknown): void {
    for (const listener of [...(this.listeners.get(channel) ?? [])]) listener(from, payload)
  }
}
