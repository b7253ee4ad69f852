/*
 * Joins the reading of a site's reports and the preparation of a new one on one screen. The draft
 * lives in the store, while local state says which report is selected, whether the draft is set
 * aside and which link was followed last. A draft that is not hidden takes the whole place;
 * otherwise the list and the viewer are drawn. Links, the list and the buttons all work by
 * changing these few values.
 */
import { useCallback, useState } from 'react'
import type { Report } from '../../../core/siteRecords.ts'
import { Button } from '../../look/Button.tsx'
import { Empty, PageHead } from '../../look/Page.tsx'
import { useFocusAfter } from '../../look/useFocusAfter.ts'
import { loadWhenOpened } from '../../shell/loadWhenOpened.tsx'
import type { ReportRequest } from '../../shell/screenRequests.ts'
import { openSettings } from '../../shell/openScreen.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { clearReportDraft, openReportDraft } from '../../store/reports/reportDrafts.ts'
import { getState, useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { ReportList } from './ReportList.tsx'
import { ReportViewer } from './ReportViewer.tsx'
import './Reports.css'

const NewReport = loadWhenOpened(async () => (await import('../../reports/NewReport.tsx')).NewReport)

interface ReportsViewProps {
  /** A report that a link led to. */
  open: ReportRequest | null
}

/** The site's reports beside the one that is read, or the report in preparation in their place. */
export function ReportsView({ open }: ReportsViewProps) {
  const t = useText()
  const site = useDesk((state) => state.site)
  const real = useDesk((state) => state.mode === 'real')
  const reports = useDesk((state) => state.reports)
  const draft = useDesk((state) => state.reportDraft)
  // Worked out at the first render only, so a report that arrives later does not move the
  // selection by itself.
  const [selected, setSelected] = useState(() => latest(reports)?.id)
  /** The draft gives way to a report that a link led to. */
  const [draftHidden, setDraftHidden] = useState(false)
  const [honoured, setHonoured] = useState(0)

  // A link counts for its own site and until its number has been honoured. After link 3 is
  // followed, further renders with the same link leave the user's own choice alone.
  const wanted = open && open.siteId === site.id && open.n !== honoured ? open : null
  // Setting state while rendering makes React render again at once, and setHonoured is what ends
  // this: wanted is null in the next pass. A link to an unknown id is not marked as honoured, so
  // it is still followed if its report appears later.
  if (wanted && reports.some(({ id }) => id === wanted.id)) {
    setHonoured(wanted.n)
    setSelected(wanted.id)
    setDraftHidden(true)
  }

  const isPreparing = draft !== null && !draftHidden
  // Whoever has left it goes on at the report that was issued, or where the next one begins.
  const next = useFocusAfter<HTMLDivElement>(isPreparing)

  function prepare(): void {
    openReportDraft()
    setDraftHidden(false)
    // With nothing selected, a draft that is cancelled later leads to the hint and not back to the
    // report read before.
    setSelected(undefined)
  }

  const sendAfterAll = useCallback(
    async (unsent: Report): Promise<void> => {
      const { reopen } = await import('../../reports/issueAndSend.ts')
      // Read from the store after the import, not from the render, so the answer is current and
      // the callback needs no dependency on the draft. A draft that already holds this report is
      // only shown again; otherwise reopen decides, and its refusal becomes the notice.
      const isOpen = getState().reportDraft?.frozenReport?.id === unsent.id
      if (isOpen || reopen(unsent)) setDraftHidden(false)
      else toast(t('report.list.notNow'), t('report.list.notNowDetail'))
    },
    [t],
  )

  if (isPreparing) {
    return (
      <div className="scroller" key={draft.phase}>
        <div className="page reports-page">
          <NewReport
            draft={draft}
            onSettings={openSettings}
            onClose={() => clearReportDraft(site.id)}
            onIssued={(id) => {
              clearReportDraft(site.id)
              setSelected(id)
              // The next one may have waited beneath it.
              setDraftHidden(true)
            }}
          />
        </div>
      </div>
    )
  }

  // An id that has left the list gives undefined, and the hint takes the viewer's place.
  const report = reports.find(({ id }) => id === selected)
  // The element that next refers to changes with what is shown: the list and viewer when a report
  // is read, the whole page otherwise.
  return (
    <div className="scroller" ref={report ? null : next}>
      <div className="page reports-page">
        <PageHead
          over={t('report.list.eyebrow', { code: site.code })}
          title={t('report.list.title')}
          intro={t('report.list.intro')}
          side={
            real && (
              <Button kind="main" onClick={prepare}>
                {t(draft ? 'report.list.resume' : 'report.list.new')}
              </Button>
            )
          }
        />
        <div className="reports" ref={report ? next : null}>
          <ReportList reports={reports} selected={report?.id} onSelect={setSelected} />
          {report && <ReportViewer key={report.id} report={report} onSend={sendAfterAll} />}
          {!report && reports.length > 0 && <Empty sentence={t('report.list.openHint')} />}
        </div>
      </div>
    </div>
  )
}

function latest(reports: Report[]): Report | undefined {
  // A sorted copy is needed because sort would reorder the store's own array. Numbers 3, 5 and 4
  // give the report with 5, and an empty list gives undefined.
  return reports.toSorted((a, b) => b.number - a.number)[0]
}
