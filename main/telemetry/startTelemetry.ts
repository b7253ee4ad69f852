import { join } from 'node:path'
import { refuse } from '../../core/failureCodes.ts'
import { serve } from '../app/gateway.ts'
import { onError } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { PACKAGED, TELEMETRY_HOST, TELEMETRY_KEY } from '../build.ts'
import { feedbackRequests } from './feedbackAndDiagnosticFile.ts'
import { watchShell } from './watchCrashesAndHangs.ts'
import { errorHook } from './reportedErrors.ts'
import type { TelemetryDependencies, TelemetryService } from './telemetryInterface.ts'
import { telemetryRequests } from './telemetryRequests.ts'
import type { Destination } from './postTelemetry.ts'
import { Telemetry } from './sendTelemetryRegularly.ts'

// What the maker is told of the application's use and of its errors, once the user has agreed: see measuredEvents.ts.

export function startTelemetry(tools: TelemetryDependencies): TelemetryService {
  const started = new Telemetry({
    ...tools,
    folder: join(shell().folder('userData'), 'telemetry'),
    appRoot: shell().folder('application'),
    version: shell().version,
    destination: destination(),
  })
  onError(errorHook(started))
  watchShell(started, shell())
  serve({ ...telemetryRequests(started), ...feedbackRequests(started, tools) })
  return (service = started)
}

let service: TelemetryService = {
  track() {},
  report() {},
  captureError() {},
  consent() {
    refuse('telemetry_not_started')
  },
  status: () => ({ configured: false, installId: null, queued: 0, lastSentAt: null, lastError: null }),
  diagnostics: () => [],
  async flush() {},
  purge: () => 0,
  active() {},
}

/** Until the engine runs, one that does nothing. */
export function telemetry(): TelemetryService {
  return service
}

/** What the build was given; a developer may name a service of their own. */
export function destination(env = process.env, packaged = PACKAGED): Destination {
  const { QUILLBEAM_TELEMETRY_HOST: host, QUILLBEAM_TELEMETRY_KEY: key } = packaged ? ({} as typeof env) : env
  return { host: host || TELEMETRY_HOST, key: key || TELEMETRY_KEY }
}
