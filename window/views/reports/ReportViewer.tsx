import { Printer } from 'lucide-react'
import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { Report } from '../../../core/records.ts'
import { reportSections } from '../../../core/register.ts'
import { Button } from '../../look/Button.tsx'
import { ReportDocument } from '../../reports/ReportDocument.tsx'
import { bridge } from '../../store/bridge.ts'
import { useText } from '../../store/language.ts'
import { type DeskState, registerOf, useDemo } from '../../store/state.ts'
import { FirstReportInvitation } from './FirstReportInvitation.tsx'
import { savePdf } from './pdf.ts'

export const ReportViewer = memo(function ReportViewer({ report }: { report: Report }) {
  const real = useDemo((state) => state.mode === 'real')
  const invited = useDemo(
    ({ firstIssued, site }) => firstIssued?.siteId === site.id && firstIssued.reportId === report.id,
  )
  const issued = report.status === 'issued'
  const viewer = useRef<HTMLDivElement>(null)
  // The list stays in view while a report is read. The next one begins at its top.
  useLayoutEffect(() => {
    if (viewer.current!.getBoundingClientRect().top < 0) viewer.current!.scrollIntoView()
  }, [report.id])
  return (
    <div className="report-viewer" ref={viewer}>
      {real && issued && invited && <FirstReportInvitation />}
      {real && issued && <PdfButton report={report} />}
      <Document report={report} />
    </div>
  )
})

function PdfButton({ report }: { report: Report }) {
  const t = useText()
  const dir = useDemo(folderOf)
  const [printing, setPrinting] = useState(false)
  if (!dir || !bridge().native) return null

  async function print(folder: string): Promise<void> {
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

function folderOf({ catalog, site }: DeskState): string | null {
  return catalog.find(({ id }) => id === site.id)?.dir ?? null
}

/** An issued report shows the register that it froze. One without any is read against today's. */
function Document({ report }: { report: Report }) {
  const site = useDemo((state) => state.site)
  const firm = useDemo((state) => state.firm)
  const demo = useDemo((state) => state.mode === 'demo')
  const today = useDemo((state) => (report.frozenActions ? null : registerOf(state)))
  const { newActions, postponed } = useMemo(() => {
    const { opened, carriedOver } = report.frozenActions ?? reportSections(today ?? [], report.number)
    return {
      newActions: opened.map(({ ref, description, owner, tradeCode, deadline }) => ({
        ref,
        description,
        owner,
        trade: tradeCode,
        ...(deadline && { deadline }),
      })),
      postponed: carriedOver,
    }
  }, [report, today])
  const coordinator = firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
  return (
    <ReportDocument
      report={report}
      firm={firm}
      site={site}
      newActions={newActions}
      postponed={postponed}
      recipients={report.diffusionCount ?? 0}
      {...(demo && coordinator && { coordinatorName: coordinator.name, coordinatorTitle: coordinator.role })}
      status={report.status === 'issued' ? 'issued' : 'draft'}
    />
  )
}
