import type { FailureCode } from '../failureCodes.ts'
import { addressOf, isLoopback } from './modelsOnThisMachine.ts'
import type { ModelKind } from './providers.ts'
import type { Profile } from './providerProfiles.ts'

// The addresses that a user may give for a provider.

const AZURE_HOSTS = ['.openai.azure.com', '.cognitiveservices.azure.com', '.services.ai.azure.com'] as const

// What a server's manual puts behind the address: the slashes of "http://" are none of it.
const KNOWN_ENDS = /(?<![:/])(?:\/+v1(?:\/chat\/completions)?)*\/*$/
const KNOWN_ENDS_OLLAMA = /(?<![:/])(?:\/+v1(?:\/chat\/completions)?|\/+api(?:\/chat)?)*\/*$/

/**
 * Where the paths of our requests begin, from an address as its server's manual gives it: without its scheme, or with a
 * path of the server's own at its end. Any other path stays, since a firm's gateway lives there.
 */
export function serverBase(kind: string, typed = ''): string {
  const text = typed.trim()
  if (!text) return ''
  const scheme = kind === 'ollama' || (kind !== 'azure' && isLoopback(text, text)) ? 'http' : 'https'
  const address = text.includes('://') ? text : `${scheme}://${text}`
  // Azure's portal shows a resource's address with one path or another, below which nothing answers us.
  if (kind === 'azure') return plainAddress(address)?.origin ?? address
  return address.replace(kind === 'ollama' ? KNOWN_ENDS_OLLAMA : KNOWN_ENDS, '')
}

export function isAzureEndpoint(endpoint: string | undefined): boolean {
  const address = plainAddress(serverBase('azure', endpoint))
  return address?.protocol === 'https:' && AZURE_HOSTS.some((suffix) => address.hostname.endsWith(suffix))
}

export function claimsAzure(text: string): boolean {
  return /azure/i.test(text)
}

/** A key may travel over plain HTTP to this machine only. */
export function sendsKeyInClear(kind: ModelKind, endpoint: string): boolean {
  if (kind === 'ollama' || kind === 'openrouter') return false
  return addressOf(endpoint)?.protocol !== 'https:' && !isLoopback(endpoint, endpoint)
}

/** Why a profile cannot be reached at this address, or null when it can. */
export function refuseEndpoint(profile: Profile, typed = ''): FailureCode | null {
  const invalid = 'point_de_terminaison_invalide'
  if (profile.endpoint.mode === 'configured' && profile.endpoint.validation === 'azure') {
    return isAzureEndpoint(typed) ? null : invalid
  }
  const endpoint = serverBase(profile.ref.id, typed)
  if (!endpoint) return profile.endpoint.mode === 'fixed' ? null : invalid
  // Paths are appended to the address, so one with a query answers nowhere, and the query may hold a key.
  if (!plainAddress(endpoint) || /[?#]/.test(endpoint)) return invalid
  const exposesKey = profile.auth !== 'none' && sendsKeyInClear(profile.ref.id, endpoint)
  return exposesKey ? 'point_de_terminaison_non_chiffre' : null
}

/** One key replaces another for the same provider and host; two servers are two connections. */
export function connectionIdFor(kind: string, endpoint?: string): string {
  return `acces:${seatOf(kind, endpoint)}`
}

/** Where a model is served: two models of one seat share their key. */
export function seatOf(kind: string, endpoint = ''): string {
  return `${kind}|${(addressOf(serverBase(kind, endpoint))?.host ?? endpoint.trim()).toLowerCase()}`
}

/** A web address that holds no user name and no password. */
function plainAddress(endpoint = ''): ReturnType<typeof addressOf> {
  const address = addressOf(endpoint)
  return address && /^https?:$/.test(address.protocol) && !address.username && !address.password ? address : null
}
