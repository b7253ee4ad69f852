// Where a model works on what it is sent: on this machine, in the European Union as its provider declares, or unknown.

import type { Connection, Destination, Evidence } from './treatments.ts'

/** Where a local model server answers unless the user named another address. */
export const OLLAMA_BASE = 'http://127.0.0.1:11434'

/** What a route's evidence says, or this machine when it is a local server's own model. */
export function placeOf(
  evidence: Pick<Evidence, 'destination'>,
  connection: Pick<Connection, 'profile' | 'endpoint'>,
  requestedModel: string,
): Destination {
  const local =
    evidence.destination.kind === 'not-established' &&
    connection.profile.id === 'ollama' &&
    isLoopback(connection.endpoint, OLLAMA_BASE) &&
    !isCloudOllamaModel(requestedModel)
  return local ? { kind: 'this-device' } : evidence.destination
}

/** A local server hands such a model's work on to its provider's computers. */
export function isCloudOllamaModel(model: string): boolean {
  return /[-:]cloud$/i.test(model.trim())
}

/** Whether an address, or the fallback when there is none, leads to this machine. */
export function isLoopback(endpoint: string | undefined, fallback: string): boolean {
  const host = hostOf(endpoint?.trim() || fallback)
  if (host === 'localhost' || host.endsWith('.localhost') || host === '::1') return true
  // An address parser writes every IPv4 host as four decimal parts, and one mapped into IPv6 as two hexadecimal groups.
  const mapped = /^::ffff:([0-9a-f]{1,4}):[0-9a-f]{1,4}$/.exec(host)
  if (mapped) return Number.parseInt(mapped[1] ?? '', 16) >> 8 === 127
  return /^127\.\d{1,3}\.\d{1,3}\.\d{1,3}$/.test(host)
}

/** Null for a text that is no address. One may be typed without its "http://": "localhost:11434". */
export function addressOf(text: string): URL | null {
  const typed = text.trim()
  try {
    return new URL(typed.includes('://') ? typed : `http://${typed}`)
  } catch {
    return null
  }
}

function hostOf(address: string): string {
  return (addressOf(address)?.hostname ?? '').toLowerCase().replace(/^\[|\]$/g, '')
}
