import { reportFile } from '../../../core/siteFolderNames.ts'
import type { Report } from '../../../core/siteRecords.ts'
import { translator } from '../../../locales/text.ts'
import { announceIssued } from '../../reports/inviteAfterFirstReport.ts'
import { printReason } from '../../reports/explainReportFailure.ts'
import { bridge } from '../../store/bridge.ts'
import { t } from '../../store/interfaceLanguage.ts'
import { persistNow } from '../../store/autosave.ts'
import { toast } from '../../store/showNotices.ts'

/** Prints an issued report once more into its site's folder, in the report's own language, and shows the file. */
export async function savePdf(report: Report, dir: string): Promise<void> {
  const { id: reportId, siteId, reference, language: locale = 'fr' } = report
  const validatedBy = report.signatory?.name || translator(locale)('report.document.coordinatorFallback')
  let path: string
  try {
    // The page that prints reads what is stored.
    await persistNow()
    path = await bridge().printReport({ siteId, reportId, dir, reference, validatedBy, locale })
  } catch (error) {
    return toast(t('report.toast.pdfFailed'), printReason(error))
  }
  toast(t('report.toast.pdfSaved'), reportFile(reference), 'ok')
  void bridge()
    .reveal(path)
    .catch(() => {})
  await announceIssued({ siteId, reportId, dir })
}
