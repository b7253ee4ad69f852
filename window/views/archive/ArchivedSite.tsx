/*
 * Lays out an archived site as one long page: its register, reports and dossier, with buttons that
 * copy parts of it out through the bridge. ArchiveView takes the rows from the desk's state and
 * gives them to Section, which draws the first ones at once and the rest in a later pass. A change
 * of view in the shell scrolls to the matching section. Each ExportButton keeps its own writing
 * flag, so one copy under way does not hold up the others.
 */
import { Download, ExternalLink } from 'lucide-react'
import { memo, type ReactNode, useDeferredValue, useEffect, useRef, useState } from 'react'
import type { ActionEntry, Piece, Report } from '../../../core/siteRecords.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Marked } from '../../look/Dot.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { PageHead, SectionHead } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import type { ViewId } from '../../shell/screenRequests.ts'
import { useScreen } from '../../shell/openScreen.ts'
import { bridge } from '../../store/bridge.ts'
import { formatDeadlineShort } from '../../store/interfaceDates.ts'
import { t, useText } from '../../store/interfaceLanguage.ts'
import { entryOf } from '../../store/site/catalogEntry.ts'
import { useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { SiteLifecycle } from './ArchiveAndReconnect.tsx'
import './ArchivedSite.css'

/** A site as it was when it was archived: to read, to copy, or to bring back. */
export function ArchiveView() {
  const t = useText()
  const site = useDesk(entryOf)
  const actions = useDesk((state) => state.actions)
  const reports = useDesk((state) => state.reports)
  const pieces = useDesk((state) => state.pieces)
  // Called before the early return, so that the hooks run in the same order whether or not the
  // site has a catalogue entry.
  useSections()
  if (!site) return null
  const { id, code, name } = site
  return (
    <div className="scroller" ref={handOnFocus}>
      <div className="page archive">
        <PageHead over={code} title={name} intro={t('lifecycle.archiveDetail')} />
        <p className="archive-tools">
          <SiteLifecycle site={site} />
          <ExportButton label={t('lifecycle.export')} write={() => bridge().exportSite(id)} />
        </p>

        <Section
          view="register"
          title={t('shell.rail.register')}
          tools={
            <ExportButton label={t('lifecycle.exportRegister')} write={() => bridge().exportArchivedRegister(id)} />
          }
          rows={actions}
        >
          {(action) => <ActionRow key={action.id} action={action} />}
        </Section>
        <Section view="reports" title={t('shell.rail.reports')} rows={reports}>
          {(report) => <ReportRow key={report.id} siteId={id} report={report} />}
        </Section>
        <Section view="dossier" title={t('shell.rail.dossier')} rows={pieces}>
          {(piece) => <PieceRow key={piece.id} piece={piece} />}
        </Section>
      </div>
    </div>
  )
}

/** The page opens at its head. The side bar's words then lead to the section of that name. */
function useSections(): void {
  const { view } = useScreen()
  // Starts as the current view, so the first run of the effect finds no change and leaves the page
  // at its head.
  const shown = useRef(view)
  useEffect(() => {
    // A view without a section of its own finds no element and scrolls nothing; it is still
    // remembered as the last one shown.
    if (view !== shown.current) document.getElementById(sectionId(view))?.scrollIntoView()
    shown.current = view
  }, [view])
}

/**
 * Shared by Section, which sets the id, and useSections, which looks it up: 'register' gives
 * 'archive-register' in both.
 */
function sectionId(view: ViewId): string {
  return `archive-${view}`
}

/** More than a window shows at once: the others follow when these are there. */
const FIRST_ROWS = 30

interface SectionProps<Row> {
  /** Where the same things stand while a site is worked on. */
  view: ViewId
  title: string
  tools?: ReactNode
  rows: Row[]
  /**
   * Must return an element with a key, since Section maps the rows straight into the list.
   */
  children: (row: Row) => ReactNode
}

function Section<Row>({ view, title, tools, rows, children }: SectionProps<Row>) {
  // The second argument serves the first render alone; React then renders again in the background
  // with all rows. With 45 actions the head says 45 from the start, while the list holds 30 and
  // then 45. Later changes of `rows` are deferred as well, without being cut to 30.
  const shown = useDeferredValue(rows, rows.slice(0, FIRST_ROWS))
  return (
    <section id={sectionId(view)} className="archive-section">
      <SectionHead title={title} ink>
        {tools}
        <span className="second-line">{rows.length}</span>
      </SectionHead>
      <ul className="ruled">{shown.map(children)}</ul>
    </section>
  )
}

/**
 * Memoised, as are the other two rows: the second pass of Section hands over the same row objects,
 * so those already drawn are skipped.
 */
const ActionRow = memo(function ActionRow({ action }: { action: ActionEntry }) {
  const t = useText()
  const { ref, description, owner, deadline, status } = action
  // A closed action keeps its deadline and gets the label after it, so the row's text ends in the
  // label.
  const closed = status === 'closed'
  return (
    <li className={classes('archive-row', 'archive-action', closed && 'closed')}>
      <span className="archive-ref">{ref}</span>
      <span>{typeset(description)}</span>
      <span>{owner}</span>
      <span>{formatDeadlineShort(deadline)}</span>
      {closed && <Marked kind="closed">{t('labels.urgency.closed')}</Marked>}
    </li>
  )
})

/**
 * Takes the site's id beside the report, because the bridge needs both to find what to copy.
 */
const ReportRow = memo(function ReportRow({ siteId, report }: { siteId: string; report: Report }) {
  const t = useText()
  const { id, reference, date, summary } = report
  return (
    <li className="archive-row">
      <span className="archive-ref">{reference}</span>
      <div>
        <p>{date}</p>
        <p className="archive-text">{summary}</p>
      </div>
      <ExportButton
        label={t('lifecycle.exportReport')}
        about={reference}
        write={() => bridge().exportArchivedReport(siteId, id)}
      />
    </li>
  )
})

const PieceRow = memo(function PieceRow({ piece }: { piece: Piece }) {
  const t = useText()
  const { ref, title, text, href } = piece
  // The button to open a piece appears only where the piece has an `href`.
  return (
    <li className="archive-row">
      <span className="archive-ref">{ref}</span>
      <div>
        <h3 className="archive-title">{typeset(title)}</h3>
        <p className="archive-text">{text}</p>
      </div>
      {href && (
        <Button
          kind="link"
          icon={ExternalLink}
          aria-label={`${t('common.open')} ${ref}`}
          onClick={() => void openPiece(href)}
        >
          {t('common.open')}
        </Button>
      )}
    </li>
  )
})

/**
 * Runs outside any component, hence the imported `t` and not the one from useText.
 */
async function openPiece(path: string): Promise<void> {
  // What openFile answers is taken as the reason for a refusal, and an empty answer as success. A
  // rejected call is turned into such a reason too, so a single toast serves both cases.
  const refusal = await bridge()
    .openFile(path)
    .catch(() => t('lifecycle.errors.unavailable'))
  if (refusal) toast(t('lifecycle.failed'), refusal)
}

interface ExportButtonProps {
  label: string
  /** The reference of what is copied, for who does not see the row. */
  about?: string
  /** Answers the path, or null when the user has chosen none. */
  write: () => Promise<string | null>
}

/**
 * Leaves the copying itself to `write` and looks after the rest: the button is disabled meanwhile,
 * and the outcome is told in a toast.
 */
function ExportButton({ label, about, write }: ExportButtonProps) {
  const [writing, setWriting] = useState(false)

  async function save(): Promise<void> {
    setWriting(true)
    try {
      const path = await write()
      // Null means that the user chose no path: nothing was written and nothing failed, so no
      // notice appears.
      if (path) toast(t('lifecycle.exported'), path, 'ok')
    } catch {
      toast(t('lifecycle.failed'), t('lifecycle.exportFailed'))
    }
    // After the catch, so the button comes back whatever the outcome.
    setWriting(false)
  }

  // With `about` the spoken name is the label, a dash and the reference; without it the attribute
  // is left out and the visible label names the button.
  return (
    <Button
      kind="link"
      icon={Download}
      aria-label={about && `${label} — ${about}`}
      disabled={writing}
      onClick={() => void save()}
    >
      {label}
    </Button>
  )
}
