/*
 * Draws the switch for the localOnly setting. It holds no state of its own: a click writes the
 * opposite of the stored value, and the switch follows the store.
 */
import { Switch } from '../look/Switch.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { useDesk } from '../store/state.ts'

/** Keeps everything that models read on this machine. */
export function LocalOnly() {
  const t = useText()
  const localOnly = useDesk((state) => state.settings.localOnly)
  return (
    <Switch
      title={t('settings.model.localOnlyTitle')}
      detail={t('settings.model.localOnlyDetail')}
      on={localOnly}
      onSwitch={() => void setSettings({ localOnly: !localOnly })}
    />
  )
}
