import { expect, test } from 'vitest'
import { classifyGuideError } from './connectionErrors.ts'

test.each([
  ['model_upstream_401', 'mistral', 'access_denied'],
  ['model_upstream_403', 'azure', 'access_denied'],
  ['model_upstream_402', 'openai', 'payment_required'],
  ['model_upstream_402', 'mistral', 'spend_limit_or_payment'],
  ['model_upstream_400:credit_balance_exhausted', 'anthropic', 'credit_exhausted'],
  ['model_upstream_400', 'anthropic', 'refused'],
  ['model_upstream_408', 'openai', 'timeout'],
  ['model_upstream_429', 'openai', 'rate_limit_ambiguous'],
  ['MODEL_UPSTREAM_503', 'openai', 'server_error'],
  ['model_upstream_429:rate_limit_exceeded', 'azure', 'rate_limit_named'],
  ['model_upstream_429:insufficient_quota', 'openai', 'insufficient_quota'],
  ['model_upstream_429:insufficient_quota', 'mistral', 'rate_limit_ambiguous'],
  ['model_upstream_429:workspace_spend_limit_reached', 'mistral', 'spend_limit_reached'],
  ['no_model_configured', 'openai', 'not_configured'],
  ['no_model', 'openai', 'no_model'],
  ['no_model', 'ollama', 'no_local_model'],
  ['no_model_configured', 'ollama', 'not_configured'],
  ['fournisseur_incoherent', 'mistral', 'wrong_provider'],
  ['fournisseur_incoherent', 'ollama', 'not_an_address'],
  ['point_de_terminaison_invalide', 'ollama', 'not_an_address'],
  ['fetch failed, traitement_local_uniquement', 'openai', 'local_only'],
  ['fetch failed: ECONNREFUSED', 'ollama', 'network'],
  ['model_timeout', 'ollama', 'timeout'],
  ['coffre_indisponible', 'mistral', 'no_key_store'],
  ['cle_illisible', 'mistral', 'stored_key'],
  ['cle_absente', 'mistral', 'no_key'],
  ['autorisation_perimee', 'mistral', 'changed_meanwhile'],
  ['', 'mistral', 'network'],
])('"%s" from %s is explained as %s', (error, provider, id) => {
  expect(classifyGuideError(error, provider).id).toBe(id)
})
