/*
 * Removes a connection by saving with an empty key, then works out from the settings that remain
 * what the user can still do. The settings are read before the save for the old credential, and
 * again after it for the outcome.
 */
import { withinReach } from '../../core/models/routeTreatments.ts'
import { emptyRouting } from '../../core/models/treatments.ts'
import type { ModelRecord } from '../../core/settings.ts'
import { t } from '../store/interfaceLanguage.ts'
import { modelPossible } from '../store/models/modelStatus.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { connectionFor } from './proposeConnection.ts'

/** Removes a model's connection with its key, or the one in service, and says what came of it. */
export async function removeConnection(model: ModelRecord | null): Promise<void> {
  const before = getState().settings
  const leaving = model ?? before.model
  const hadKey = Boolean(leaving && connectionFor(before, leaving)?.credential)
  // A rejected save becomes undefined, and so ends as "nothing removed".
  const change = await setSettings({ model }, '').catch(() => undefined)
  if (!change?.removed) return toast(t('settings.toast.nothingRemoved'))
  const { settings } = getState()
  const { routing = emptyRouting() } = settings
  const waiting = Object.values(routing.connections).some((one) => withinReach(routing, one).length > 0)
  // A usable model decides first; next comes a saved connection with something within its reach.
  const detail = modelPossible(settings) ? 'othersGoOnDetail' : waiting ? 'otherSavedDetail' : 'keyRemovedDetail'
  toast(t(hadKey ? 'settings.toast.keyRemoved' : 'settings.toast.connectionRemoved'), t(`settings.toast.${detail}`))
}
