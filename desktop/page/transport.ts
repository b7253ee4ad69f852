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

/**
 * The socket opens at once in the main frame, in other frames only with the first parcel they
 * post. Each request has a number under which `waiting` keeps its promise until an answer, a
 * refusal or the socket's end settles it.
 */
export function connectPage(packer: Packer, platform: string, vouchName: string, bridgePath: string): Transport {
  const page = globalThis as unknown as Record<string, unknown>
  const vouch = page[vouchName] as (word: string) => void
  delete page[vouchName]

  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  const listeners = new Map<string, Set<(payload: unknown) => void>>()
  const paths = new WeakMap<object, string>()
  const mainFrame = window === window.top
  let lastId = 0
  let socket: WebSocket | null = null
  let unsent: Uint8Array<ArrayBuffer>[] = []
  /** What came before the page's own scripts could listen. */
  let early: { channel: string; payload: unknown }[] = []
  addEventListener('load', () => (early = []))

  function post(parcel: unknown[]): void {
    const bytes = packer.pack(parcel)
    if (!socket) open()
    // `open` sets `socket` at once, but it is still connecting: the first parcel goes to `unsent`,
    // and `onopen` sends that queue in order.
    if (socket?.readyState === WebSocket.OPEN) socket.send(bytes)
    else unsent.push(bytes)
  }

  function open(): void {
    const word = crypto.randomUUID()
    // The word is told before the socket carries it in its address, as the bridge refuses a word
    // that no frame has told.
    vouch(word)
    const opened = new WebSocket(`ws://${location.host}${bridgePath}?${word}`)
    // Binary data arrives as a Blob by default, whose bytes `new Uint8Array` would not read.
    opened.binaryType = 'arraybuffer'
    opened.onopen = () => {
      for (const bytes of unsent) opened.send(bytes)
      unsent = []
    }
    opened.onmessage = (event) => receive(packer.unpack(new Uint8Array(event.data as ArrayBuffer)) as unknown[])
    opened.onclose = () => {
      for (const { reject } of waiting.values()) reject(new Error('bridge_closed'))
      waiting.clear()
    }
    socket = opened
  }

  function receive([kind, first, second]: unknown[]): void {
    if (kind === 'message') {
      const channel = first as string
      // A copy, so that a listener which is added or removed during delivery does not change this
      // round.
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
      // Once `onclose` has emptied `waiting`, nothing would settle a new entry, so a closing or
      // closed socket (states 2 and 3, above `OPEN` at 1) refuses at once.
      if (socket && socket.readyState > WebSocket.OPEN) return Promise.reject(new Error('bridge_closed'))
      const id = ++lastId
      return new Promise((resolve, reject) => {
        waiting.set(id, { resolve, reject })
        post(['request', id, channel, args])
      })
    },
    send: (channel, payload) => post(['message', channel, payload]),
    listen(channel, listener) {
      // A wrapper for each call: the same function subscribed twice is two entries in the set, and
      // each returned function removes its own.
      const own = (payload: unknown) => listener(payload)
      const all = listeners.get(channel) ?? new Set()
      listeners.set(channel, all.add(own))
      const waited = early.filter((message) => message.channel === channel)
      early = early.filter((message) => message.channel !== channel)
      // Early messages go to the first one that listens on the channel, and in a microtask, so
      // that `listen` has returned before the listener is called.
      for (const { payload } of waited) queueMicrotask(() => own(payload))
      return () => void all.delete(own)
    },
    filePath: (file) => (typeof file === 'object' && file && paths.get(file)) || '',
    know: (files, found) => files.forEach((file, index) => paths.set(file, found[index] ?? '')),
  }
  if (mainFrame) open()
  return transport
}
