import type { Report } from '../../../core/records.ts'
import { translator } from '../../../locales/text.ts'
import { reason } from '../../reports/reason.ts'
import { bridge, failureText } from '../../store/bridge.ts'
import { t } from '../../store/language.ts'
import { persistNow } from '../../store/saving.ts'
import { markFirstIssued } from '../../store/site/firstSteps.ts'
import { toast } from '../../store/toasts.ts'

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
    return toast(t('report.toast.pdfFailed'), reason(error))
  }
  toast(t('report.toast.pdfSaved'), t('report.toast.pdfSavedDetail', { reference }), 'ok')
  void bridge()
    .reveal(path)
    .catch(() => {})
  await announce({ siteId, reportId, dir })
}

/** A report is counted once for each of its contents, however often it is printed. */
async function announce(issue: { siteId: string; reportId: string; dir: string }): Promise<void> {
  try {
    const { ordinal } = await bridge().reportIssued(issue)
    if (ordinal === 'first') markFirstIssued(issue.siteId, issue.reportId)
  } catch (error) {
    await bridge()
      .logEntry('report:issued', failureText(error))
      .catch(() => {})
  }
}
