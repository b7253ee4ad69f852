/*
 * Holds a full starting Settings object in which every switch is off, and what has no starting
 * value is null or empty.
 */
import type { Settings } from './settings.ts'

export const DEFAULT_SETTINGS: Settings = {
  model: null,
  keySet: false,
  encryptedKey: false,
  secretStored: false,
  termsAccepted: null,
  localOnly: false,
  firmName: 'Mon cabinet',
  coordinatorName: 'OPC',
  coordinatorTitle: '',
  usageAnalytics: false,
  errorReports: false,
  telemetryInstallId: null,
  telemetryConsent: null,
  language: null,
  documentLanguage: null,
  notesSeenVersion: null,
  bulletinsRead: [],
}
