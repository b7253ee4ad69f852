import type { Bridge } from '../../bridge/operations.ts'
import type { Treatment } from '../../core/routing.ts'
import { Later } from '../shell/Later.tsx'
import type { ConnectEntry } from '../shell/requests.ts'

export interface ConnectModelViewProps {
  api: Bridge
  entry: ConnectEntry
  /** What a new connection is for. */
  forTreatment?: Treatment
  onClose: () => void
}

export function ConnectModelView(_: ConnectModelViewProps) {
  return <Later title="shell.view.settings" />
}
