import { isLoopback, OLLAMA_BASE } from './places.ts'
import { azureOrigin, claimsAzure, isAzureEndpoint, refuseEndpoint, withoutTrailingSlashes } from './endpoints.ts'
import type { ModelKind } from './providers.ts'
import { OLLAMA_PROFILE } from './profiles.ts'
import { refusal, type Refusal } from './routes.ts'

// The user pastes one thing, a key or the address of a model server. Whose it is gets decided here, before anything
// is sent: a key that went to the wrong provider would have been given away.

export interface Detection<Kind = ModelKind> {
  kind: Kind
  /** Absent for a model server. */
  key?: string
  /** For Azure and a model server. */
  endpoint?: string
}

export type Plan = { ok: true; detection: Detection } | Refusal

export interface Pasted {
  text: string
  endpoint?: string
  expectedProvider?: ModelKind
  localOnly?: boolean
}

/** In this order: the first two also begin as OpenAI's do. */
export const KEY_PREFIXES = { anthropic: 'sk-ant-', openrouter: 'sk-or-', openai: 'sk-', mistral: 'mstrl_' } as const

export function planConnection({ text, endpoint = '', expectedProvider, localOnly = false }: Pasted): Plan {
  if (localOnly && (expectedProvider ?? 'ollama') !== 'ollama') return refusal('traitement_local_uniquement')
  if ((claimsAzure(endpoint) || expectedProvider === 'azure') && !isAzureEndpoint(endpoint)) {
    return refusal('point_de_terminaison_invalide')
  }
  const plan = recognise(text, endpoint, expectedProvider)
  if (!plan.ok) return plan
  const { kind, key, endpoint: address } = plan.detection
  if (key !== undefined && !isWellFormedKey(key)) return refusal('fournisseur_inconnu')
  if (localOnly && !(kind === 'ollama' && isLoopback(address, OLLAMA_BASE))) {
    return refusal('traitement_local_uniquement')
  }
  const refused = kind === 'ollama' && refuseEndpoint(OLLAMA_PROFILE, address)
  return refused ? refusal(refused) : plan
}

export function detectByShape(pasted: string, endpoint = ''): Detection | Detection<'unknown'> {
  const text = pasted.trim()
  if (/^https?:\/\//i.test(text)) {
    return claimsAzure(text) ? { kind: 'unknown' } : { kind: 'ollama', endpoint: withoutTrailingSlashes(text) }
  }
  for (const [kind, prefix] of Object.entries(KEY_PREFIXES) as [ModelKind, string][]) {
    if (text.toLowerCase().startsWith(prefix)) return { kind, key: text }
  }
  if (isAzureEndpoint(endpoint)) return { kind: 'azure', key: text, endpoint: azureOrigin(endpoint) }
  return isAmbiguousKey(text) ? { kind: 'mistral', key: text } : { kind: 'unknown' }
}

/** Takes a text of no known shape for a key of the provider that the user named. */
export function claim(provider: ModelKind, pasted: string, endpoint = ''): Plan {
  const key = pasted.trim()
  const looksLikeKey = key.length >= 16 && isWellFormedKey(key) && !/^[a-z][a-z\d+.-]*:\/\//i.test(key)
  if (provider === 'ollama' || !looksLikeKey) return refusal('fournisseur_inconnu')
  const detection = { kind: provider, key }
  return { ok: true, detection: provider === 'azure' ? { ...detection, endpoint: azureOrigin(endpoint) } : detection }
}

/** Mistral's older keys and some of Azure's look alike. */
export function isAmbiguousKey(text: string): boolean {
  return /^[a-z\d]{32}$/i.test(text.trim())
}

/** The longer keys of Azure look like nobody else's. They say as little as the others of their resource. */
export function isAzureKey(text: string): boolean {
  return /^[a-z\d]{84}$/i.test(text.trim())
}

/** Visible ASCII only: a blank, a line break or an invisible character came with the copying, and fits no header. */
export function isWellFormedKey(key: string): boolean {
  return /^[!-~]+$/.test(key)
}

function recognise(text: string, endpoint: string, expected: ModelKind | undefined): Plan {
  const detection = detectByShape(text, endpoint)
  if (detection.kind === 'unknown') return expected ? claim(expected, text, endpoint) : refusal('fournisseur_inconnu')
  if (expected && detection.kind !== expected) return refusal('fournisseur_incoherent')
  if (!expected && isAmbiguousKey(text) && !isAzureEndpoint(endpoint)) return refusal('fournisseur_ambigu')
  return { ok: true, detection }
}
