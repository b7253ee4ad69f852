/*
 * Plays the bridge's retries under faked time against a socket that keeps closing, then lets one
 * answer, to show that a failed request leaves only an empty parcel behind.
 */
import { Packr } from 'msgpackr'
import { afterEach, expect, test, vi } from 'vitest'
import { connectPage } from './connectPage.ts'

// What a minute without the main part does. All that is shorter is played in the real browser, in ../desktop.test.ts.

class Socket {
  static readonly OPEN = 1
  static last: Socket
  readonly readyState = Socket.OPEN
  readonly sent: Uint8Array[] = []
  onmessage!: (event: { data: ArrayBuffer }) => void
  onclose!: () => void
  constructor() {
    Socket.last = this
  }
  send(bytes: Uint8Array): void {
    this.sent.push(bytes)
  }
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a request fails when the road stays closed for a minute, and is not carried out once it opens', async () => {
  vi.useFakeTimers()
  // This window has no top, so connectPage takes it for an inner frame and opens no socket before
  // the first request.
  const page = { WebSocket: Socket, location: {}, vouch() {}, addEventListener() {}, window: {} }
  for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value)
  const packer = new Packr({ structuredClone: true })
  const road = connectPage(packer as Parameters<typeof connectPage>[0], 'linux', 'vouch', '/bridge')
  const failed = vi.fn()
  road.request('sendMail').catch(failed)
  const stayClosed = async (seconds: number) => {
    for (const end = Date.now() + seconds * 1000; Date.now() < end;) {
      Socket.last.onclose()
      await vi.advanceTimersToNextTimerAsync()
    }
  }
  // Giving up comes at the seventieth close, after 59.5 seconds: 10.5 for the first twenty waits
  // and 49 for the next forty-nine.
  await stayClosed(50)
  expect(failed).not.toHaveBeenCalled()
  await stayClosed(20)
  expect(failed).toHaveBeenCalledWith(new Error('bridge_closed'))

  void road.request('listSites')
  // A bare head that confirms nothing, so both parcels are sent, the emptied one first to keep the
  // count.
  Socket.last.onmessage({ data: new ArrayBuffer(8) })
  const parcels = Socket.last.sent.map((bytes) => packer.unpack(bytes.subarray(8)))
  expect(parcels).toEqual([[], ['request', 2, 'listSites', []]])
})
