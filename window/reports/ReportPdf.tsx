import { useEffect, useState } from 'react'
import type { PrintedSite } from '../../bridge/bridgeRecords.ts'
import type { Report } from '../../core/siteRecords.ts'
import { deriveRegister } from '../../core/register/register.ts'
import { translator } from '../../locales/text.ts'
import { bridge } from '../store/bridge.ts'
import { setLanguage, t } from '../store/interfaceLanguage.ts'
import { ReportDocument } from './ReportDocument.tsx'
import { storedDocument } from './reportOnPaper.ts'
import './ReportPdf.css'

const LAID_OUT_MS = 150

/** One report as its A4 document, in a hidden page of its own. The main part prints it once it has marked itself. */
export function ReportPrint({ siteId, reportId }: { siteId: string; reportId: string }) {
  const [stored, setStored] = useState<PrintedSite | null>(null)

  useEffect(() => {
    let wanted = true
    const show = (site: PrintedSite | null): void => {
      if (!wanted) return
      setLanguage(site?.report?.language ?? 'fr')
      setStored(site)
    }
    bridge()
      .loadReport(siteId, reportId)
      .then(show, () => {})
    return () => void (wanted = false)
  }, [siteId, reportId])

  useEffect(() => {
    if (!stored) return
    const { report } = stored
    let wanted = true
    document.title = report ? printDocumentTitle(report) : t('report.document.notFound')
    // For the foot of each page, as a style sheet's text.
    document.documentElement.style.setProperty('--reference', JSON.stringify(report?.reference ?? ''))
    async function mark(): Promise<void> {
      await new Promise((resolve) => setTimeout(resolve, LAID_OUT_MS))
      // A face is only asked for once a layout has needed it.
      document.body.getBoundingClientRect()
      await document.fonts.ready
      if (wanted) document.documentElement.dataset.print = report ? 'ready' : 'not-found'
    }
    void mark()
    return () => void (wanted = false)
  }, [stored])

  if (!stored) return null
  const { report, actions, today } = stored
  return (
    <div className="report-print">
      {report ? (
        <ReportDocument {...storedDocument(report, stored, deriveRegister(actions, today))} />
      ) : (
        <p>{t('report.document.notFound')}</p>
      )}
    </div>
  )
}

function printDocumentTitle({ reference, number, language = 'fr' }: Report): string {
  return `${reference} — ${translator(language)('report.document.title', { number })}`
}
