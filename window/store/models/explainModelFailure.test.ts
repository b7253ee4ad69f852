/*
 * Pins the sentence that modelReason gives for raw error texts. Each row wraps its text in an
 * Error and compares the whole French sentence, so a changed translation fails here as much as a
 * changed rule.
 */
import { beforeEach, expect, test } from 'vitest'
import { followLanguage } from '../interfaceLanguage.ts'
import { modelReason } from './explainModelFailure.ts'

beforeEach(() => followLanguage('fr'))

/**
 * Three rows share it: two are recognised by the code after a status of 400, the third by its
 * status 402.
 */
const NO_CREDIT =
  'le fournisseur refuse de facturer : paiement à l’usage non activé, crédit épuisé ou plafond de dépense atteint'

// The last row matches no status and no known code, so its 200 characters come back cut to 120.
test.each([
  ['TypeError: fetch failed', 'le service du modèle ne répond pas'],
  ["Error invoking remote method 'x': Error: model_upstream_401", 'clé refusée par le fournisseur'],
  ['model_upstream_503', 'le fournisseur a répondu 503'],
  ['model_upstream_400:model_not_found', 'déploiement ou modèle introuvable'],
  ['model_upstream_400:credit_balance_exhausted', NO_CREDIT],
  ['model_upstream_400:spend_limit_reached', NO_CREDIT],
  ['model_upstream_402:billing_no_api_budget_configured', NO_CREDIT],
  ['model_upstream_500:out_of_memory', 'le modèle demande plus de mémoire que la machine n’en a de libre'],
  ['This operation was aborted', 'le modèle a dépassé le délai'],
  ['worksheet_unrepairable', 'la réponse du modèle était inutilisable'],
  ['model_timeout', 'le modèle a dépassé le délai'],
  ['redirection_refusee', 'le service du modèle renvoie vers une autre adresse, que Quillbeam ne suit pas'],
  ['x'.repeat(200), 'x'.repeat(120)],
])('a model that fails with "%s": %s', (message, sentence) => {
  expect(modelReason(new Error(message))).toBe(sentence)
})
