import type { ActionEntry, ActionView, Firm, FirmMember, Report } from '../../core/siteRecords.ts'
import { reportSections } from '../../core/reports/actionsInReport.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import type { SiteState } from '../../core/siteState.ts'
import { inEitherLanguage } from '../store/inEitherLanguage.ts'
import type { NewActionRow } from './ActionTables.tsx'
import type { ReportDocumentProps } from './ReportDocument.tsx'

type Sheet = Pick<SiteState, 'site' | 'firm'>

/** A stored report shows what it froze. One that froze nothing is read against the site and the register given. */
export function storedDocument(report: Report, now: Sheet, register: ActionView[]): ReportDocumentProps {
  const { site, firm } = report.frozenSheet ?? now
  const { opened, carriedOver } = report.frozenActions ?? reportSections(register, report.number)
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

/** A practice whose name the user has not given has none on paper. */
export function firmOnPaper(firm: Firm): Firm {
  const { name, footerLine } = firm.branding
  const placeholders = inEitherLanguage('store.defaultFirmName')
  if (!placeholders.includes(name)) return firm
  const line = placeholders.includes(footerLine) ? '' : footerLine
  return { ...firm, branding: { ...firm.branding, name: '', footerLine: line } }
}

export function rowOf({ ref, description, owner, tradeCode, deadline }: ActionEntry): NewActionRow {
  return { ref, description, owner, trade: tradeCode, ...(deadline && { deadline }) }
}

/** Who signs for the firm on this site. */
export function coordinatorOf({ site, firm }: Sheet): FirmMember | undefined {
  return firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
}
