/*
 * Builds the props of the report document from a stored report, the site and firm handed in, and
 * the register. Only the actions can come from the report's own frozen copy; site and firm are
 * those the caller gives.
 */
import type { ActionEntry, ActionView, FirmMember, Report } from '../../core/records.ts'
import { reportSections } from '../../core/register/register.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import type { SiteState } from '../../core/siteState.ts'
import type { NewActionRow } from './ActionTables.tsx'
import type { ReportDocumentProps } from './ReportDocument.tsx'

type Sheet = Pick<SiteState, 'site' | 'firm'>

/** A stored report shows the register that it froze. One without any is read against the register given. */
export function storedDocument(report: Report, { site, firm }: Sheet, register: ActionView[]): ReportDocumentProps {
  const { opened, carriedOver } = report.frozenActions ?? reportSections(register, report.number)
  // False for all but the demo site, so the spread below adds no coordinator props there.
  const coordinator = site.id === DEMO_SITE_ID && coordinatorOf({ site, firm })
  return {
    report,
    firm,
    site,
    newActions: opened.map(rowOf),
    postponed: carriedOver,
    recipients: report.diffusionCount ?? 0,
    ...(coordinator && { coordinatorName: coordinator.name, coordinatorTitle: coordinator.role }),
    status: report.status === 'issued' ? 'issued' : 'draft',
  }
}

export function rowOf({ ref, description, owner, tradeCode, deadline }: ActionEntry): NewActionRow {
  // An action without a deadline gets no such key at all.
  return { ref, description, owner, trade: tradeCode, ...(deadline && { deadline }) }
}

/** Who signs for the firm on this site. */
export function coordinatorOf({ site, firm }: Sheet): FirmMember | undefined {
  // If the site's referent is no longer among the members, the first member stands in. A firm
  // without members gives undefined.
  return firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
}
