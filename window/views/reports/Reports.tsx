import { Later } from '../../shell/Later.tsx'
import type { ReportRequest } from '../../shell/requests.ts'

export interface ReportsViewProps {
  request: ReportRequest | null
  onSettings: () => void
}

export function ReportsView(_: ReportsViewProps) {
  return <Later title="shell.view.reports" />
}
