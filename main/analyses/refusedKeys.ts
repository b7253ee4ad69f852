import type { Treatment } from '../../core/models/routing.ts'
import type { ModelConfig } from '../models/transport.ts'

// A provider that refuses a key, or has no credit left on it, will say so for each of the thousands of files that wait.
// They fail without asking it, and are still owed at the next pass.

/** Nobody waits for these. What the user asks for is always tried. */
const IN_THE_BACKGROUND: readonly Treatment[] = ['commitment_extraction', 'document_reading']

/** Not every 403 or 429: those may be about one file's content, or about one moment. */
const KEY_REFUSED =
  /^model_upstream_(?:401|402|\d+:(?:insufficient_quota|credit_balance_exhausted|billing_hard_limit_reached))/

const PAUSE_MS = 60_000

const refusals = new Map<Treatment, { config: string; code: string; until: number }>()

export function noteFailure(treatment: Treatment, config: ModelConfig, code: string, now = Date.now()): void {
  if (!IN_THE_BACKGROUND.includes(treatment) || !KEY_REFUSED.test(code)) return
  refusals.set(treatment, { config: JSON.stringify(config), code, until: now + PAUSE_MS })
}

/** What the provider has just answered to this very key and model. */
export function recentRefusal(treatment: Treatment, config: ModelConfig, now = Date.now()): string | undefined {
  const refusal = refusals.get(treatment)
  return refusal && now < refusal.until && refusal.config === JSON.stringify(config) ? refusal.code : undefined
}
