import type { ConnectEntry } from '../../shell/requests.ts'

interface FirstStepsProps {
  onSettings: () => void
  onConnectModel: (entry: ConnectEntry) => void
  onLiteracy?: () => void
}

/** What a newcomer still has to do, on top of the dossier's home. */
export function FirstSteps(_: FirstStepsProps) {
  return null
}
