import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { Empty } from '../look/Page.tsx'
import { useText } from '../store/language.ts'

export interface NewReportProps {
  draft: ReportDraft
  /** The settings hold what a report needs beforehand. */
  onSettings: () => void
  /** The draft is given up. */
  onClose: () => void
  onIssued: (reportId: string) => void
}

/** A report in preparation, from the meeting's recording to its issue. */
export function NewReport({ onClose }: NewReportProps) {
  const t = useText()
  return (
    <>
      <Empty sentence={t('shell.later')} />
      <Button onClick={onClose}>{t('common.close')}</Button>
    </>
  )
}
