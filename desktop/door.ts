import { readFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import type { Duplex } from 'node:stream'
import { Packr } from 'msgpackr'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Parcel, Switchboard } from './messages.ts'
import { BRIDGE_PATH } from './server.ts'
import type { Sender } from './shell.ts'

// Where the pages' sockets come in. Sets, `undefined` and byte arrays arrive as they were.

const packer = new Packr({ structuredClone: true })

/** The same packer for the page, as the text of a script. */
export const packerScript = readFileSync(
  join(dirname(createRequire(import.meta.url).resolve('msgpackr')), 'index-no-eval.min.js'),
  'utf8',
)

/** The road to one frame of a page. */
export interface Line {
  send(channel: string, payload?: unknown): void
  taken(): Promise<void>
}

/** A word reaches us a moment before or after its socket: they travel on different roads. */
const PATIENCE_MS = 3000

/**
 * A frame tells a random word to the browser, which names the frame to us, and opens its socket with the same word.
 * No other program on the machine, and no other page, can know such a word.
 */
export class Door {
  private words = new Map<string, PromiseWithResolvers<Sender | null>>()
  private sockets = new WebSocketServer({ noServer: true, maxPayload: 2 ** 31 - 1, perMessageDeflate: false })
  private switchboard: Switchboard
  private connected: (from: Sender, line: Line) => void

  constructor(switchboard: Switchboard, connected: (from: Sender, line: Line) => void) {
    this.switchboard = switchboard
    this.connected = connected
  }

  vouch(word: string, from: Sender): void {
    this.senderOf(word).resolve(from)
  }

  async knock(incoming: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
    const word = (incoming.url ?? '').slice(BRIDGE_PATH.length + 1)
    const sender = this.senderOf(word)
    const timer = setTimeout(() => sender.resolve(null), PATIENCE_MS)
    const from = await sender.promise
    clearTimeout(timer)
    // It opens once.
    this.words.delete(word)
    if (from) this.sockets.handleUpgrade(incoming, socket, head, (accepted) => this.serve(accepted, from))
    else socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
  }

  private senderOf(word: string): PromiseWithResolvers<Sender | null> {
    const sender = this.words.get(word) ?? Promise.withResolvers()
    this.words.set(word, sender)
    return sender
  }

  private serve(socket: WebSocket, from: Sender): void {
    const post = (parcel: Parcel) => {
      if (socket.readyState === socket.OPEN) socket.send(packer.pack(parcel))
    }
    socket.on('error', () => socket.terminate())
    socket.on('message', (data: Buffer) => void this.switchboard.receive(from, packer.unpack(data), post))
    this.connected(from, {
      send: (channel, payload) => post(['message', channel, payload]),
      taken: () => taken(socket),
    })
  }
}

/** The browser answers a ping when the page has taken all that came before it. */
async function taken(socket: WebSocket): Promise<void> {
  if (socket.readyState !== socket.OPEN) return
  const { promise, resolve } = Promise.withResolvers<void>()
  socket.once('pong', resolve).once('close', resolve).ping()
  await promise
  socket.off('pong', resolve).off('close', resolve)
}
