import type { FailureCode } from '../../core/failureCodes.ts'
import { connectionIdFor } from '../../core/models/acceptedModelAddresses.ts'
import { isModelKind } from '../../core/models/providers.ts'
import { connectionOf, refusal, routeFor, type Refusal } from '../../core/models/routeTreatments.ts'
import type { ModelChange, ModelRecord } from '../../core/settings.ts'
import { base } from '../app/engine.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { hasUsableRouting } from '../app/storedSettings.ts'
import { applyActivation, planActivation, type ActivationPlan } from './saveNewConnection.ts'
import { readRouting } from './allowTreatment.ts'
import { deleteConnection } from './activateOrRemoveConnections.ts'

/** Makes a connection of the model that was saved with the settings. Only an empty key takes one away. */
export function changeModel(submitted: ModelRecord | null, key: string | undefined): ModelChange {
  if (!hasUsableRouting()) return refused('routage_illisible')
  if (key === '') return removeModel(submitted)
  const encrypts = shell().desk.vault.available()
  if (key && !encrypts) {
    logEntry('error', 'reglages', 'cle_non_enregistree_coffre_indisponible')
    return { ok: false, error: 'coffre_indisponible' }
  }
  const planned = planTyped(submitted, key, encrypts)
  if (!planned.ok) return refused(planned.code)
  const unfit = unfitName(planned, submitted)
  if (unfit) return refused('modele_non_pris_en_charge', unfit)
  const applied = applyActivation(base(), planned, new Date().toISOString(), encrypts)
  if (!applied.ok) return refused(applied.code)
  const { connection: _, ...outcome } = applied.outcome
  const saved = { model: submitted ?? undefined, ...outcome }
  if (outcome.proposed.length > 0) return { ok: true, ...saved }
  logEntry('error', 'reglages', 'reglage_modele_sans_effet:aucun_traitement_modifie')
  return { ok: false, ...saved, error: 'aucun_traitement_modifie' }
}

/** Writes nothing. */
export function planTyped(
  typed: ModelRecord | null,
  key: string | undefined,
  encrypts: boolean,
): ActivationPlan | Refusal {
  if (!typed?.model.trim()) return refusal('model_not_configured')
  const { kind, endpoint } = typed
  if (!isModelKind(kind)) return refusal('profil_inconnu')
  const previous = connectionOf(readRouting(base()), connectionIdFor(kind, endpoint))
  const config = {
    kind,
    endpoint,
    model: typed.model.trim(),
    // The form names it only while it is in use. Only an empty name takes it away.
    audioModel: typed.audioModel?.trim() ?? previous?.offers?.audio,
    // A model server takes no key: one that was left in the form is not stored for it.
    key: kind === 'ollama' ? undefined : key,
  }
  return planActivation(base(), { config, models: [] }, encrypts, new Date().toISOString())
}

/** A typed name that would serve nothing. Saved, it would take from a connection what it serves now. */
function unfitName({ outcome, probe }: ActivationPlan, typed: ModelRecord | null): string | undefined {
  if (!probe) return typed?.model.trim()
  const audio = typed?.audioModel?.trim()
  return audio && !routeFor(outcome.connection, 'transcription') ? audio : undefined
}

/** The connection that is named, in use or only proposed, and never another in its place. */
function removeModel(named: ModelRecord | null): ModelChange {
  const connection = named && connectionOf(readRouting(base()), connectionIdFor(named.kind, named.endpoint))
  if (connection) deleteConnection(base(), connection.id)
  return { ok: true, removed: Boolean(connection) }
}

function refused(code: FailureCode, name?: string): ModelChange {
  logEntry('error', 'reglages', `reglage_modele_refuse:${code}`)
  return { ok: false, error: name ? `${code}:${name}` : code }
}
