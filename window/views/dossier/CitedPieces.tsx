/*
 * Chooses what stands in the column beside the centre: a worksheet's citations, the actions that
 * an open piece names, or the actions that are due. The last two are drawn by DueActions.tsx,
 * which also lends its frame and title to the citations. Pointing at a citation or focusing it
 * reports its number through onCite, leaving it reports null, and a click hands the piece's id to
 * onPiece.
 */
import { memo, useDeferredValue, useMemo } from 'react'
import type { ActionView, Piece } from '../../../core/siteRecords.ts'
import type { Worksheet, WorksheetCitation } from '../../../core/worksheetRecords.ts'
import { gist } from '../../../core/worksheets/quotedPassages.ts'
import { ONE_STOP } from '../../look/listArrowKeys.ts'
import { typeset } from '../../look/typeset.tsx'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useFirstRows } from '../shared/firstRows.ts'
import { KindTag } from '../shared/KindTag.tsx'
import type { OnCite } from './useCitation.ts'
import { useLagging } from './lagging.ts'
import type { OnAsk, WorkbenchView } from './dossierNavigation.ts'
import { ColumnTitle, DueActions, LinkedActions, RightColumn } from './DueActions.tsx'
import './CitedPieces.css'

interface CitedPiecesProps {
  view: WorkbenchView
  worksheet: Worksheet | null
  piece: Piece | null
  pieces: Piece[]
  register: ActionView[]
  onCite: OnCite
  onPiece: (id: string) => void
  onAsk: OnAsk
}

/** Where that which the centre shows comes from. */
export const CitationsRail = memo(function CitationsRail(props: CitedPiecesProps) {
  const { view, worksheet, piece, pieces, register, onCite, onPiece, onAsk } = props
  const isReading = view.type === 'reading'
  // The present value and the lagging one must both be false before citations appear. Until then a
  // worksheet that is already there falls through to the two returns at the end.
  const wasReading = useLagging(isReading)
  if (worksheet && !isReading && !wasReading) {
    // The key mounts a new list for another worksheet. Without it the deferred citations of the
    // previous worksheet would still be drawn for a render.
    return <Citations key={worksheet.id} {...{ worksheet, pieces, onCite, onPiece }} />
  }
  if (piece) return <LinkedActions {...{ piece, register, onAsk }} />
  return <DueActions {...{ register, onAsk }} />
})

function Citations({
  worksheet,
  pieces,
  onCite,
  onPiece,
}: Pick<CitedPiecesProps, 'pieces' | 'onCite' | 'onPiece'> & { worksheet: Worksheet }) {
  const t = useText()
  // A model's version replaces them all at once.
  const citations = useDeferredValue(worksheet.citations)
  const shown = useFirstRows(citations)
  // The map spares each citation a search through all pieces.
  const byId = useMemo(() => new Map(pieces.map((piece) => [piece.id, piece])), [pieces])
  const title = t('dossier.citations.title')
  return (
    <RightColumn label={title}>
      <ColumnTitle count={citations.length}>{title}</ColumnTitle>
      {citations.length === 0 && <p className="rail-empty">{typeset(t('dossier.citations.none'))}</p>}
      <ul className={citations.length >= 100 ? 'hundreds' : undefined} {...ONE_STOP}>
        {shown.map((citation) => {
          // A citation whose piece has been removed gets no row, but the title still counts it:
          // three citations with one piece gone read 3 over two rows.
          const piece = byId.get(citation.pieceId)
          return piece && <Citation key={citation.n} {...{ citation, piece, onCite, onPiece }} />
        })}
      </ul>
    </RightColumn>
  )
}

interface CitationProps {
  citation: WorksheetCitation
  piece: Piece
  onCite: OnCite
  onPiece: (id: string) => void
}

const Citation = memo(function Citation({ citation: { n, excerpts }, piece, onCite, onPiece }: CitationProps) {
  const t = useText()
  const { id, kind, ref, date, title } = piece
  // At most two excerpts are quoted. Without any, the gist of the piece stands in, and the filter
  // drops an empty gist so that no bare quotation marks appear.
  const passages = excerpts.length > 0 ? excerpts.slice(0, 2) : [gist(piece)].filter(Boolean)
  return (
    <li className="citation" data-cite-item={n} onMouseEnter={() => onCite(n)} onMouseLeave={() => onCite(null)}>
      <span className="cite-mark" aria-hidden>
        {n}
      </span>
      <button
        type="button"
        className="citation-piece"
        data-piece={id}
        onClick={() => onPiece(id)}
        onFocus={() => onCite(n)}
        onBlur={() => onCite(null)}
      >
        <span className="citation-line">
          <KindTag kind={kind} />
          <strong>{ref}</strong>
          <span>{formatDateShort(date)}</span>
        </span>
        <span>{typeset(title)}</span>
      </button>
      {passages.map((passage) => (
        <p key={passage} className="quoted">
          {typeset(t('common.quote', { text: passage }))}
        </p>
      ))}
    </li>
  )
})
