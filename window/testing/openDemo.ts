import { afterEach, beforeEach, vi } from 'vitest'
import { seed } from '../store/initialState.ts'
import { followLanguage } from '../store/interfaceLanguage.ts'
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
