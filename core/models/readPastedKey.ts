import { isLoopback, OLLAMA_BASE } from './modelsOnThisMachine.ts'
import { claimsAzure, isAzureEndpoint, refuseEndpoint, serverBase } from './acceptedModelAddresses.ts'
import type { ModelKind } from './providers.ts'
import { OLLAMA_PROFILE } from './providerProfiles.ts'
import { refusal, type Refusal } from './routeTreatments.ts'

// The user pastes one thing, a key or the address of a model server. Whose it is gets decided here, before anything
// is sent: a key that went to the wrong provider would have been given away.

export interface Detection<Kind = ModelKind> {
  kind: Kind
  /** Absent for a model server. */
  key?: string
  /** For Azure and a model server. */
  endpoint?: string
}

type Plan = { ok: true; detection: Detection } | Refusal

export interface Pasted {
  text: string
  endpoint?: string
  expectedProvider?: ModelKind
  localOnly?: boolean
}

/** In this order: the first two also begin as OpenAI's do. */
const KEY_PREFIXES = { anthropic: 'sk-ant-', openrouter: 'sk-or-', openai: 'sk-', mistral: 'mstrl_' } as const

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
  if (isServerAddress(pasted)) {
    return claimsAzure(pasted) ? { kind: 'unknown' } : { kind: 'ollama', endpoint: serverBase('ollama', pasted) }
  }
  const key = keyIn(pasted)
  for (const [kind, prefix] of Object.entries(KEY_PREFIXES) as [ModelKind, string][]) {
    if (key.toLowerCase().startsWith(prefix)) return { kind, key }
  }
  if (isAzureEndpoint(endpoint)) return { kind: 'azure', key, endpoint: serverBase('azure', endpoint) }
  return isAmbiguousKey(key) ? { kind: 'mistral', key } : { kind: 'unknown' }
}

/** Takes a text of no known shape for a key of the provider that the user named. */
function claim(provider: ModelKind, pasted: string, endpoint = ''): Plan {
  const key = keyIn(pasted)
  const canBeTheirs = key.length >= 16 && isWellFormedKey(key) && !/^[a-z][a-z\d+.-]*:\/\//i.test(key)
  if (provider === 'ollama' || !canBeTheirs) return refusal('fournisseur_inconnu')
  const detection = { kind: provider, key }
  return {
    ok: true,
    detection: provider === 'azure' ? { ...detection, endpoint: serverBase('azure', endpoint) } : detection,
  }
}

/** A pasted text that is a model server's address and no key: "http://…", "localhost", "192.168.1.20:11434/v1". */
export function isServerAddress(pasted: string): boolean {
  return /^(?:https?:\/\/|(?:localhost|[\w.-]+:\d+)(?:\/|$))/i.test(pasted.trim())
}

/** A key without what came with the copying: line breaks, quotation marks, the "Bearer" of an example. */
export function keyIn(pasted: string): string {
  return pasted
    .replace(/["'`«»“”‘’]/g, '')
    .trim()
    .replace(/^(?:authorization:\s*)?bearer\s/i, '')
    .replace(/\s/g, '')
}

/** Mistral's older keys and some of Azure's look alike. */
export function isAmbiguousKey(text: string): boolean {
  return /^[a-z\d]{32}$/i.test(keyIn(text))
}

/** The longer keys of Azure look like nobody else's. They say as little as the others of their resource. */
export function isAzureKey(text: string): boolean {
  return /^[a-z\d]{84}$/i.test(keyIn(text))
}

/** Visible ASCII only: an accent or an invisible character came with the copying, and fits no header. */
export function isWellFormedKey(key: string): boolean {
  return /^[!-~]+$/.test(key)
}

/** Tells a key from what else gets pasted by mistake: a password, an e-mail address, a sentence, a link. */
export function looksLikeKey(pasted: string): boolean {
  const parts = pasted.trim().split(/\s+/)
  // A key may have been cut where a line ended.
  const isKeyLong = parts.length <= 4 && parts.some(({ length }) => length >= 16)
  return isKeyLong && !/@|^\s*[a-z][a-z\d+.-]*:\/\//i.test(pasted)
}

function recognise(text: string, endpoint: string, expected: ModelKind | undefined): Plan {
  const detection = detectByShape(text, endpoint)
  if (detection.kind === 'unknown') return expected ? claim(expected, text, endpoint) : refusal('fournisseur_inconnu')
  if (expected && detection.kind !== expected) return refusal('fournisseur_incoherent')
  if (!expected && isAmbiguousKey(text) && !isAzureEndpoint(endpoint)) return refusal('fournisseur_ambigu')
  return { ok: true, detection }
}
