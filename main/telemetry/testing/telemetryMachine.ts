/*
 * Builds telemetry services for tests around one settings object in memory. Each start makes a new
 * Telemetry on the same folder and settings, so what one run has saved is there for the next, as
 * after a restart.
 */
import { join } from 'node:path'
import type { Settings } from '../../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../../core/defaultSettings.ts'
import { Telemetry, type TelemetrySetup } from '../sendTelemetryRegularly.ts'
import { PROJECT_KEY } from './collector.ts'

export const APP_ROOT = join(import.meta.dirname, '../../..')

/** A machine with its settings and its telemetry folder, on which the service starts as often as a test likes. */
export function aMachine(folder: string, host = '') {
  const settings: Settings = { ...DEFAULT_SETTINGS }
  const tools = {
    // Hands out a copy, so changes reach the machine through saveSettings or the returned settings
    // object.
    settings: () => ({ ...settings }),
    saveSettings: (patch: Partial<Settings>) => void Object.assign(settings, patch),
    language: () => 'fr' as const,
  }
  const destination = { host, key: PROJECT_KEY }
  // The setup comes last and can replace any of the defaults, the tools included.
  const start = (setup: Partial<TelemetrySetup> = {}) =>
    new Telemetry({ ...tools, folder, appRoot: APP_ROOT, version: '0.6.0', destination, ...setup })
  return { settings, tools, start }
}

export const sharing = (usageAnalytics: boolean, errorReports: boolean) =>
  ({ usageAnalytics, errorReports, source: 'settings' }) as const
