import { TREATMENTS, type Treatment } from '../../../core/models/treatments.ts'
import type { ModelChange, SavedSettings, Settings } from '../../../core/settings.ts'
import { bridge } from '../bridge.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { treatmentPossible } from '../models/modelStatus.ts'
import { carrierOf } from '../models/describeConnection.ts'
import { resumeModelWork } from '../pieces/askModels.ts'
import { firmFor } from '../firmAndCoordinator.ts'
import { entryOf } from '../site/catalogEntry.ts'
import { getState, set } from '../state.ts'

/** Saves settings and takes over what the main part answers. A change of model or key comes back as its own answer. */
export async function setSettings(
  patch: Partial<SavedSettings>,
  key?: string | null,
): Promise<ModelChange | undefined> {
  const { modelChange, ...settings } = await bridge().saveSettings(patch, key)
  if ('language' in patch) followLanguage(settings.language)
  const before = getState().settings
  set((state) => {
    state.settings = { ...settings, localFolder: state.settings.localFolder }
    if (state.mode === 'real') state.firm = firmFor(entryOf(state) ?? {}, settings)
  }, false)
  if (TREATMENTS.some((treatment) => hasNewWay(before, settings, treatment))) resumeModelWork()
  return modelChange
}

/** It can run and could not before, or has another model or key: what it left undone may go through now. */
function hasNewWay(before: Settings, now: Settings, treatment: Treatment): boolean {
  if (!treatmentPossible(now, treatment)) return false
  const way = (settings: Settings): string => JSON.stringify(carrierOf(settings, treatment))
  return !treatmentPossible(before, treatment) || way(before) !== way(now)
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
