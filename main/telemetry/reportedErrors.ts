import { type OwnCode, isOwnCode } from '../../core/failureCodes.ts'
import type { ErrorListener } from '../app/log.ts'
import { toRaw } from './anonymizeErrors.ts'
import type { Telemetry } from './sendTelemetryRegularly.ts'

/** Hears of every error that the journal notes. A refusal that was foreseen is none. */
export function errorHook(service: Telemetry): ErrorListener {
  return (source, error, handled) => {
    const raw = toRaw(error)
    const foreseen = isOwnCode(raw.message) ? !isReportedOwnCode(raw.message) : FORESEEN.includes(raw.message)
    if (handled && foreseen) return
    const uncaught = source.includes('promesse') ? 'onunhandledrejection' : 'onuncaughtexception'
    service.captureError('main', raw, { handled, type: handled ? 'generic' : uncaught })
  }
}

/** Own codes that are reported as errors even where the main part handled the failure. */
const REPORTED_OWN_CODES: readonly OwnCode[] = [
  'database_recovery_copy_changed',
  'database_recovery_manifest_invalid',
  'database_recovery_not_regular',
  'database_recovery_pending',
  'database_recovery_source_changed',
  'database_recovery_source_missing',
  'database_version_unsupported',
  'ipc_sender_invalid',
  'shutdown_timeout',
  'state_save_failed',
]

function isReportedOwnCode(message: string): boolean {
  return (REPORTED_OWN_CODES as readonly string[]).includes(message.trim())
}

/** What the window puts into words for the user, beside the own codes. Nothing is wrong with the application then. */
const FORESEEN = [
  'dossier_absent',
  'm365_boite_pleine',
  'm365_dossier_supprime',
  'm365_message_non_releve',
  'm365_non_enregistre',
  'm365_releve_interrompu',
  'm365_sans_boite',
  'message_trop_long',
]
