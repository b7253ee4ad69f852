/*
 * Shows one report as a document and, if it is issued and the desk is in real mode, what can still
 * be done with it. Sending is left to the caller through onSend, while the PDF button calls
 * savePdf itself. The invitation comes above both when the store's firstIssued points at this very
 * report.
 */
import { Mail, Printer } from 'lucide-react'
import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { Report } from '../../../core/siteRecords.ts'
import { Button } from '../../look/Button.tsx'
import { ReportDocument } from '../../reports/ReportDocument.tsx'
import { storedDocument } from '../../reports/reportOnPaper.ts'
import { bridge } from '../../store/bridge.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { folderOf } from '../../store/site/catalogEntry.ts'
import { registerOf, useDesk } from '../../store/state.ts'
import { FirstReportInvitation } from './FirstReportInvitation.tsx'
import { savePdf } from './reprintPdf.ts'
import './ReportViewer.css'

interface ReportViewerProps {
  report: Report
  /** For a report that has not left, or perhaps. */
  onSend: (report: Report) => Promise<void>
}

export const ReportViewer = memo(function ReportViewer({ report, onSend }: ReportViewerProps) {
  const real = useDesk((state) => state.mode === 'real')
  // Both ids must match, as the invitation belongs to one report of one site. Without a
  // firstIssued the first comparison is already false, so the second never reads from null.
  const invited = useDesk(
    ({ firstIssued, site }) => firstIssued?.siteId === site.id && firstIssued.reportId === report.id,
  )
  const t = useText()
  const issued = report.status === 'issued'
  const viewer = useRef<HTMLDivElement>(null)
  // The list stays in view while a report is read. The next one begins at its top.
  useLayoutEffect(() => {
    // A negative top means that the viewer's beginning has been scrolled out above the window.
    // Otherwise the page is left where it is.
    if (viewer.current!.getBoundingClientRect().top < 0) viewer.current!.scrollIntoView()
  }, [report.id])
  return (
    <div className="report-viewer" ref={viewer}>
      {real && issued && invited && <FirstReportInvitation />}
      {real && issued && (
        <div className="report-viewer-buttons">
          {report.unsent && (
            <Button icon={Mail} onClick={() => void onSend(report)}>
              {t('report.list.send')}
            </Button>
          )}
          <PdfButton report={report} />
        </div>
      )}
      <Document report={report} />
    </div>
  )
})

function PdfButton({ report }: { report: Report }) {
  const t = useText()
  const dir = useDesk(folderOf)
  const [printing, setPrinting] = useState(false)
  // Without a folder or the native bridge there is nowhere to print to. This return stands after
  // the hooks, which must run in the same order at each render.
  if (!dir || !bridge().native) return null

  async function print(folder: string): Promise<void> {
    // Disables the button until savePdf is through, so a second click cannot start the same print
    // again. A failed print ends in a notice inside savePdf and does not reject, so the button is
    // freed then too.
    setPrinting(true)
    await savePdf(report, folder)
    setPrinting(false)
  }

  return (
    <Button icon={Printer} disabled={printing} onClick={() => void print(dir)}>
      {t('report.list.savePdf')}
    </Button>
  )
}

/** An issued report shows the register that it froze. One without any is read against today's. */
function Document({ report }: { report: Report }) {
  const site = useDesk((state) => state.site)
  const firm = useDesk((state) => state.firm)
  // For a report with frozen actions the selector gives null whatever happens in the register, so
  // changes there do not redraw it. The empty list below only fills the argument in that case.
  const today = useDesk((state) => (report.frozenActions ? null : registerOf(state)))
  const props = useMemo(() => storedDocument(report, { site, firm }, today ?? []), [report, site, firm, today])
  return <ReportDocument {...props} />
}
