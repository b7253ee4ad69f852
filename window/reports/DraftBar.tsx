import type { ReactNode } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { nextReportNumber } from '../store/reports/issueReport.ts'
import { useDesk } from '../store/state.ts'
import './DraftBar.css'

interface DraftBarProps {
  draft: ReportDraft
  headline: string
  hint: string
  /** A line below the hint. */
  more?: ReactNode
  /** The phase's buttons. */
  children: ReactNode
  /** What is still missing, beside the button that waits for it. */
  obstacles?: readonly Obstacle[]
}

export interface Obstacle {
  text: string
  /** Leads to where it is mended. */
  onMend: () => void
}

/** Where a report in preparation stands, and what can be done with it now. */
export function DraftBar({ draft, headline, hint, more, children, obstacles = [] }: DraftBarProps) {
  const t = useText()
  const next = useDesk(nextReportNumber)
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
      <div>
        <div className="draft-buttons">{children}</div>
        {obstacles.map(({ text, onMend }) => (
          <Button key={text} kind="link" className="draft-obstacle" title={text} onClick={onMend}>
            {typeset(text)}
          </Button>
        ))}
      </div>
    </header>
  )
}
