import { Later } from '../../shell/Later.tsx'
import type { ConnectEntry, RegisterFocus } from '../../shell/requests.ts'

export interface RegisterViewProps {
  onAsk: (question: string) => void
  onConnectModel: (entry: ConnectEntry) => void
  focus: RegisterFocus | null
}

export function RegisterView(_: RegisterViewProps) {
  return <Later title="shell.view.register" />
}
