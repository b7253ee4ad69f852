/*
 * Lays out one report as a headed article: a head with the firm and site, the numbered sections
 * that sectionsOf returns, and a foot with the validation and integrity lines. ReportDocument
 * settles the wording and the signatory once, then passes them down with its own props. Sections
 * are numbered after the empty ones have been dropped, so the numbers have no gaps. The same
 * position is given to the style sheet as a rank.
 */
import { type CSSProperties, memo, type ReactNode } from 'react'
import { formatDate, proseDate } from '../../core/dates.ts'
import type { Firm, SiteRecord } from '../../core/siteRecords.ts'
import { type Translate, translator } from '../../locales/text.ts'
import { classes } from '../look/classes.ts'
import { typeset } from '../look/typeset.tsx'
import { Mark } from '../shell/frame/Logo.tsx'
import { type ReportContents, sectionsOf, dashed } from './ReportSections.tsx'
import './ReportDocument.css'

export interface ReportDocumentProps extends ReportContents {
  firm: Firm
  site: SiteRecord
  /**
   * Only a count, for the line in the foot.
   */
  recipients: number
  /** Who signs a report that has no signatory of its own. */
  coordinatorName?: string
  coordinatorTitle?: string
  /**
   * Given apart from the report's own status. It chooses the wording in the head and takes part in
   * whether the foot shows the hash.
   */
  status: 'issued' | 'draft'
  /** The parts appear one after the other. */
  animate?: boolean
}

/** One report as its A4 document, in its own language whatever the interface speaks. */
export const ReportDocument = memo(function ReportDocument(props: ReportDocumentProps) {
  const { report, coordinatorName = '', coordinatorTitle = '', animate } = props
  const t = translator(report.language ?? 'fr')
  // A signatory on the report wins as a whole, even with an empty name: the coordinator's name is
  // not filled in for it. { name: '', title: 'OPC' } therefore ends in the fallback validator
  // below.
  const signatory = report.signatory ?? { name: coordinatorName, title: coordinatorTitle.trim() }
  // Used twice: as the title when the signatory has none, and to detect that case for the head,
  // which then prints the longer capacity text. A signatory whose title equals this one gets the
  // longer text too.
  const generic = t('labels.coordinatorTitle')
  const title = signatory.title || generic
  const validator = signatory.name ? `${signatory.name}, ${title}` : t('report.document.coordinatorFallback')
  // If attendance is empty it is left out, and the summary becomes section 1. The foot takes the
  // rank after the last section, so four sections give it 5.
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

/**
 * A report number of 0 means none is given yet, and is passed to the title as an empty text so
 * that no "0" is printed.
 */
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

/**
 * The printed number has at least two digits, 3 giving "03", while the rank stays a plain number.
 */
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
  // The hash is shown for an issued report or an example. An ordinary draft that carries one still
  // gets the pending text, as its content can change. An example also replaces the sentence on
  // recipients and validator.
  const { example, integrityHash: hash, diffusedAt } = report
  // It is validated by being issued, on whatever day the meeting was.
  const date = formatDate(diffusedAt ?? report.date, report.language ?? 'fr')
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

/**
 * The cast is needed because CSSProperties does not declare custom properties such as --rank.
 */
function ranked(rank: number): CSSProperties {
  return { '--rank': rank } as CSSProperties
}
