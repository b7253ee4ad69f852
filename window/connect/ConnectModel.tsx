import type { Bridge } from '../../bridge/operations.ts'
import type { Treatment } from '../../core/routing.ts'
import { Later, WayBack } from '../shell/Later.tsx'
import type { ConnectEntry } from '../shell/requests.ts'
import { useScreen } from '../shell/screen.ts'
import { useText } from '../store/language.ts'

export interface ConnectModelViewProps {
  api: Bridge
  entry: ConnectEntry
  /** What a new connection is for. */
  forTreatment?: Treatment
  onClose: () => void
}

export function ConnectModelView({ onClose }: ConnectModelViewProps) {
  const t = useText()
  const { view } = useScreen()
  return (
    <Later over={t('settings.model.title')} title={t('connect.title')} sentence={t('shell.laterModel')}>
      <WayBack to={view} onClick={onClose} />
    </Later>
  )
}
