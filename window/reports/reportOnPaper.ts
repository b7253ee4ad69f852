/*
 * Turns a stored report into the props of the printed document. Sheet and actions fall back
 * separately: a report that froze only its actions still takes site and firm from the current
 * sheet.
 */
import type { ActionEntry, ActionView, Report } from '../../core/siteRecords.ts'
import { reportSections } from '../../core/reports/actionsInReport.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import type { NewActionRow } from './ReportActionTables.tsx'
import type { ReportDocumentProps } from './ReportDocument.tsx'
import { coordinatorOf, firmOnPaper, type Sheet } from './reportSignature.ts'

/** A stored report shows what it froze. One that froze nothing is read against the site and the register given. */
export function storedDocument(report: Report, now: Sheet, register: ActionView[]): ReportDocumentProps {
  const { site, firm } = report.frozenSheet ?? now
  const { opened, carriedOver } = report.frozenActions ?? reportSections(register, report.number)
  // Only the demo site names its coordinator here. Elsewhere this is false and the two props are
  // left out.
  const coordinator = site.id === DEMO_SITE_ID && coordinatorOf({ site, firm })
  return {
    report,
    firm: firmOnPaper(firm),
    site,
    newActions: opened.map(rowOf),
    postponed: carriedOver,
    recipients: report.diffusionCount ?? 0,
    ...(coordinator && { coordinatorName: coordinator.name, coordinatorTitle: coordinator.role }),
    status: report.status === 'issued' ? 'issued' : 'draft',
  }
}

export function rowOf({ ref, description, owner, tradeCode, deadline }: ActionEntry): NewActionRow {
  // The trade code is passed on as it is, and an empty deadline leaves the key out.
  return { ref, description, owner, trade: tradeCode, ...(deadline && { deadline }) }
}
