/*
 * Decides from the settings whether an event may be kept, and from an answer what has to change.
 * Both functions are pure: the clock, the fresh id and the current generation are passed in, and
 * the caller must store the result and carry out the purge itself.
 */
import type { Settings, TelemetryConsent } from '../../core/settings.ts'
import type { Purpose } from './measuredEvents.ts'

export const CONSENT_VERSION = 1

export type TelemetryChoice = Pick<TelemetryConsent, 'usageAnalytics' | 'errorReports' | 'source'>
type Switches = Pick<Settings, 'usageAnalytics' | 'errorReports' | 'telemetryInstallId'>

interface ConsentTransition {
  installId: string | null
  generation: number
  purge: 'none' | Purpose | 'all'
  usageStarted: boolean
  retiredInstallId: string | null
  consent: TelemetryConsent
}

/** Whether events of this purpose may be kept and sent. */
export function consented(purpose: Purpose, settings: Switches & Pick<Settings, 'localOnly'>): boolean {
  // Local-only mode or a missing install id overrules both switches.
  if (settings.localOnly || !settings.telemetryInstallId) return false
  return purpose === 'usage' ? settings.usageAnalytics : settings.errorReports
}

/** What follows from the user's answer. Who withdraws and agrees again is somebody new to the maker. */
export function nextConsent(
  previous: Switches,
  choice: TelemetryChoice,
  generation: number,
  now: Date,
  newId: string,
): ConsentTransition {
  const { usageAnalytics, errorReports, source } = choice
  const known = previous.telemetryInstallId
  const answer = {
    usageStarted: usageAnalytics && !previous.usageAnalytics,
    consent: { version: CONSENT_VERSION, recordedAt: now.toISOString(), usageAnalytics, errorReports, source } as const,
  }
  if (!usageAnalytics && !errorReports) {
    return { ...answer, installId: null, generation: generation + 1, purge: 'all', retiredInstallId: known }
  }
  // An id goes on only if something was shared under it. With nothing shared before and generation
  // 3, a yes gives newId and generation 4.
  const goesOn = known && (previous.usageAnalytics || previous.errorReports)
  const usageEnds = previous.usageAnalytics && !usageAnalytics
  const errorsEnd = previous.errorReports && !errorReports
  // Usage and errors cannot both end here, since two refusals have returned above, so one purpose
  // is enough for purge.
  return {
    ...answer,
    installId: goesOn ? known : newId,
    generation: goesOn ? generation : generation + 1,
    purge: usageEnds ? 'usage' : errorsEnd ? 'errors' : 'none',
    retiredInstallId: null,
  }
}
