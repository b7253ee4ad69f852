import type { ReactNode } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { nextReportNumber } from '../store/reports/issueReport.ts'
import { useDemo } from '../store/state.ts'
import './DraftBar.css'

interface DraftBarProps {
  draft: ReportDraft
  headline: string
  hint: string
  /** A line below the hint. */
  more?: ReactNode
  /** The phase's buttons. */
  children: ReactNode
}

/** Where a report in preparation stands, and what can be done with it now. */
export function DraftBar({ draft, headline, hint, more, children }: DraftBarProps) {
  const t = useText()
  const next = useDemo(nextReportNumber)
  const number = (draft.frozenReport ?? draft.composition?.report)?.number ?? next
  return (
    <header className="draft-bar">
      <p className="over-title">{number ? t('report.gate.eyebrow', { number }) : t('report.list.new')}</p>
      <h2 className="worksheet-title">{typeset(headline)}</h2>
      <div className="draft-hint">
        <p className="intro" aria-live="polite">
          {typeset(hint)}
        </p>
        {more}
      </div>
      <div className="draft-buttons">{children}</div>
    </header>
  )
}
