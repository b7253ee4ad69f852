import type { Language } from './siteRecords.ts'
import type { Routing, TreatmentsOutcome } from './models/treatments.ts'

/** What the window saves. Each of these has its check in main/app/checkSettings.ts. */
export interface SavedSettings {
  model: ModelRecord | null
  localOnly: boolean
  firmName: string
  coordinatorName: string
  coordinatorTitle: string
  language: Language | null
  documentLanguage: Language | null
  notesSeenVersion: string | null
  bulletinsRead: string[]
  lastCall?: { a: string; ok: boolean; reason?: string }
}

export interface Settings extends SavedSettings {
  keySet: boolean
  encryptedKey: boolean
  secretStored: boolean
  termsAccepted: TermsAcceptance | null
  usageAnalytics: boolean
  errorReports: boolean
  telemetryInstallId: string | null
  telemetryConsent: TelemetryConsent | null
  routing?: Routing
  /** Only in the answer to a save that submitted a model or a key. */
  modelChange?: ModelChange
}

export interface ModelRecord {
  kind: string
  endpoint: string
  model: string
  audioModel?: string
}

export interface TermsAcceptance {
  version: string
  language: Language
  at: string
  appVersion: string
}

/** The answer to the sheet that asks for usage analytics and error reports. */
export interface TelemetryConsent {
  version: 1
  recordedAt: string
  usageAnalytics: boolean
  errorReports: boolean
  source: 'first_launch' | 'settings'
}

/** With `model` and the three lists the connection and its key were saved, even where that changed no treatment. */
export interface ModelChange extends Partial<TreatmentsOutcome> {
  ok: boolean
  error?: string
  model?: ModelRecord
  /** In the answer to an empty key: whether there was a connection to remove. */
  removed?: boolean
}

/** The fixed id of the demonstration site. */
export const DEMO_SITE_ID = 'kpr'

/** Where the window's own address serves the tutorial's films. */
export const OWN_FILMS = '/tutorial/'
