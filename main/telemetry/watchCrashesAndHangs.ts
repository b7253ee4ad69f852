/*
 * Turns events of the desktop shell into telemetry: bad ends and hangs become reports, a focused
 * page marks activity, and a resume sends what waits. The flag quitting is shared by all
 * listeners, because processes that end during a shutdown are no crashes.
 */
import type { Shell } from '../../desktop/shell.ts'
import { EXIT_REASONS } from './measuredEvents.ts'
import type { Telemetry } from './sendTelemetryRegularly.ts'

const CHILDREN: Record<string, 'utility' | 'gpu'> = { Utility: 'utility', GPU: 'gpu' }

/** Hears of processes that end badly, of pages that hang, and of the user who comes back. */
export function watchShell(service: Telemetry, shell: Shell): void {
  let quitting = false

  // A reason that is not in EXIT_REASONS is reported as other. An exit code of 3221225477 becomes
  // -1073741819.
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
  // The flag is set before end, so nothing that dies from here on is reported.
  shell.on('will-quit', () => {
    quitting = true
    service.end()
  })
}
