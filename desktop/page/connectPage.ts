// The page's end of the bridge. The functions of this folder reach the page as text, before its first script: each uses
// nothing but its arguments and what every page has.

/** What the script that builds the page's bridge object is given. */
export interface Transport {
  platform: string
  mainFrame: boolean
  request(channel: string, ...args: unknown[]): Promise<unknown>
  send(channel: string, payload?: unknown): void
  listen(channel: string, listener: (payload: unknown) => void): () => void
  /** The path on the disk of a dropped or chosen file; empty for any other. */
  filePath(file: unknown): string
  know(files: File[], paths: string[]): void
}

interface Packer {
  pack(value: unknown): Uint8Array<ArrayBuffer>
  unpack(bytes: Uint8Array): unknown
}

export function connectPage(packer: Packer, platform: string, vouchName: string, bridgePath: string): Transport {
  const page = globalThis as unknown as Record<string, unknown>
  const vouch = page[vouchName] as (word: string) => void
  delete page[vouchName]

  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  const listeners = new Map<string, Set<(payload: unknown) => void>>()
  const paths = new WeakMap<object, string>()
  const mainFrame = window === window.top
  let lastId = 0
  // How parcels are counted, and sent again over a new socket, is told in ../pageSocket.ts.
  const HEAD = 8
  const line = crypto.randomUUID()
  let started = false
  /** The socket, once the main part has said over it how far it has come. */
  let socket: WebSocket | null = null
  let received = 0
  let confirmed = 0
  let unconfirmed: Uint8Array<ArrayBuffer>[] = []
  /** About a minute of attempts. */
  const PATIENCE = 70
  /** What came before the page's own scripts could listen. */
  let early: { channel: string; payload: unknown }[] = []
  addEventListener('load', () => (early = []))

  function withHead(request: number, packed = new Uint8Array()): Uint8Array<ArrayBuffer> {
    const bytes = new Uint8Array(HEAD + packed.length)
    new Uint32Array(bytes.buffer, 0, 2).set([received, request])
    bytes.set(packed, HEAD)
    return bytes
  }

  function post(parcel: unknown[], request = 0): void {
    const bytes = withHead(request, packer.pack(parcel))
    unconfirmed.push(bytes)
    if (!started) open()
    if (socket?.readyState === WebSocket.OPEN) socket.send(bytes)
  }

  function open(failures = 0): void {
    started = true
    const word = crypto.randomUUID()
    vouch(word)
    const opened = new WebSocket(`ws://${location.host}${bridgePath}?word=${word}&line=${line}&taken=${received}`)
    opened.binaryType = 'arraybuffer'
    opened.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => {
      const [taken = 0, request = 0] = new Uint32Array(data, 0, 2)
      confirmed += unconfirmed.splice(0, taken - confirmed).length
      if (socket !== opened) for (const bytes of unconfirmed) opened.send(bytes)
      socket = opened
      if (data.byteLength === HEAD) return
      received++
      try {
        receive(unpack(new Uint8Array(data, HEAD), request))
      } finally {
        opened.send(withHead(0))
      }
    }
    opened.onclose = () => {
      const count = socket === opened ? 0 : failures + 1
      if (count >= PATIENCE) giveUp()
      setTimeout(() => open(count), Math.min(count * 50, 1000))
    }
  }

  function unpack(packed: Uint8Array, request: number): unknown[] {
    try {
      const [kind, first, second] = packer.unpack(packed) as unknown[]
      return [kind, first, second]
    } catch {
      return ['refusal', request, 'bridge_unreadable']
    }
  }

  /** What its caller has seen fail must not be carried out later. */
  function giveUp(): void {
    unconfirmed = unconfirmed.map(() => withHead(0, packer.pack([])))
    for (const { reject } of waiting.values()) reject(new Error('bridge_closed'))
    waiting.clear()
  }

  function receive([kind, first, second]: unknown[]): void {
    if (kind === 'message') {
      const channel = first as string
      const all = [...(listeners.get(channel) ?? [])]
      if (all.length === 0 && document.readyState !== 'complete') early.push({ channel, payload: second })
      for (const listener of all) listener(second)
      return
    }
    const call = waiting.get(first as number)
    waiting.delete(first as number)
    if (kind === 'answer') call?.resolve(second)
    else call?.reject(new Error(second as string))
  }

  const transport: Transport = {
    platform,
    mainFrame,
    request(channel, ...args) {
      const id = ++lastId
      return new Promise((resolve, reject) => {
        post(['request', id, channel, args], id)
        waiting.set(id, { resolve, reject })
      })
    },
    send: (channel, payload) => post(['message', channel, payload]),
    listen(channel, listener) {
      const own = (payload: unknown) => listener(payload)
      const all = listeners.get(channel) ?? new Set()
      listeners.set(channel, all.add(own))
      const waited = early.filter((message) => message.channel === channel)
      early = early.filter((message) => message.channel !== channel)
      for (const { payload } of waited) queueMicrotask(() => own(payload))
      return () => void all.delete(own)
    },
    filePath: (file) => (typeof file === 'object' && file && paths.get(file)) || '',
    know: (files, found) => files.forEach((file, index) => paths.set(file, found[index] ?? '')),
  }
  if (mainFrame) open()
  return transport
}
