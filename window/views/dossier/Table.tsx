/*
 * Lays out the centre of the dossier: the ask bar on top and, in a scrolling body below it, the
 * one thing that the current view calls for. Table keeps the typed question to the ask bar and
 * hands the rest to Pane, which picks what to draw in a fixed order. The name that paneKey gives
 * to the thing shown lets useScrolling remember a scroll position for each.
 */
import { memo, type RefObject, useLayoutEffect, useRef } from 'react'
import type { ActionView, Piece } from '../../../core/records.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import type { ConnectEntry } from '../../shell/requests.ts'
import { useText } from '../../store/language.ts'
import { SiteSheet } from '../site/SiteSheet.tsx'
import { AskBar } from './AskBar.tsx'
import type { OnCite } from './citation.ts'
import { Home } from './Home.tsx'
import { PieceView } from './PieceView.tsx'
import { Reading } from './Reading.tsx'
import { Scene } from './Scene.tsx'
import type { OnAsk, WorkbenchView } from './workbench.ts'
import { WorksheetPanel } from './WorksheetPanel.tsx'
import './Table.css'

/**
 * The question being typed is not among these props, so typing does not by itself redraw the pane.
 */
interface PaneProps {
  meetingTitle: string
  pieces: Piece[]
  register: ActionView[]
  view: WorkbenchView
  worksheet: Worksheet | null
  piece: Piece | null
  /** The question that waits for its answer. */
  asked: string | null
  onAsk: OnAsk
  onCite: OnCite
  onPiece: (id: string) => void
  onHome: () => void
  onSiteSheet: (open: boolean) => void
  /** The worksheet that the piece was opened from. */
  backRef: string | null
  onBack: () => void
  onSettings: () => void
  onConnectModel: (entry: ConnectEntry) => void
  onLiteracy: () => void
}

interface TableProps extends PaneProps {
  askBar: RefObject<HTMLInputElement | null>
  question: string
  onQuestion: (question: string) => void
}

/** The centre of the dossier: where one asks, and below it one thing at a time. */
export function Table({ askBar, question, onQuestion, ...pane }: TableProps) {
  const t = useText()
  const body = useRef<HTMLDivElement>(null)
  const { view, worksheet, asked, onAsk } = pane
  // A worksheet may still be held while another view is shown; its workflow reaches the ask bar
  // only when it is the view itself.
  const workflow = view.type === 'worksheet' ? worksheet?.workflow : undefined
  useScrolling(body, paneKey(pane))
  return (
    <section className="table" aria-label={t('dossier.table.aria')}>
      <AskBar ref={askBar} {...{ question, onQuestion, onAsk, workflow }} pending={asked !== null} />
      <div ref={body} className="table-body">
        <Pane {...pane} />
      </div>
    </section>
  )
}

/**
 * The memo compares props one by one, so it spares a redraw only while the callbacks and lists
 * given from above stay the same objects.
 */
const Pane = memo(function Pane(props: PaneProps) {
  const { meetingTitle, pieces, register, view, worksheet, piece, asked, onAsk, onCite } = props
  const { onPiece, onHome, onSiteSheet, backRef, onBack, onSettings, onConnectModel, onLiteracy } = props
  // A waiting question comes before any view. Nothing has been read for it yet, so the list is
  // empty.
  if (asked !== null) return <Reading read={[]} pieces={pieces} question={asked} />
  if (view.type === 'reading') {
    return <Reading read={view.worksheet.readPieces} pieces={pieces} question={view.worksheet.question} />
  }
  const scene = view.type === 'agent' || view.type === 'ocr' || view.type === 'pilot' || view.type === 'report'
  // The key gives each worksheet a panel of its own, so what one panel remembers, such as a
  // refused filing, does not pass to the next.
  const panel = worksheet && (
    <WorksheetPanel
      key={worksheet.id}
      worksheet={worksheet}
      pieces={pieces}
      fresh={scene || (view.type === 'worksheet' && !!view.fresh)}
      onCite={onCite}
      onAsk={onAsk}
      onConnectModel={onConnectModel}
    />
  )
  // A scene may have a worksheet beneath it, which then arrives part by part like a fresh one.
  if (scene) {
    return (
      <>
        <Scene view={view} onClose={onHome} />
        {panel}
      </>
    )
  }
  // From here the order decides: the site sheet, then a worksheet, then a piece, and the home page
  // when there is nothing else.
  if (view.type === 'sheet') return <SiteSheet onClose={onHome} />
  if (panel) return panel
  if (piece) return <PieceView {...{ piece, pieces, register, onAsk, onPiece, backRef, onBack }} />
  return <Home {...{ meetingTitle, pieces, register, onAsk, onSiteSheet, onSettings, onConnectModel, onLiteracy }} />
})

function paneKey({ view, worksheet, piece, asked }: PaneProps): string {
  if (asked !== null) return 'reading'
  // A worksheet being read is not yet shown as such, so its id is not used then; its scroll
  // position belongs to the finished worksheet.
  return worksheet && view.type !== 'reading' ? worksheet.id : (piece?.id ?? view.type)
}

/** Each thing begins at its top, and stands where it was left when one comes back to it. */
function useScrolling(body: RefObject<HTMLDivElement | null>, shown: string): void {
  // A ref outlives the renders and causes none, so noting a position on each scroll costs no
  // redraw.
  const left = useRef(new Map<string, number>())
  // Runs after the new content is in the page but before it is painted, so the reader sees no
  // jump.
  useLayoutEffect(() => {
    const pane = body.current
    if (!pane) return
    pane.scrollTop = left.current.get(shown) ?? 0
    // Each listener writes under the name it was made for, and it is removed before the next thing
    // gets its own.
    const note = (): void => void left.current.set(shown, pane.scrollTop)
    pane.addEventListener('scroll', note, { passive: true })
    return () => pane.removeEventListener('scroll', note)
  }, [body, shown])
}
