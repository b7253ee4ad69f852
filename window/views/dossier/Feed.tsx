/*
 * Lays out the feed: the head of the site, its pieces by day under a filter of kinds, and its
 * worksheets. Feed hands its whole props to these three parts; the filter and the open view belong
 * to the caller, and choices go back up through the callbacks. Both lists are virtualised, so only
 * the rows near the visible part are in the page. What the store alone knows, such as a lost
 * folder or a running rewrite, is read where it is shown.
 */
import { memo, type ReactNode, useMemo } from 'react'
import { Virtualizer } from 'virtua'
import { formatTime } from '../../../core/dates.ts'
import type { IsoDay, Piece } from '../../../core/siteRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { classes } from '../../look/classes.ts'
import { ONE_STOP } from '../../look/listArrowKeys.ts'
import { FeedRow } from '../../look/FeedRow.tsx'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { isBeingRead } from '../../store/pieces/scannedPieces.ts'
import { hiddenBy, useDesk } from '../../store/state.ts'
import { KindTag } from '../shared/KindTag.tsx'
import { byDay } from './feedDays.ts'
import { KindFilters } from './KindFilters.tsx'
import { FeedHead, type FeedHeadProps } from './FeedHead.tsx'
import { type WorkbenchView, worksheetIn } from './dossierNavigation.ts'
import './Feed.css'

interface FeedProps extends FeedHeadProps {
  today: IsoDay
  pieces: Piece[]
  worksheets: Worksheet[]
  filter: PieceKind | null
  /**
   * Null lifts the filter.
   */
  onFilter: (kind: PieceKind | null) => void
  view: WorkbenchView
  onPiece: (id: string) => void
  onWorksheet: (id: string) => void
  dragging: boolean
}

/**
 * A first estimate in pixels for rows that have not been measured yet; the real heights, such as
 * those of day headings, are measured once drawn.
 */
const ROW_HEIGHT = 50
/** Beyond these their list may have to scroll. */
const WORKSHEETS_IN_VIEW = 2

/** The dossier's pieces by day, and the worksheets. */
export const Feed = memo(function Feed(props: FeedProps) {
  const t = useText()
  return (
    <section className="feed" aria-label={t('dossier.feed.aria')}>
      <FeedHead {...props} />
      <Pieces {...props} />
      <Worksheets {...props} />
    </section>
  )
})

function Pieces({ pieces, today, filter, onFilter, view, onPiece, mode, dragging }: FeedProps) {
  const t = useText()
  // Day headings and pieces come back as one flat list, so a single virtualizer can carry both,
  // and 'heading' in line tells them apart. A change of day or of language builds the list anew.
  const lines = useMemo(() => {
    const visible = filter ? pieces.filter(({ kind }) => kind === filter) : pieces
    return byDay(visible, t, today)
  }, [pieces, filter, t, today])
  // Counted over all pieces, like the total beside it, so the title does not change with the
  // filter.
  const beingRead = useMemo(() => pieces.filter(isBeingRead).length, [pieces])
  const open = view.type === 'piece' ? view.id : null
  // While the content is hidden, the count, the empty sentence and the drop zone are left out;
  // otherwise a site that cannot be shown would be called empty.
  const hidden = useDesk(hiddenBy) !== null
  // With the folder lost the drop zone stays, but the hint beside it goes.
  const watched = !useDesk((state) => state.folderLost)
  return (
    <section className="feed-pieces">
      <FeedTitle title={t('dossier.feed.title')}>
        {!hidden && t('dossier.feed.pieceCount', { count: pieces.length })}
        {beingRead > 0 && ' · '}
        {beingRead > 0 && <span>{t('dossier.feed.beingRead', { count: beingRead })}</span>}
      </FeedTitle>
      <KindFilters pieces={pieces} filter={filter} onFilter={onFilter} />
      <div className="feed-list" {...ONE_STOP}>
        <Virtualizer data={lines} itemSize={ROW_HEIGHT}>
          {(line) =>
            'heading' in line ? (
              <h3 key={line.day} className="feed-day">
                {line.heading}
              </h3>
            ) : (
              <PieceRow key={line.id} piece={line} chosen={line.id === open} onPiece={onPiece} />
            )
          }
        </Virtualizer>
        {lines.length === 0 && !hidden && (
          <p className="feed-empty">{t(pieces.length === 0 ? 'dossier.feed.empty' : 'dossier.feed.emptyFilter')}</p>
        )}
        {!hidden && (
          <p className={classes('drop-zone', dragging && 'dragging')}>
            {t('dossier.feed.drop')}{' '}
            {watched && <span>{t(mode === 'real' ? 'dossier.feed.dropHintReal' : 'dossier.feed.dropHintDemo')}</span>}
          </p>
        )}
      </div>
    </section>
  )
}

interface PieceRowProps {
  piece: Piece
  /**
   * A boolean rather than the id of the open piece: opening another piece then redraws just the
   * row that was chosen and the one that now is.
   */
  chosen: boolean
  onPiece: (id: string) => void
}

const PieceRow = memo(function PieceRow({ piece, chosen, onPiece }: PieceRowProps) {
  // The length of the date decides what stands at the side. One with a time, such as
  // 2026-01-05T09:30, has more than ten characters and shows the time; a plain day, 2026-01-05,
  // has exactly ten and shows the first five characters of its short form.
  const { id, kind, title, ref, meta, date } = piece
  return (
    <FeedRow
      tag={<KindTag kind={kind} />}
      title={<span title={title}>{title}</span>}
      second={`${ref} · ${meta}`}
      side={date.length > 10 ? formatTime(date) : formatDateShort(date).slice(0, 5)}
      chosen={chosen}
      busy={isBeingRead(piece)}
      onClick={() => onPiece(id)}
    />
  )
})

function Worksheets({ worksheets, view, onWorksheet }: FeedProps) {
  const t = useText()
  const shown = worksheetIn(view)
  return (
    <section className="feed-worksheets">
      <FeedTitle title={t('dossier.feed.worksheets')}>{worksheets.length}</FeedTitle>
      {worksheets.length === 0 && <p className="feed-empty">{t('dossier.feed.worksheetsEmpty')}</p>}
      <div className={classes('feed-worksheet-list', worksheets.length > WORKSHEETS_IN_VIEW && 'long')} {...ONE_STOP}>
        <Virtualizer data={worksheets} itemSize={ROW_HEIGHT}>
          {(worksheet) => (
            <WorksheetRow
              key={worksheet.id}
              worksheet={worksheet}
              chosen={worksheet.id === shown}
              onWorksheet={onWorksheet}
            />
          )}
        </Virtualizer>
      </div>
    </section>
  )
}

interface WorksheetRowProps {
  worksheet: Worksheet
  chosen: boolean
  onWorksheet: (id: string) => void
}

const WorksheetRow = memo(function WorksheetRow({ worksheet, chosen, onWorksheet }: WorksheetRowProps) {
  const t = useText()
  const { id, ref, title, citations, proposals, origin, archived, createdAt } = worksheet
  // Selects a boolean, so the row is drawn again when its own rewrite starts or stops, not at
  // every change to the rewrites of other worksheets.
  const reviewing = useDesk((state) => state.rewrites[id]?.state === 'in-progress')
  // Counts what still awaits a decision. With three proposals of which one is settled, the row
  // gives 2 pending out of 3, and it keeps the mention at 0 pending.
  const pending = proposals.filter(({ status }) => status === 'proposed').length
  // Parts that do not apply are false and are filtered out before joining, so no separator is left
  // hanging.
  const second = [
    t('dossier.feed.citedCount', { count: citations.length }),
    proposals.length > 0 && t('dossier.feed.toValidate', { pending, total: proposals.length }),
    origin === 'scheduled' && t('dossier.worksheet.scheduled'),
    archived && t('dossier.feed.archived'),
    reviewing && t('dossier.feed.reviewing'),
  ]
    .filter(Boolean)
    .join(' · ')
  // The tag drops the hyphen after the F to fit its narrow width: F-012 becomes F012.
  return (
    <FeedRow
      tag={ref.replace('F-', 'F')}
      tagWidth={42}
      title={<span title={title}>{title}</span>}
      second={<span title={second}>{second}</span>}
      side={formatTime(createdAt)}
      chosen={chosen}
      onClick={() => onWorksheet(id)}
    />
  )
})

function FeedTitle({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className="feed-title">
      <h2>{title}</h2>
      <span>{children}</span>
    </div>
  )
}
