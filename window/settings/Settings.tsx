import type { Bridge } from '../../bridge/operations.ts'
import type { Treatment } from '../../core/routing.ts'
import { Later } from '../shell/Later.tsx'

export interface SettingsViewProps {
  api: Bridge
  /** The id of the section to scroll to. */
  section: string | null
  onConnectModel: () => void
  /** Connects a model for one treatment. */
  onAddConnection: (treatment: Treatment) => void
  openTreatment: Treatment | null
  onTreatmentOpened: () => void
  onNotes: () => void
  onLiteracy: () => void
}

export function SettingsView(_: SettingsViewProps) {
  return <Later title="shell.view.settings" />
}
