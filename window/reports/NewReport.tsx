import type { ReportDraft } from '../../core/siteState.ts'
import { useDesk } from '../store/state.ts'
import { IssueOutcome } from './IssueOutcome.tsx'
import { ReportProgress } from './ReportProgress.tsx'
import { DraftEditor } from './DraftEditor.tsx'
import { NewReportForm } from './NewReportForm.tsx'
import './NewReport.css'

export interface NewReportProps {
  draft: ReportDraft
  /** The settings hold what a report needs beforehand. */
  onSettings: () => void
  /** The draft is given up. */
  onClose: () => void
  onIssued: (reportId: string) => void
}

/** A report in preparation, from the meeting's recording to its issue. It shows the phase that its draft is in. */
export function NewReport({ draft, onSettings, onClose, onIssued }: NewReportProps) {
  const siteId = useDesk((state) => state.site.id)
  const { phase, composition, frozenReport } = draft

  function content() {
    if (phase === 'run') return <ReportProgress draft={draft} />
    if (phase === 'sheet' && composition) return <DraftEditor draft={draft} composition={composition} />
    if (phase !== 'issued') return <NewReportForm {...{ draft, onSettings, onClose }} />
    return <IssueOutcome draft={draft} onClose={() => (frozenReport ? onIssued(frozenReport.id) : onClose())} />
  }

  return (
    <div className={`new-report at-${phase}`} key={siteId}>
      {content()}
    </div>
  )
}
