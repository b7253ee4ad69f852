import { isOwnCode } from '../../core/failureCodes.ts'
import { isReportedOwnCode } from './reportedErrors.ts'
import type { Shell } from '../../desktop/shell.ts'
import type { ErrorListener } from '../app/log.ts'
import { EXIT_REASONS } from './telemetryEvents.ts'
import { toRaw } from './anonymizeErrors.ts'
import type { Telemetry } from './sendTelemetryRegularly.ts'

/** What the window puts into words for the user, beside the own codes. Nothing is wrong with the application then. */
const FORESEEN = [
  'dossier_absent',
  'm365_message_non_releve',
  'm365_non_enregistre',
  'm365_releve_interrompu',
  'message_trop_long',
]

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

const CHILDREN: Record<string, 'utility' | 'gpu'> = { Utility: 'utility', GPU: 'gpu' }

/** Hears of processes that end badly, of pages that hang, and of the user who comes back. */
export function watchShell(service: Telemetry, shell: Shell): void {
  let quitting = false

  function ended(process: 'renderer' | 'utility' | 'gpu' | 'other', end: { reason: string; exitCode: number }): void {
    if (quitting || end.reason === 'clean-exit') return
    const reason = EXIT_REASONS.includes(end.reason) ? end.reason : 'other'
    // Windows tells its exit codes without a sign.
    service.report('process_exit', 'process_exit', { process, reason, exit_code: end.exitCode | 0 }, { process })
  }

  shell.on('gone', (end) => ended(CHILDREN[end.type] ?? 'other', end))
  shell.on('page', (page) => {
    page.on('gone', (end: { reason: string; exitCode: number }) => ended('renderer', end))
    page.on('hung', () => service.report('unresponsive', 'renderer_unresponsive', {}, { process: 'renderer' }))
    page.on('focus', () => service.active())
  })
  shell.on('resume', () => void service.flush())
  shell.on('all-closed', () => (quitting = true))
  shell.on('will-quit', () => {
    quitting = true
    service.end()
  })
}
