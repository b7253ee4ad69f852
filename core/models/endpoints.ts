import type { FailureCode } from '../failures.ts'
import { addressOf, isLoopback } from './places.ts'
import type { ModelKind } from './providers.ts'
import type { Profile } from './profiles.ts'

// The addresses that a user may give for a provider.

export const AZURE_HOSTS = ['.openai.azure.com', '.cognitiveservices.azure.com', '.services.ai.azure.com'] as const

export function isAzureEndpoint(endpoint: string | undefined): boolean {
  const address = plainAddress(endpoint)
  return address?.protocol === 'https:' && AZURE_HOSTS.some((suffix) => address.hostname.endsWith(suffix))
}

export function claimsAzure(text: string): boolean {
  return /azure/i.test(text)
}

/** Azure's portal shows a resource's address with one path or another, below which nothing answers us. */
export function azureOrigin(endpoint: string): string {
  return plainAddress(endpoint)?.origin ?? endpoint.trim()
}

export function withoutTrailingSlashes(endpoint: string): string {
  return endpoint.trim().replace(/\/+$/, '')
}

/** A key may travel over plain HTTP to this machine only. */
export function sendsKeyInClear(kind: ModelKind, endpoint: string): boolean {
  if (kind === 'ollama' || kind === 'openrouter') return false
  return addressOf(endpoint)?.protocol !== 'https:' && !isLoopback(endpoint, endpoint)
}

/** Why a profile cannot be reached at this address, or null when it can. */
export function refuseEndpoint(profile: Profile, endpoint = ''): FailureCode | null {
  const invalid = 'point_de_terminaison_invalide'
  if (profile.endpoint.mode === 'configured' && profile.endpoint.validation === 'azure') {
    return isAzureEndpoint(endpoint) ? null : invalid
  }
  if (!endpoint.trim()) return profile.endpoint.mode === 'fixed' ? null : invalid
  // Paths are appended to the address, so one with a query answers nowhere, and the query may hold a key.
  if (!plainAddress(endpoint) || /[?#]/.test(endpoint)) return invalid
  const exposesKey = profile.auth !== 'none' && sendsKeyInClear(profile.ref.id, endpoint.trim())
  return exposesKey ? 'point_de_terminaison_non_chiffre' : null
}

/** One key replaces another for the same provider and host; two servers are two connections. */
export function connectionIdFor(kind: string, endpoint = ''): string {
  return `acces:${kind}|${(addressOf(endpoint)?.host ?? endpoint.trim()).toLowerCase()}`
}

/** A web address that holds no user name and no password. */
function plainAddress(endpoint = ''): ReturnType<typeof addressOf> {
  const address = addressOf(endpoint)
  return address && /^https?:$/.test(address.protocol) && !address.username && !address.password ? address : null
}
