/*
 * Routes the parcels that come from a page by their channel. A request goes to the one handler of
 * its channel, and its result or its error goes back through `reply` under the same id; a message
 * goes to every listener of its channel and gets no reply. Both registrations return a function
 * that undoes them.
 */
import type { Off, Sender } from './shell.ts'

/** What travels between a page and the main part, in both directions: the kind comes first. */
export type Parcel =
  | ['request', id: number, channel: string, args: unknown[]]
  | ['answer', id: number, value: unknown]
  | ['refusal', id: number, message: string]
  | ['message', channel: string, payload: unknown]

type Handler = (from: Sender, ...args: unknown[]) => unknown
type Listener = (from: Sender, payload: unknown) => void

/** Who answers which request, and who listens to which message. */
export class Switchboard {
  private handlers = new Map<string, Handler>()
  private listeners = new Map<string, Set<Listener>>()

  answer(channel: string, handler: Handler): Off {
    if (this.handlers.has(channel)) throw new Error(`"${channel}" is answered already`)
    this.handlers.set(channel, handler)
    return () => {
      // A call that comes late, after the channel was given to another handler, leaves that one in
      // place.
      if (this.handlers.get(channel) === handler) this.handlers.delete(channel)
    }
  }

  listen(channel: string, listener: Listener): Off {
    const listeners = this.listeners.get(channel) ?? new Set()
    this.listeners.set(channel, listeners.add(listener))
    return () => void listeners.delete(listener)
  }

  async receive(from: Sender, parcel: Parcel, reply: (parcel: Parcel) => void): Promise<void> {
    if (parcel[0] === 'message') {
      for (const listener of [...(this.listeners.get(parcel[1]) ?? [])]) listener(from, parcel[2])
    } else if (parcel[0] === 'request') {
      const [, id, channel, args] = parcel
      try {
        const handler = this.handlers.get(channel)
        if (!handler) throw new Error(`nothing answers "${channel}"`)
        // Awaited inside the `try`, so that a rejected promise, or a `reply` that throws, also
        // becomes a refusal.
        reply(['answer', id, await handler(from, ...args)])
      } catch (error) {
        reply(['refusal', id, error instanceof Error ? error.message : String(error)])
      }
    }
  }
}
