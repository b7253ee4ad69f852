import { isMark, readDocument } from '../../bridge/recordMarks.ts'
import type { PrintedSite } from '../../bridge/bridgeRecords.ts'
import type { ActionEntry, Report } from '../../core/siteRecords.ts'
import { isCurrentState, type SiteState } from '../../core/siteState.ts'
import type { Base } from '../app/database.ts'

// What reports need of a site's stored document. Its pieces, which are nearly all of it, are never read.

export function storedReport(base: Base, siteId: string, reportId: string): Report | null {
  for (const item of outline(base, siteId)?.reports ?? []) {
    const report = isMark(item) ? (JSON.parse(base.records.read(siteId, item)[0] ?? 'null') as Report | null) : item
    if (report?.id === reportId) return report
  }
  return null
}

export function storedActions(base: Base, siteId: string): ActionEntry[] {
  const list = base.getDocField('state', siteId, 'actions')
  return typeof list === 'string' ? (JSON.parse(list) as ActionEntry[]) : []
}

/** Null for a site without a document that this version reads. */
export function printedSite(base: Base, siteId: string, reportId: string): PrintedSite | null {
  const document = outline(base, siteId)
  if (!isCurrentState(document)) return null
  const { firm, site, today } = document
  const report = storedReport(base, siteId, reportId)
  return { firm, site, today, report, actions: report && !report.frozenActions ? storedActions(base, siteId) : [] }
}

/** The document with marks in the place of its records. */
function outline(base: Base, siteId: string): Partial<SiteState> | null {
  const json = base.getText('state', siteId)
  return json === null ? null : (readDocument(json) as Partial<SiteState>)
}
