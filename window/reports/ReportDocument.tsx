import type { ActionView, Firm, IsoDay, Report, SiteRecord } from '../../core/records.ts'
import { typeset } from '../look/typeset.tsx'
import { formatDate } from '../store/days.ts'
import { useText } from '../store/language.ts'
import './ReportDocument.css'

export interface ReportDocumentProps {
  report: Report
  firm: Firm
  site: SiteRecord
  /** The actions that the report opened. */
  newActions: { ref: string; description: string; owner: string; trade: string; deadline?: IsoDay }[]
  postponed: ActionView[]
  recipients: number
  /** Who signs a report that has no signatory of its own. */
  coordinatorName?: string
  coordinatorTitle?: string
  status: 'issued' | 'draft'
}

/** One report as its A4 document. */
export function ReportDocument({ report, site }: ReportDocumentProps) {
  const t = useText()
  return (
    <article className="report-document" lang={report.language ?? 'fr'}>
      <p className="over-title">{`${report.reference} · ${site.name}`}</p>
      <h2 className="worksheet-title">{typeset(report.title)}</h2>
      <p className="report-document-day">{formatDate(report.date)}</p>
      <p className="prose">{typeset(report.summary)}</p>
      <p className="report-document-later">{t('shell.later')}</p>
    </article>
  )
}
