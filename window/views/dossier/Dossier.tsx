import { Later } from '../../shell/Later.tsx'
import type { Beat, ConnectEntry } from '../../shell/requests.ts'

export interface DossierViewProps {
  /** The dossier is on screen. */
  active: boolean
  beat: Beat | null
  onBeatDone: () => void
  onPalette: () => void
  /** Files are being dragged over the window. */
  dragging: boolean
  onSettings: () => void
  onConnectModel: (entry: ConnectEntry) => void
  onLiteracy: () => void
}

export function DossierView(_: DossierViewProps) {
  return <Later title="shell.view.dossier" />
}
