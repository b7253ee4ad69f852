import { Packr } from 'msgpackr'
import type { WebSocket } from 'ws'
import type { Parcel } from './pageMessages.ts'

// The road to one frame of a page. It outlasts its sockets, which the browser drops when the machine sleeps: both ends
// count the parcels that they took, keep their own until the other has counted them, and send the rest again.
//
// A parcel has two numbers before it: how many its sender has taken, and the request that it belongs to (0 for none), so
// that a parcel which cannot be unpacked leaves no caller waiting. The numbers alone are a receipt.

const packer = new Packr({ structuredClone: true })
const HEAD = 8

export class Line {
  private readonly receive: (parcel: Parcel) => void
  private socket: WebSocket | null = null
  private received = 0
  /** How many parcels the page has taken, and those that came after them. */
  private confirmed = 0
  private unconfirmed: Buffer[] = []
  private waiting: { count: number; resolve: () => void }[] = []
  private ended = false

  constructor(receive: (parcel: Parcel) => void) {
    this.receive = receive
  }

  /** Goes on over a new socket, behind the parcels that the page says it has. */
  attach(socket: WebSocket, taken: number): void {
    this.socket?.terminate()
    this.socket = socket
    socket.on('error', () => socket.terminate())
    socket.on('message', (data: Buffer) => socket === this.socket && this.take(data))
    this.confirm(taken)
    for (const bytes of [this.head(0), ...this.unconfirmed]) socket.send(bytes)
  }

  send(channel: string, payload?: unknown): void {
    this.post(['message', channel, payload])
  }

  post(parcel: Parcel): void {
    if (this.ended) return
    const bytes = Buffer.concat([this.head(parcel[0] === 'message' ? 0 : parcel[1]), packer.pack(parcel)])
    this.unconfirmed.push(bytes)
    if (this.socket && this.socket.readyState === this.socket.OPEN) this.socket.send(bytes)
  }

  /** Ends when the page has taken all that it was sent, or is no more. */
  async taken(): Promise<void> {
    if (this.unconfirmed.length === 0) return
    await new Promise<void>((resolve) =>
      this.waiting.push({ count: this.confirmed + this.unconfirmed.length, resolve }),
    )
  }

  end(): void {
    this.ended = true
    this.socket?.close()
    this.confirm(this.confirmed + this.unconfirmed.length)
  }

  private head(request: number): Buffer {
    return Buffer.from(Uint32Array.of(this.received, request).buffer)
  }

  private take(data: Buffer): void {
    if (data.length < HEAD) return
    this.confirm(data.readUInt32LE(0))
    if (data.length === HEAD) return
    this.received++
    const parcel = unpack(data.subarray(HEAD))
    const request = data.readUInt32LE(4)
    if (parcel) this.receive(parcel)
    else if (request) this.post(['refusal', request, 'requete_invalide'])
  }

  private confirm(count: number): void {
    if (!(count > this.confirmed)) return
    this.confirmed += this.unconfirmed.splice(0, count - this.confirmed).length
    for (const { resolve } of this.waiting.filter((wait) => wait.count <= this.confirmed)) resolve()
    this.waiting = this.waiting.filter((wait) => wait.count > this.confirmed)
  }
}

function unpack(bytes: Buffer): Parcel | null {
  try {
    const parcel: unknown = packer.unpack(bytes)
    return Array.isArray(parcel) ? (parcel as Parcel) : null
  } catch {
    return null
  }
}
