import { useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { classifyGuideError, guideErrorStatus } from '../../core/guides/connectionErrors.ts'
import { pageFor } from '../../core/guides/guides.ts'
import { Button } from '../look/Button.tsx'
import { Outside } from '../look/Outside.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { useDesk } from '../store/state.ts'
import { ConnectFailure } from './ConnectFailure.tsx'
import { unlistedReason, useGuideText } from './guideText.ts'
import { TechnicalPanel } from './TechnicalSettings.tsx'

/** With the provider of the moment: the user may paste another key while the explanation stands. */
export interface KeyFailure {
  error: string
  provider: string
  brand: string
}

/** Why a key or an address was not connected, and the one thing to do about it. */
export function KeyFailureBox({ api, failure: { error, provider, brand } }: { api: Bridge; failure: KeyFailure }) {
  const t = useText()
  const text = useGuideText()
  const localOnly = useDesk((state) => state.settings.localOnly)
  const [technical, setTechnical] = useState(false)
  const row = classifyGuideError(error, provider)
  if (row.id === 'local_only' && !localOnly) return null

  const page = pageFor(row, provider)
  const unlisted = unlistedReason(row, error)
  let action = text(row.action, { brand })
  if (provider === 'ollama' && row.id === 'network' && !unlisted) action = t('connect.key.checkServer')
  // Not every key tells by its shape whose it is: Azure's long ones don't.
  if (provider === 'unknown' && row.id === 'not_a_key') action = t('connect.key.tryGuide')
  return (
    <ConnectFailure text={unlisted ?? text(row.message, { brand, status: guideErrorStatus(error) ?? '' })}>
      <div className="connect-remedy">
        {page ? (
          <Outside href={page}>{action}</Outside>
        ) : row.id === 'local_only' ? (
          <LeaveLocalOnly />
        ) : (
          typeset(action)
        )}
      </div>
      <TechnicalPanel api={api} open={technical} onToggle={() => setTechnical(!technical)} />
    </ConnectFailure>
  )
}

export function LeaveLocalOnly() {
  const t = useText()
  return <Button onClick={() => void setSettings({ localOnly: false })}>{t('connect.localOnly.disable')}</Button>
}
