import { useMemo } from 'react'
import type { Piece } from '../../../core/siteRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { Dot } from '../../look/Dot.tsx'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { KindTag } from '../shared/KindTag.tsx'
import { useLagging } from './lagging.ts'
import './Reading.css'

interface ReadingProps {
  /** The ids of the pieces that the answer read, once there is one. */
  read?: string[]
  pieces: Piece[]
  question: string
}

const MOST_ROWS = 14
const NONE: string[] = []

/** Shown while a worksheet is written: what the dossier is asked, and the pieces that are read for it. */
export function Reading({ read: latest, pieces, question }: ReadingProps) {
  const t = useText()
  const read = useLagging(latest) ?? NONE
  const rows = useMemo(
    () => read.slice(0, MOST_ROWS).flatMap((id) => pieces.find((piece) => piece.id === id) ?? []),
    [read, pieces],
  )
  const more = read.length - rows.length
  return (
    <div className="reading" role="status">
      <p className="reading-title">
        <Dot kind="working" />
        {t('dossier.table.readingTitle')}
      </p>
      <p className="reading-question">{typeset(`« ${question} »`)}</p>
      <ul className="reading-pieces">
        {rows.map(({ id, kind, ref, title }, i) => (
          <li key={id} style={{ animationDelay: `${120 + i * 110}ms` }}>
            <KindTag kind={kind} />
            <span className="reading-ref">{ref}</span>
            <span className="cut">{title}</span>
          </li>
        ))}
        {more > 0 && <li className="reading-more">{t('dossier.table.readingMore', { count: more })}</li>}
      </ul>
      <p className="reading-last" style={{ animationDelay: `${300 + rows.length * 110}ms` }}>
        {t(rows.length > 0 ? 'dossier.table.readingWriting' : 'dossier.table.readingUnderstanding')}
      </p>
    </div>
  )
}

const READING_MS = 700
const PER_PIECE_MS = 90

/** How long the reading of the dossier is shown. */
export function readingTime({ readPieces }: Pick<Worksheet, 'readPieces'>): number {
  return READING_MS + PER_PIECE_MS * Math.min(readPieces.length, 8)
}
