import { failureText } from '../store/bridge.ts'

const STATUS = /model_upstream_(\d+)/

/** The first that fits gives the class: a provider's own code wins over its status. */
const CLASSES = [
  ['not-authorized', /traitement_(non_active|non_configure|eteint|local_uniquement)|cle_absente|cle_illisible/],
  ['authorization-changed', /autorisation_perimee|connexion_absente|profil_inconnu/],
  ['redirect-refused', /redirection_refusee/],
  [
    'not-the-model',
    /chemin_non_autorise|(fichier|audio)_trop_lourd|audio_(conversion_impossible|format_invalide)|transcription_non_configuree|\benoent\b/,
  ],
  ['spend-limit', /spend_limit|hard_limit_reached/],
  ['quota-insufficient', /insufficient_quota/],
  ['credit-exhausted', /credit_balance_exhausted/],
  ['rate-limited', /rate_limit_exceeded/],
  ['access-denied', /invalid_api_key|cle_refusee|model_upstream_40[13]/],
  ['payment-required', /model_upstream_402/],
  ['too-many-or-quota', /model_upstream_429/],
  ['service-timeout', /model_upstream_408/],
  ['service-error', /model_upstream_[5-9]\d\d/],
  ['unreachable', /econnrefused|enotfound|eai_again|enetunreach|ehostunreach/],
  ['no-answer', /abort|timeout|etimedout/],
  ['budget-exceeded', /model_truncated|model_budget_exceeded/],
  ['unusable-answer', /extraction_unrepairable|model_empty_response|reponse_inattendue/],
  ['insecure-endpoint', /point_de_terminaison_non_chiffre/],
  ['refused-unexplained', STATUS],
] as const

export type FailureClass = (typeof CLASSES)[number][0] | 'unknown'

/** Stopped on this machine: no provider's status belongs to them. */
const OURS: FailureClass[] = ['not-authorized', 'authorization-changed', 'not-the-model']

export function classifyFailure(error: unknown): { kind: FailureClass; status?: number } {
  const text = failureText(error).toLowerCase()
  const kind = CLASSES.find(([, pattern]) => pattern.test(text))?.[0] ?? 'unknown'
  const status = OURS.includes(kind) ? undefined : STATUS.exec(text)?.[1]
  return { kind, ...(status && { status: Number(status) }) }
}
