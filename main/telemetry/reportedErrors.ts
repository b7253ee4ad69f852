import type { OwnCode } from '../../core/failureCodes.ts'

/** Own codes that are reported as errors even where the main part handled the failure. */
export const REPORTED_OWN_CODES: readonly OwnCode[] = [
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

export function isReportedOwnCode(message?: string | null): boolean {
  return (REPORTED_OWN_CODES as readonly string[]).includes((message ?? '').trim())
}
