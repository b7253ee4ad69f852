/*
 * Sorts a failure of any shape into one named kind, with a status number where one belongs to it.
 * The error becomes text, and that text is tried against the app's own codes, then the
 * out-of-reach check, then the patterns for providers and the network. The first hit decides, and
 * text that fits none of them is 'unknown'.
 */
import { type FailureCode, forCode, statusIn } from '../../core/failureCodes.ts'
import { isOutOfReach } from '../../core/outOfReach.ts'
import { failureText } from '../store/bridge.ts'

/**
 * A code left out here is no type error; its text goes on to the later checks. The literal values
 * feed FailureKind.
 */
const OF_CODE = {
  traitement_non_active: 'not-authorized',
  traitement_non_configure: 'not-authorized',
  traitement_eteint: 'not-authorized',
  traitement_local_uniquement: 'not-authorized',
  cle_absente: 'not-authorized',
  cle_illisible: 'not-authorized',
  autorisation_perimee: 'authorization-changed',
  connexion_absente: 'authorization-changed',
  profil_inconnu: 'authorization-changed',
  redirection_refusee: 'redirect-refused',
  chemin_non_autorise: 'not-the-model',
  fichier_trop_lourd: 'not-the-model',
  audio_trop_lourd: 'not-the-model',
  audio_conversion_impossible: 'not-the-model',
  audio_format_invalide: 'not-the-model',
  transcription_non_configuree: 'not-the-model',
  cle_refusee: 'access-denied',
  model_timeout: 'no-answer',
  model_aborted: 'no-answer',
  model_truncated: 'budget-exceeded',
  model_budget_exceeded: 'budget-exceeded',
  extraction_unrepairable: 'unusable-answer',
  model_empty_response: 'unusable-answer',
  reponse_inattendue: 'unusable-answer',
  point_de_terminaison_non_chiffre: 'insecure-endpoint',
} as const satisfies Partial<Record<FailureCode, string>>

/** What a provider and the network say. The first that fits gives the kind: a provider's own code wins over its status. */
const FOREIGN = [
  ['spend-limit', /spend_limit|hard_limit_reached/],
  ['quota-insufficient', /insufficient_quota/],
  ['credit-exhausted', /credit_balance_exhausted|wallet_depleted/],
  ['rate-limited', /rate_limit_exceeded/],
  ['access-denied', /invalid_api_key|model_upstream_40[13]/],
  ['payment-required', /model_upstream_402/],
  ['too-many-or-quota', /model_upstream_429/],
  ['service-timeout', /model_upstream_408/],
  ['service-error', /model_upstream_[5-9]\d\d/],
  ['unreachable', /econnrefused|enotfound|eai_again|enetunreach|ehostunreach/],
  ['no-answer', /abort|timeout|etimedout/],
  ['refused-unexplained', /model_upstream_\d/],
] as const

export type FailureKind = (typeof OF_CODE)[keyof typeof OF_CODE] | (typeof FOREIGN)[number][0] | 'unknown'

/** Stopped on this machine: no provider's status belongs to them. */
const OURS: FailureKind[] = ['not-authorized', 'authorization-changed', 'not-the-model']

export function classifyFailure(error: unknown): { kind: FailureKind; status?: number } {
  const said = failureText(error)
  const text = said.toLowerCase()
  // The out-of-reach check gets the text in its own casing, while the patterns below are all lower
  // case and need the lowered one.
  const ours = forCode(OF_CODE, text) ?? (isOutOfReach(said) ? 'not-the-model' : undefined)
  // Order matters: "model_upstream_429 insufficient_quota" gives 'quota-insufficient', a bare
  // "model_upstream_429" gives 'too-many-or-quota', and "model_upstream_404" falls to the last
  // pattern, 'refused-unexplained'.
  const kind = ours ?? FOREIGN.find(([, pattern]) => pattern.test(text))?.[0] ?? 'unknown'
  const status = OURS.includes(kind) ? undefined : statusIn(text)
  // Without a status the key is absent, not undefined.
  return { kind, ...(status && { status: Number(status) }) }
}
