/*
 * Keeps one telemetry service for the process: an inert one at first, then the one that
 * startTelemetry puts in its place. Once started, an answer of the user goes from the
 * telemetryConsent handler to consent, which writes it through the settings it was given, and
 * status reads the install id back from there. Events, flush and purge stay the inert ones
 * throughout. A caller that keeps the result of telemetry() from before the start keeps the inert
 * object, so ask for it at each use.
 */
import { randomUUID } from 'node:crypto'
import type { Handlers } from '../../bridge/operations.ts'
import type { DiagnosticRecord, MailMessage, TelemetryStatus } from '../../bridge/records.ts'
import type { Language } from '../../core/records.ts'
import type { Settings } from '../../core/settings.ts'
import type { Page } from '../../desktop/shell.ts'
import { serve } from '../app/gateway.ts'
import { logWindowEntry } from '../app/journal.ts'
import { feedbackRequests } from './feedback.ts'

// What the user agreed to share. The answer is kept; nothing is collected or sent yet.

type Properties = Record<string, unknown>

export interface TelemetryChoice {
  usageAnalytics: boolean
  errorReports: boolean
  source: 'first_launch' | 'settings'
}

export interface TelemetryService {
  track(event: string, props?: Properties): void
  report(kind: string, event: string, props?: Properties): void
  captureError(
    process: 'main' | 'renderer' | 'utility',
    raw: { name: string; message: string; stack?: string },
    mechanism: { handled: boolean; type: string },
  ): void
  consent(choice: TelemetryChoice): Settings
  status(): TelemetryStatus
  diagnostics(): DiagnosticRecord[]
  flush(): Promise<void>
  purge(): void
  active(): void
}

export interface TelemetryDependencies {
  settings(): Settings
  saveSettings(patch: Partial<Settings>): void
  language(): Language
  allowPath(path: string): void
  sendMail(message: MailMessage): Promise<void>
  window(): Page | null
}

const inert: TelemetryService = {
  track() {},
  report() {},
  captureError() {},
  // The one inert method that throws: it owes its caller settings and has none to give.
  consent() {
    throw new Error('telemetry_not_started')
  },
  status: () => ({ configured: false, installId: null, queued: 0, lastSentAt: null, lastError: null }),
  diagnostics: () => [],
  async flush() {},
  purge() {},
  active() {},
}

let service = inert

export function telemetry(): TelemetryService {
  return service
}

export function startTelemetry(tools: TelemetryDependencies): TelemetryService {
  const { settings, saveSettings } = tools
  service = {
    ...inert,
    consent(choice) {
      const { usageAnalytics, errorReports } = choice
      // One yes is enough for an id. Going from usage only to errors only keeps the id; two
      // refusals set it to null, and a later yes draws a new UUID.
      const shares = usageAnalytics || errorReports
      saveSettings({
        usageAnalytics,
        errorReports,
        telemetryInstallId: shares ? (settings().telemetryInstallId ?? randomUUID()) : null,
        telemetryConsent: { version: 1, recordedAt: new Date().toISOString(), ...choice },
      })
      return settings()
    },
    status: () => ({ ...inert.status(), installId: settings().telemetryInstallId }),
  }
  serve({ ...telemetryRequests, ...feedbackRequests(service, tools) })
  return service
}

/**
 * The handlers look up service when they are called, so they reach the started one although this
 * object is built before it.
 */
const telemetryRequests = {
  telemetryStatus: () => service.status(),
  telemetryConsent: (choice) =>
    service.consent({
      usageAnalytics: Boolean(choice.usageAnalytics),
      errorReports: Boolean(choice.errorReports),
      source: choice.source === 'first_launch' ? 'first_launch' : 'settings',
    }),
  diagnostics: () => service.diagnostics(),
  trackUi: (event, props) => service.track(event, props),
  // Writes to the journal only; captureError is not called. The message is used when there is no
  // stack.
  reportError(error) {
    logWindowEntry(error.handled ? 'boundary' : 'uncaught', error.stack ?? error.message)
    return true
  },
} satisfies Partial<Handlers>
