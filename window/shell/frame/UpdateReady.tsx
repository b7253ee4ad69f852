/*
 * Offers a restart once an update has been downloaded, and renders nothing before that.
 * `downloaded` serves both as the condition and as the version named in the tooltip.
 */
import { Button } from '../../look/Button.tsx'
import { bridge } from '../../store/bridge.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { restartToInstall, useUpdate } from '../../store/settings/useUpdate.ts'

export function UpdateReady() {
  const t = useText()
  const [update] = useUpdate(bridge())
  if (!update?.downloaded) return null
  return (
    <Button
      kind="link"
      title={t('shell.status.updateReadyTitle', { version: update.downloaded })}
      onClick={() => void restartToInstall(bridge())}
    >
      {t('shell.status.updateReady')}
    </Button>
  )
}
