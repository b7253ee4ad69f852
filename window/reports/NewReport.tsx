import { useLayoutEffect, useRef } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { firstControl, isFocusLost } from '../look/useFocusAfter.ts'
import { useDesk } from '../store/state.ts'
import { IssueOutcome } from './IssueOutcome.tsx'
import { ReportProgress } from './ReportProgress.tsx'
import { DraftEditor } from './DraftEditor.tsx'
import { NewReportForm } from './NewReportForm.tsx'
import './NewReport.css'

interface NewReportProps {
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
  const step = useRef<HTMLDivElement>(null)
  // The button that led here has gone. A page that opens with a report leaves the keyboard at its top.
  useLayoutEffect(() => {
    if (!isFocusLost() || navigator.userActivation?.hasBeenActive === false) return
    const places = BEGINNINGS[phase].map((place) => firstControl(step.current!.querySelector(place)))
    places.find(Boolean)?.focus({ preventScroll: true })
  }, [phase])

  function content() {
    if (phase === 'run') return <ReportProgress draft={draft} />
    if (phase === 'sheet' && composition) return <DraftEditor draft={draft} composition={composition} />
    if (phase !== 'issued') return <NewReportForm {...{ draft, onSettings, onClose }} />
    return <IssueOutcome draft={draft} onClose={() => (frozenReport ? onIssued(frozenReport.id) : onClose())} />
  }

  return (
    <div className={`new-report at-${phase}`} key={siteId} ref={step}>
      {content()}
    </div>
  )
}

/** Where each step begins for the keyboard: at the first of these that is there and can be used. */
const BEGINNINGS = {
  source: ['.report-failure', '.main', '.source-rows'],
  run: ['.draft-buttons'],
  sheet: ['.draft-fields'],
  issued: ['.main'],
} satisfies Record<ReportDraft['phase'], string[]>
