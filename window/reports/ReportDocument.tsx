import { type CSSProperties, memo, type ReactNode } from 'react'
import { formatDate, proseDate } from '../../core/dates.ts'
import { placeOf } from '../../core/reports/defectPlace.ts'
import type { ActionView, Firm, Language, NextMeetingSlot, Report, SiteRecord } from '../../core/siteRecords.ts'
import { type Translate, translator } from '../../locales/text.ts'
import { classes } from '../look/classes.ts'
import { typeset } from '../look/typeset.tsx'
import { Mark } from '../shell/frame/Logo.tsx'
import { CarriedOverTable, type NewActionRow, NewActionTable } from './ReportActionTables.tsx'
import { Attendance } from './Attendance.tsx'
import './ReportDocument.css'

interface ReportContents {
  report: Report
  /** The actions that the report opened. */
  newActions: NewActionRow[]
  postponed: ActionView[]
}

export interface ReportDocumentProps extends ReportContents {
  firm: Firm
  site: SiteRecord
  recipients: number
  /** Who signs a report that has no signatory of its own. */
  coordinatorName?: string
  coordinatorTitle?: string
  status: 'issued' | 'draft'
  /** The parts appear one after the other. */
  animate?: boolean
}

/** One report as its A4 document, in its own language whatever the interface speaks. */
export const ReportDocument = memo(function ReportDocument(props: ReportDocumentProps) {
  const { report, coordinatorName = '', coordinatorTitle = '', animate } = props
  const t = translator(report.language ?? 'fr')
  const signatory = report.signatory ?? { name: coordinatorName, title: coordinatorTitle.trim() }
  const generic = t('labels.coordinatorTitle')
  const title = signatory.title || generic
  const validator = signatory.name ? `${signatory.name}, ${title}` : t('report.document.coordinatorFallback')
  const sections = sectionsOf(props, t)
  return (
    <article className={classes('report-document', animate && 'animated')} lang={report.language ?? 'fr'}>
      <Head {...props} t={t} capacity={title === generic ? t('report.document.capacity') : title} />
      {sections.map(([name, content], index) => (
        <DocSection key={name} number={index + 1} title={name}>
          {content}
        </DocSection>
      ))}
      <Foot {...props} t={t} validator={validator} rank={sections.length + 1} />
    </article>
  )
})

type Worded = ReportDocumentProps & { t: Translate }

function Head({ report, firm, site, status, t, capacity }: Worded & { capacity: string }) {
  return (
    <header>
      <div className="doc-firm">
        <p>{firm.branding.name}</p>
        <p className="doc-label">{capacity}</p>
      </div>
      <div className="doc-title">
        <div>
          <p className="doc-label">{t('report.document.eyebrow')}</p>
          <h2>{t('report.document.title', { number: report.number || '' })}</h2>
        </div>
        <div className="doc-reference">
          <p>{t('report.document.ref', { reference: report.reference })}</p>
          <p>{proseDate(report.date, report.language ?? 'fr')}</p>
          <p>{t(`report.document.${status}`)}</p>
        </div>
      </div>
      <div className="doc-band">
        <div>
          <p className="doc-label">{t('report.document.operation')}</p>
          <strong>{typeset(dashed(site.name, site.commune))}</strong>
          {site.description && <p>{typeset(site.description)}</p>}
        </div>
        <div>
          <p className="doc-label">{t('report.document.ownership')}</p>
          <strong>{site.client || '—'}</strong>
          <p>{site.designer}</p>
        </div>
      </div>
    </header>
  )
}

/** The sections that have something to say, each under its title. */
function sectionsOf({ report, newActions, postponed }: ReportContents, t: Translate): [string, ReactNode][] {
  const { attendees, summary, decisions, defects, blockers = [], nextMeeting, language = 'fr' } = report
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
  const names = Object.keys(contents) as (keyof typeof contents)[]
  return names.filter((name) => contents[name]).map((name) => [t(`report.document.${name}`), contents[name]])
}

function whenAndWhere({ date, time, place }: NextMeetingSlot, language: Language, t: Translate): string {
  const day = formatDate(date, language)
  if (time) return t('report.document.nextMeetingLine', { date: day, time, place })
  return place ? `${day}, ${place}.` : `${day}.`
}

function DocSection({ number, title, children }: { number: number; title: string; children: ReactNode }) {
  return (
    <section className="doc-section" style={ranked(number)}>
      <h3>
        <span>{String(number).padStart(2, '0')}</span>
        {title}
      </h3>
      {children}
    </section>
  )
}

function Foot({ report, firm, recipients, status, t, validator, rank }: Worded & { validator: string; rank: number }) {
  const { example, integrityHash: hash } = report
  const date = formatDate(report.date, report.language ?? 'fr')
  return (
    <footer style={ranked(rank)}>
      <p>{firm.branding.footerLine}</p>
      <p>
        {example
          ? t(example === 'prepared' ? 'tutorial.documentPrepared' : 'tutorial.documentGenerated')
          : typeset(t('report.document.footerIssue', { count: recipients, opc: validator, date }))}
      </p>
      <p className="doc-integrity">
        <Mark width={13} rust="currentColor" />
        {hash && (status === 'issued' || example)
          ? t('report.document.integrity', { hash })
          : t(example ? 'tutorial.integrityPending' : 'report.document.integrityPending')}
      </p>
    </footer>
  )
}

function dashed(text: string, more: string | undefined): string {
  return more ? `${text} — ${more}` : text
}

function ranked(rank: number): CSSProperties {
  return { '--rank': rank } as CSSProperties
}
