import type { Report } from '../siteRecords.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'

export function lastMeetingReport(ctx: Pick<WorksheetContext, 'reports'>): Report | undefined {
  return ctx.reports
    .filter((report) => report.status !== 'draft' && report.type === 'site-meeting')
    .reduce<Report | undefined>((last, report) => (last && last.number >= report.number ? last : report), undefined)
}

/** The issued reports of any type numbered after a report, all of them without one. */
export function issuedReportsAfter(ctx: Pick<WorksheetContext, 'reports'>, base?: Pick<Report, 'number'>): Report[] {
  return ctx.reports
    .filter((report) => report.status !== 'draft' && (!base || report.number > base.number))
    .sort((a, b) => a.number - b.number)
}
