/*
 * Lists names by status in one or two paragraphs: the first always stands, with a dash for nobody,
 * the second only when someone is excused or absent.
 */
import type { ReportAttendee } from '../../core/siteRecords.ts'
import type { Translate } from '../../locales/text.ts'

/** Who came to the meeting, who was excused and who was missing, in the report's document. */
export function Attendance({ attendees, t }: { attendees: ReportAttendee[]; t: Translate }) {
  // The three results keep the order of the wanted statuses. Company wins over role, and without
  // either the name stands alone.
  const [present, excused, absent] = (['present', 'excused', 'absent'] as const).map((wanted) =>
    attendees
      .filter(({ status }) => status === wanted)
      .map(({ name, company, role }) => (company || role ? `${name} (${company || role})` : name))
      .join(', '),
  )
  return (
    <>
      <p>
        <b>{t('report.document.present')}</b> {present || '—'}.
      </p>
      {(excused || absent) && (
        <p>
          {excused && <b>{t('report.document.excused')}</b>}
          {excused && ` ${excused}. `}
          {absent && <b>{t('report.document.absent')}</b>}
          {absent && ` ${absent}.`}
        </p>
      )}
    </>
  )
}
