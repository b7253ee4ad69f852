import type { ReportPrintRequest } from '../../bridge/bridgeRecords.ts'
import { base, catalog } from '../app/engine.ts'
import { track } from '../app/tellFeatures.ts'
import { shell } from '../app/runningShell.ts'
import { provenanceOf } from '../models/whichModelWrote.ts'
import { filePdf } from './savePdfAndRecording.ts'
import { markPdf, type ReportMark } from './pdfProperties.ts'
import { printPage } from './printHiddenPage.ts'
import { storedReport } from './storedReports.ts'

/** Prints a stored report, marks it and files it in its site's folder. */
export async function printReport(request: ReportPrintRequest): Promise<string> {
  const { siteId, reportId, dir, reference } = request
  const site = catalog().find(({ id }) => id === siteId)
  const report = storedReport(base(), siteId, reportId)
  const example = site?.tutorial && report?.example
  const provenance = provenanceOf()
  const revision = reference || 'v1'
  // The print at its issue may never have come this far.
  const operationIds = request.operationIds ?? report?.operationIds ?? []
  for (const operationId of operationIds) provenance.attach(reportId, revision, operationId, siteId)
  // Named in the PDF that is sent as in every later print of it.
  const validatedBy = request.validatedBy ?? (report?.status === 'issued' && report.signatory?.name)
  const mark: ReportMark = {
    appVersion: shell().version,
    reference,
    ...(typeof validatedBy === 'string' && { validatedBy }),
    ...(example !== 'prepared' && provenance.attribution(reportId, revision, 'report')),
    ...(example && { example }),
    locale: request.locale === 'en' ? 'en' : 'fr',
  }
  const pdf = await markPdf(await printPage(siteId, reportId), mark)
  const path = await filePdf(base(), dir, { status: 'draft', ...report, siteId, reference }, pdf)
  if (site && !site.tutorial) track('cr_exported')
  return path
}
