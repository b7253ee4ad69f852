/*
 * Draws the reports in the order in which they come, as buttons that hand their id to onSelect.
 * The selection belongs to the caller: it comes back as selected and marks one line with
 * aria-current, by which revealChosen then finds that line in the DOM. The lines are memoized, so
 * a new selection redraws only the two concerned, provided that onSelect keeps its identity.
 */
import { memo, useLayoutEffect, useRef } from 'react'
import type { Report } from '../../../core/siteRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { classes } from '../../look/classes.ts'
import { Empty } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import './ReportList.css'

interface ReportListProps {
  reports: Report[]
  selected: string | undefined
  onSelect: (id: string) => void
}

export const ReportList = memo(function ReportList({ reports, selected, onSelect }: ReportListProps) {
  const t = useText()
  const list = useRef<HTMLUListElement>(null)
  // Runs once the new aria-current is in the DOM but before the browser paints, so no jump is
  // seen. It depends on selected alone: a change in the reports does not move the list.
  useLayoutEffect(() => revealChosen(list.current), [selected])
  if (reports.length === 0) return <Empty sentence={t('report.list.empty')} />
  return (
    <ul ref={list} className="report-list" aria-label={t('report.list.title')}>
      {reports.map((report) => (
        <li key={report.id}>
          <ReportLine report={report} chosen={report.id === selected} onSelect={onSelect} />
        </li>
      ))}
    </ul>
  )
})

/** A link may lead to a report far down the list. Only the list moves, and never under a click. */
function revealChosen(list: HTMLElement | null): void {
  const line = list?.querySelector<HTMLElement>('[aria-current]')
  // No line is found when nothing is selected or the id is not among the reports. The list itself
  // is null when the empty sentence was drawn instead.
  if (!list || !line) return
  const { top, bottom } = line.getBoundingClientRect()
  // Scrolls only when the line ends above the list or begins below the window. In a window 800
  // high, a line at 790 stays where it is and one at 900 is brought up. A line under the pointer
  // meets neither condition.
  if (bottom < list.getBoundingClientRect().top || top > window.innerHeight) list.scrollTop = line.offsetTop
}

interface ReportLineProps {
  report: Report
  chosen: boolean
  onSelect: (id: string) => void
}

const ReportLine = memo(function ReportLine({ report, chosen, onSelect }: ReportLineProps) {
  const t = useText()
  const { id, reference, title, type, summary, date } = report
  return (
    <button
      type="button"
      className={classes('report-line', chosen && 'chosen')}
      aria-current={chosen || undefined}
      onClick={() => onSelect(id)}
    >
      <span className="ref">{reference}</span>
      <time className="second-line" dateTime={date}>
        {formatDateShort(date)}
      </time>
      <span className="report-line-title">{typeset(title)}</span>
      <span className="report-line-summary">{typeset(`${t(`labels.reportType.${type}`)} — ${summary}`)}</span>
      <span className={classes('smallest', report.unsent && 'report-line-unsent')}>{statusOf(report, t)}</span>
    </button>
  )
})

/** A report that nobody has received does not pass for sent. */
function statusOf({ status, unsent, diffusionCount }: Report, t: Translate): string {
  // Only issued reports get past this line, so a draft is never called unsent.
  if (status !== 'issued') return t(`labels.reportStatus.${status}`).toLowerCase()
  if (unsent) return t(unsent === 'surely' ? 'report.list.unsent' : 'report.list.perhapsSent')
  // A count of 0, or none, falls back to the plain label of the status.
  return diffusionCount
    ? t('report.list.issuedRecipients', { count: diffusionCount })
    : t(`labels.reportStatus.${status}`).toLowerCase()
}
