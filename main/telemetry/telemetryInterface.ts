import type { EventName } from '../../bridge/measuredEventNames.ts'
import type { DiagnosticRecord, OutgoingMail, TelemetryStatus } from '../../bridge/bridgeRecords.ts'
import type { Language } from '../../core/siteRecords.ts'
import type { Settings } from '../../core/settings.ts'
import type { Properties } from './measuredEvents.ts'
import type { TelemetryChoice } from './telemetryConsent.ts'
import type { Mechanism, RawError } from './anonymizeErrors.ts'

/** What the other features may ask of telemetry. */
export interface TelemetryService {
  track(event: EventName, props?: Properties): void
  /** Notes a diagnostic on this machine, then tracks its event. */
  report(
    kind: DiagnosticRecord['kind'],
    event: EventName,
    props?: Properties,
    extra?: Partial<Pick<DiagnosticRecord, 'process' | 'type'>>,
  ): void
  captureError(process: 'main' | 'renderer' | 'utility', raw: RawError, mechanism: Mechanism): void
  consent(choice: TelemetryChoice): Settings
  status(): TelemetryStatus
  /** The newest first. */
  diagnostics(): DiagnosticRecord[]
  flush(): Promise<void>
  purge(): number
  /** The user is at work today. */
  active(): void
}

/** What telemetry needs of them. */
export interface TelemetryDependencies {
  settings(): Settings
  saveSettings(patch: Partial<Settings>): void
  language(): Language
  allowPath(path: string): void
  sendMail(message: OutgoingMail): Promise<void>
}
