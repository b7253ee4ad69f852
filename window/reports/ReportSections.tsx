/*
 * Turns a report's contents into an ordered list of titles and rendered bodies, leaving out what
 * is empty. sectionsOf builds every candidate first, with a falsy value for one that has nothing
 * to say, and filters afterwards. Actions go to the two tables, and attendance and the next
 * meeting have helpers of their own. Numbering is left to the caller, which sees only the sections
 * that remain.
 */
import type { ReactNode } from 'react'
import { formatDate } from '../../core/dates.ts'
import { placeOf } from '../../core/reports/defectPlace.ts'
import type { ActionView, Language, NextMeetingSlot, Report, ReportAttendee } from '../../core/siteRecords.ts'
import type { Translate } from '../../locales/text.ts'
import { typeset } from '../look/typeset.tsx'
import { CarriedOverTable, type NewActionRow, NewActionTable } from './ReportActionTables.tsx'

export interface ReportContents {
  report: Report
  /** The actions that the report opened. */
  newActions: NewActionRow[]
  /**
   * Listed in the table of carried-over actions, apart from the new ones.
   */
  postponed: ActionView[]
}

/** The sections that have something to say, each under its title. */
export function sectionsOf({ report, newActions, postponed }: ReportContents, t: Translate): [string, ReactNode][] {
  // Blockers and language may be missing on a report, and count as none and as French.
  const { attendees, summary, decisions, defects, blockers = [], nextMeeting, language = 'fr' } = report
  // The order of these keys is the order in the document, and each key is also the last part of
  // its title's translation key. Renaming or moving one changes the printed report. The summary is
  // an element even when empty, showing "—", so there is at least one section.
  const contents = {
    attendance: attendees.length > 0 && <Attendance attendees={attendees} t={t} />,
    summary: <p className="doc-summary">{typeset(summary || '—')}</p>,
    decisions: decisions.length > 0 && (
      <ol>
        {decisions.map(({ description, context }, index) => (
          <li key={index}>{typeset(dashed(description, context))}</li>
        ))}
      </ol>
    ),
    newActions: newActions.length > 0 && <NewActionTable rows={newActions} language={language} />,
    postponedActions: postponed.length > 0 && <CarriedOverTable actions={postponed} language={language} />,
    defects: defects.length > 0 && (
      <ul>
        {defects.map(({ id, status, description, location, tradeCode }) => (
          <li key={id}>
            <span className="doc-label">
              {t(status === 'cleared' ? 'report.document.defectCleared' : 'report.document.defectOpen')}
            </span>
            {typeset(` — ${[description, placeOf({ location })].filter(Boolean).join(' · ')} (${tradeCode})`)}
          </li>
        ))}
      </ul>
    ),
    blockers: blockers.length > 0 && (
      <ul>
        {blockers.map(({ description, owner }, index) => (
          <li key={index}>{typeset(dashed(description, owner))}</li>
        ))}
      </ul>
    ),
    nextMeeting: nextMeeting && <p>{whenAndWhere(nextMeeting, language, t)}</p>,
  }
  // Object.keys returns string keys in the order they were written, but is typed as string[],
  // hence the cast.
  const names = Object.keys(contents) as (keyof typeof contents)[]
  return names.filter((name) => contents[name]).map((name) => [t(`report.document.${name}`), contents[name]])
}

/** Who came to the meeting, who was excused and who was missing. */
function Attendance({ attendees, t }: { attendees: ReportAttendee[]; t: Translate }) {
  // The list of statuses must stay in the order of the names on the left. The company is preferred
  // to the role in brackets: Ann with only the role MOA reads "Ann (MOA)". A status nobody has
  // gives an empty string, which the markup below tests for.
  const [present, excused, absent] = (['present', 'excused', 'absent'] as const).map((wanted) =>
    attendees
      .filter(({ status }) => status === wanted)
      .map(({ name, company, role }) => (company || role ? `${name} (${company || role})` : name))
      .join(', '),
  )
  // The line of those present is always drawn, with "—" for nobody, while the second needs someone
  // excused or absent.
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

/**
 * Without a time, the sentence is put together here: a date and "Base vie" read "10 septembre
 * 2026, Base vie.", and a date alone ends in its full stop.
 */
function whenAndWhere({ date, time, place }: NextMeetingSlot, language: Language, t: Translate): string {
  const day = formatDate(date, language)
  if (time) return t('report.document.nextMeetingLine', { date: day, time, place })
  return place ? `${day}, ${place}.` : `${day}.`
}

/**
 * An empty or missing second part leaves the text without a trailing dash.
 */
export function dashed(text: string, more: string | undefined): string {
  return more ? `${text} — ${more}` : text
}
