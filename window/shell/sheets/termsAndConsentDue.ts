import { bridge } from '../../store/bridge.ts'
import type { DeskState } from '../../store/state.ts'
import type { Screen } from '../openScreen.ts'

// Which sheet comes first. Each waits for the one before: the terms of use, the telemetry choice, the release notes.

/** An ordinary browser shows a sheet only when the page's address asks for it: ?terms=1, ?consent=1, ?notes=1 */
export function isAsked(sheet: 'terms' | 'consent' | 'notes'): boolean {
  return bridge().native || new URLSearchParams(location.search).get(sheet) === '1'
}

export function termsPending(state: DeskState, screen: Screen): boolean {
  return isAsked('terms') && state.ready && !isAccepted(state, screen)
}

/** Whether the user has to answer before anything else: no command, key or dropped file counts meanwhile. */
export function answerPending(state: DeskState, screen: Screen): boolean {
  return termsPending(state, screen) || screen.question !== null
}

export function consentPending(state: DeskState, screen: Screen): boolean {
  const answered = state.settings.telemetryConsent !== null || screen.consentDismissed
  return isAsked('consent') && state.ready && !answered && isAccepted(state, screen)
}

function isAccepted({ settings }: DeskState, { termsAccepted }: Screen): boolean {
  return termsAccepted || settings.termsAccepted !== null
}
