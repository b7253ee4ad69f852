import { connectionIdFor } from '../../core/models/endpoints.ts'
import { isModelKind } from '../../core/models/providers.ts'
import { connectionOf, routeFor } from '../../core/models/routes.ts'
import { TREATMENTS } from '../../core/models/routing.ts'
import type { ModelChange, ModelRecord } from '../../core/settings.ts'
import { base } from '../app/engine.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/platform.ts'
import { hasUsableRouting } from '../app/settings.ts'
import { applyActivation, planActivation } from './activation.ts'
import { readRouting } from './authorization.ts'
import { deleteConnection, type ActivationOutcome } from './connections.ts'

/** Makes a connection of the model that was saved with the settings. Only an empty key takes one away. */
export function changeModel(submitted: ModelRecord | null, key: string | undefined): ModelChange {
  if (!hasUsableRouting()) return refused('routage_illisible')
  if (key === '') return removeModel(submitted)
  const encrypts = shell().desk.vault.available()
  if (key && !encrypts) {
    logEntry('error', 'reglages', 'cle_non_enregistree_coffre_indisponible')
    return { ok: false, error: 'coffre_indisponible' }
  }
  if (!submitted?.model.trim()) return refused('model_not_configured')
  const { kind, endpoint } = submitted
  if (!isModelKind(kind)) return refused('profil_inconnu')
  // A model server takes no key: one that was left in the form is not stored for it.
  const config = {
    kind,
    endpoint,
    model: submitted.model.trim(),
    audioModel: submitted.audioModel?.trim(),
    key: kind === 'ollama' ? undefined : key,
  }
  const now = new Date().toISOString()
  const planned = planActivation(base(), { config, models: [] }, encrypts, now)
  const applied = planned.ok ? applyActivation(base(), planned, now, encrypts) : planned
  if (!applied.ok) return refused(applied.code)
  const change = savedModel(submitted, applied.outcome)
  if (!change.ok) logEntry('error', 'reglages', `reglage_modele_sans_effet:${change.error}`)
  return change
}

/** What a successful activation means for the user, who may have gained nothing by it. */
export function savedModel(model: ModelRecord, { connection, ...outcome }: ActivationOutcome): ModelChange {
  if (outcome.proposed.length > 0) return { ok: true, model, ...outcome }
  const servesSome = TREATMENTS.some((treatment) => routeFor(connection, treatment))
  return { ok: false, model, ...outcome, error: servesSome ? 'aucun_traitement_modifie' : 'modele_non_pris_en_charge' }
}

/** The connection that is named, in use or only proposed, and never another in its place. */
function removeModel(named: ModelRecord | null): ModelChange {
  const connection = named && connectionOf(readRouting(base()), connectionIdFor(named.kind, named.endpoint))
  if (connection) deleteConnection(base(), connection.id)
  return { ok: true, removed: Boolean(connection) }
}

function refused(code: string): ModelChange {
  logEntry('error', 'reglages', `reglage_modele_refuse:${code}`)
  return { ok: false, error: code }
}
