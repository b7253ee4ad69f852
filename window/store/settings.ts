import type { ModelChange, Settings } from '../../core/settings.ts'
import { bridge } from './bridge.ts'
import { followLanguage } from './language.ts'
import { firmOf } from './seeds.ts'
import { set } from './state.ts'

/** Saves settings and takes over what the main part answers. A change of model or key comes back as its own answer. */
export async function setSettings(patch: Partial<Settings>, key?: string | null): Promise<ModelChange | undefined> {
  const { modelChange, ...settings } = await bridge().saveSettings(patch, key)
  if ('language' in patch) followLanguage(settings.language)
  set((state) => {
    state.settings = { ...settings, localFolder: state.settings.localFolder }
    if (state.mode === 'real') state.firm = firmOf(settings)
  }, false)
  return modelChange
}

export async function recordTelemetryChoice(
  choice: { usageAnalytics: boolean; errorReports: boolean },
  source: 'first_launch' | 'settings',
): Promise<void> {
  const settings = await bridge().telemetryConsent({ ...choice, source })
  set((state) => {
    state.settings = { ...state.settings, ...settings }
  }, false)
}

/** The folder linked to the demonstration site; kept in that site's document. */
export function setLocalFolder(localFolder: string | null): void {
  set((state) => {
    state.settings = { ...state.settings, localFolder }
  })
}
