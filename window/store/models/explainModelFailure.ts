/*
 * Turns the error of a failed model call into one sentence of the interface language, and tells a
 * withdrawn treatment from a real failure. modelReason tries its tests from top to bottom and the
 * first match wins, so their order is part of the result. Both functions look codes up in the same
 * table.
 */
import { type FailureCode, forCode, statusIn } from '../../../core/failureCodes.ts'
import { failureText } from '../bridge.ts'
import { plainReason } from '../explainFailure.ts'
import { t } from '../interfaceLanguage.ts'

/**
 * Each value completes a `store.reason.` text key. `treatmentChanged` is also what isWithdrawn
 * compares with, so moving a code into or out of that group changes what counts as withdrawn.
 */
const REASONS = {
  model_timeout: 'modelTimeout',
  model_aborted: 'modelTimeout',
  worksheet_unrepairable: 'modelUnusable',
  extraction_unrepairable: 'modelUnusable',
  judge_invalid_answer: 'modelUnusable',
  model_empty_response: 'modelUnusable',
  model_truncated: 'modelUnusable',
  model_budget_exceeded: 'modelUnusable',
  autorisation_perimee: 'treatmentChanged',
  traitement_eteint: 'treatmentChanged',
  traitement_inconnu: 'treatmentChanged',
  traitement_local_uniquement: 'treatmentChanged',
  traitement_non_active: 'treatmentChanged',
  traitement_non_configure: 'treatmentChanged',
  traitement_non_pris_en_charge: 'treatmentChanged',
  traitement_non_propose: 'treatmentChanged',
  cle_illisible: 'keyUnreadable',
  model_not_configured: 'noModel',
} as const satisfies Partial<Record<FailureCode, string>>

/** Why a model's call failed, in the user's words. */
export function modelReason(error: unknown): string {
  const text = failureText(error).replace(/^TypeError: /, '')
  if (/fetch failed|ECONNREFUSED/i.test(text)) return t('store.reason.modelUnreachable')
  const status = statusIn(text)
  if (status === '401' || status === '403') return t('store.reason.keyRefused')
  // Codes that say more than their status have to be tested before the general status sentence:
  // `model_upstream_400:model_not_found` would otherwise read as a plain answer 400.
  if (status === '404' || text.endsWith(':model_not_found')) return t('store.reason.modelNotFound')
  if (status === '402' || /credit_balance_exhausted|spend_limit/.test(text)) return t('store.reason.noCredit')
  if (status === '429') return t('store.reason.rateOrCredit')
  if (text.endsWith(':out_of_memory')) return t('store.reason.outOfMemory')
  if (status) return t('store.reason.providerAnswered', { status })
  const reason = forCode(REASONS, text)
  if (reason) return t(`store.reason.${reason}`)
  // An abort without a known code counts as a timeout; other unexplained text is shown raw, up to
  // 120 characters.
  return plainReason(text) ?? (/abort/i.test(text) ? t('store.reason.modelTimeout') : text.slice(0, 120))
}

/** What the user has switched off or changed meanwhile is no failure of the model. */
export function isWithdrawn(error: unknown): boolean {
  return forCode(REASONS, failureText(error)) === 'treatmentChanged'
}
