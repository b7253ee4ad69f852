import { afterEach, beforeEach, vi } from 'vitest'
import { defaultSettings, seed, seedReal } from '../store/initialState.ts'
import { followLanguage, setLanguage } from '../store/interfaceLanguage.ts'
import { type DeskState, replaceState } from '../store/state.ts'

export function openDemo(parts: Partial<DeskState> = {}): void {
  replaceState({ ...seed(), ready: true, ...parts })
}

/** Each test of the file finds the demonstration site open, at nine in the morning. */
export function beginWithDemo(): void {
  beforeEach(() => {
    followLanguage('fr')
    vi.useFakeTimers({ now: new Date('2026-12-26T09:00:00') })
    openDemo()
  })
  afterEach(() => vi.useRealTimers())
}

export const PARC = { id: 'parc', code: 'PARC', name: 'Parc', dir: '/chantiers/Parc', createdAt: '2026-01-05' }

/** Each test of the file finds a new site open, whose folder is /chantiers/Parc. */
export function beginWithParc(): void {
  beforeEach(() => {
    setLanguage('fr')
    replaceState({ ...seedReal(PARC, defaultSettings()), catalog: [PARC], today: '2026-07-15' })
  })
}
