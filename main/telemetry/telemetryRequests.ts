/*
 * Checks what the window sends before it reaches the telemetry service. A malformed consent or
 * error report is refused to the caller, whereas a bad interface event is only noted in the
 * journal and dropped, so that measuring never fails a click.
 */
import type { Handlers } from '../../bridge/operations.ts'
import { refuse } from '../../core/failureCodes.ts'
import { isRecord } from '../../core/json.ts'
import { logEntry, logWindowEntry } from '../app/log.ts'
import { isUiEvent } from './measuredEvents.ts'
import type { TelemetryService } from './telemetryInterface.ts'

export function telemetryRequests(service: TelemetryService) {
  const journalRefusal = (what: string): void => logEntry('error', 'telemetry', `refused ${what}`)
  return {
    telemetryStatus: () => service.status(),

    telemetryConsent(choice) {
      if (!isRecord(choice)) refuse('requete_invalide')
      return service.consent({
        usageAnalytics: Boolean(choice.usageAnalytics),
        errorReports: Boolean(choice.errorReports),
        source: choice.source === 'first_launch' ? 'first_launch' : 'settings',
      })
    },

    diagnostics: () => service.diagnostics(),

    trackUi(event: unknown, props) {
      // The name is cut to 64 characters, so a huge string cannot fill the journal; of a value
      // that is no string only the type is noted.
      if (!isUiEvent(event))
        journalRefusal(`${typeof event === 'string' ? event.slice(0, 64) : typeof event}: not_a_ui_event`)
      else if (props !== undefined && !isRecord(props)) journalRefusal(`${event}: invalid_properties`)
      else service.track(event, props)
    },

    reportError(report) {
      if (!isRecord(report)) refuse('requete_invalide')
      // The defaults stand in for undefined only: a null stack fails the check below and is
      // refused.
      const { name = '', message = '', stack = '' } = report
      if (![name, message, stack].every((text) => typeof text === 'string')) refuse('requete_invalide')
      const handled = Boolean(report.handled)
      // An empty stack gives way to the message.
      logWindowEntry(handled ? 'boundary' : 'uncaught', stack || message)
      const type = handled ? 'generic' : 'onuncaughtexception'
      service.captureError('renderer', { name, message, stack }, { handled, type })
      return true
    },
  } satisfies Partial<Handlers>
}
