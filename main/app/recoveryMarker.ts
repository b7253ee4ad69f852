import { lstatSync } from 'node:fs'
import { refuse } from '../../core/failureCodes.ts'

/** Lies beside a database while its files are being moved into an archive. */
export function recoveryMarker(path: string): string {
  return `${path}.recovery.json`
}

/** With some of its files gone, the database would open as an older or an empty one. */
export function assertNoPendingRecovery(path: string): void {
  if (lstatSync(recoveryMarker(path), { throwIfNoEntry: false })) refuse('database_recovery_pending')
}
