import { readFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import { Line } from './pageSocket.ts'
import type { Switchboard } from './pageMessages.ts'
import { ORIGIN } from './serveWindow.ts'
import type { Sender } from './shell.ts'

// Where the pages' sockets come in. Sets, `undefined` and byte arrays arrive as they were.

/** The packer for the page, as the text of a script. */
export const packerScript = readFileSync(
  join(dirname(createRequire(import.meta.url).resolve('msgpackr')), 'index-no-eval.min.js'),
  'utf8',
)

/** A word reaches us a moment before or after its socket: they travel on different roads. */
const PATIENCE_MS = 3000

/**
 * A frame tells a random word to the browser, which names the frame to us, and opens its socket with the same word.
 * No other program on the machine, and no other page, can know such a word. Each new socket of a line is proved anew.
 */
export class Door {
  private words = new Map<string, PromiseWithResolvers<Sender | null>>()
  private lines = new Map<string, { from: Sender; line: Line }>()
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
    const asked = new URL(incoming.url ?? '', ORIGIN).searchParams
    const word = asked.get('word') ?? ''
    const sender = this.senderOf(word)
    const timer = setTimeout(() => sender.resolve(null), PATIENCE_MS)
    const from = await sender.promise
    clearTimeout(timer)
    // It opens once.
    this.words.delete(word)
    const name = asked.get('line') ?? ''
    const owner = this.lines.get(name)?.from ?? from
    if (!from || owner?.page !== from.page || owner.mainFrame !== from.mainFrame) {
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
      return
    }
    this.sockets.handleUpgrade(incoming, socket, head, (accepted) => {
      const line = this.lines.get(name)?.line ?? this.openLine(name, from)
      line.attach(accepted, Number(asked.get('taken')))
    })
  }

  private senderOf(word: string): PromiseWithResolvers<Sender | null> {
    const sender = this.words.get(word) ?? Promise.withResolvers()
    this.words.set(word, sender)
    return sender
  }

  /** A line lasts as long as the document that opened it. */
  private openLine(name: string, from: Sender): Line {
    const line: Line = new Line((parcel) => void this.switchboard.receive(from, parcel, (reply) => line.post(reply)))
    this.lines.set(name, { from, line })
    const offs = (['navigated', 'gone', 'destroyed'] as const).map((event) =>
      from.page.on(event, () => {
        for (const off of offs) off()
        this.lines.delete(name)
        line.end()
      }),
    )
    this.connected(from, line)
    return line
  }
}
