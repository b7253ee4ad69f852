import type { ModelChange, ModelRecord } from '../../core/settings.ts'
import { base } from '../app/engine.ts'
import { logEntry } from '../app/journal.ts'
import { shell } from '../app/platform.ts'
import { activeConnection } from '../app/settings.ts'
import { applyActivation, deleteConnection, planActivation, type ActivationOutcome } from './connections.ts'

/** Makes a connection of the model that was saved with the settings, or takes the one in use away. */
export function changeModel(submitted: ModelRecord | null, key: string | undefined): ModelChange {
  if (key === '' || !submitted?.model.trim()) {
    const connection = activeConnection()
    if (connection) deleteConnection(base(), connection.id)
    return { ok: true }
  }
  const encrypts = shell().desk.vault.available()
  if (key && !encrypts) {
    logEntry('error', 'reglages', 'cle_non_enregistree_coffre_indisponible')
    return { ok: false, error: 'coffre_indisponible' }
  }
  const { kind, model, endpoint, audioModel } = submitted
  const config = { kind, model, ...(endpoint && { endpoint }), ...(audioModel && { audioModel }), ...(key && { key }) }
  const now = new Date().toISOString()
  const planned = planActivation(base(), { config, models: audioModel ? [model, audioModel] : [model] }, encrypts, now)
  const applied = planned.ok ? applyActivation(base(), planned, now, encrypts) : planned
  if (!applied.ok) {
    logEntry('error', 'reglages', `reglage_modele_refuse:${applied.code}`)
    return { ok: false, error: applied.code }
  }
  const change = savedModel(submitted, applied.outcome)
  if (!change.ok) logEntry('error', 'reglages', `reglage_modele_sans_effet:${String(change.error)}`)
  return change
}

/** What a successful activation means for the user, who may have gained nothing by it. */
export function savedModel(model: ModelRecord, outcome: ActivationOutcome): ModelChange {
  const { proposed, unavailable, kept } = outcome
  const answer = { model, proposed, unavailable, kept }
  if (proposed.length > 0) return { ok: true, ...answer }
  const supportsSome = Object.keys(outcome.connection.supports).length > 0
  return { ok: false, ...answer, error: supportsSome ? 'aucun_traitement_modifie' : 'modele_non_pris_en_charge' }
}
