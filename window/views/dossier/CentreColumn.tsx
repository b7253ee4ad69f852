import { memo, type RefObject, useLayoutEffect, useRef } from 'react'
import type { ActionView, Piece } from '../../../core/siteRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { loadWhenOpened } from '../../shell/loadWhenOpened.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { SiteSheet } from '../site/SiteSheet.tsx'
import { AskBar } from './AskBar.tsx'
import type { OnCite } from './useCitation.ts'
import { Home } from './Home.tsx'
import { PieceView } from './PieceView.tsx'
import { Reading } from './Reading.tsx'
import { isScene, type OnAsk, type WorkbenchView } from './dossierNavigation.ts'
import { WorksheetPanel } from './WorksheetPanel.tsx'
import './CentreColumn.css'

const Stage = loadWhenOpened(async () => (await import('../../demo/scenes/Stage.tsx')).Stage)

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
  /** A scene has ended in this worksheet. */
  onSceneWorksheet: (id: string) => void
  /** The worksheet that the piece was opened from. */
  back: Worksheet | null
  onBack: () => void
}

interface CentreColumnProps extends PaneProps {
  askBar: RefObject<HTMLInputElement | null>
  question: string
  onQuestion: (question: string) => void
}

/** The centre of the dossier: where one asks, and below it one thing at a time. */
export function CentreColumn({ askBar, question, onQuestion, ...pane }: CentreColumnProps) {
  const t = useText()
  const body = useRef<HTMLDivElement>(null)
  const { view, worksheet, back, asked, onAsk } = pane
  const workflow = view.type === 'worksheet' ? worksheet?.workflow : undefined
  useScrolling(body, paneKey(pane), back?.id)
  return (
    <section className="table" aria-label={t('dossier.table.aria')}>
      <AskBar ref={askBar} {...{ question, onQuestion, onAsk, workflow }} pending={asked !== null} />
      <div ref={body} className="table-body">
        <Pane {...pane} />
      </div>
    </section>
  )
}

const Pane = memo(function Pane(props: PaneProps) {
  const { pieces, view, worksheet, back, asked, onAsk, onCite, onHome } = props
  if (asked !== null) return <Reading pieces={pieces} question={asked} />
  if (view.type === 'reading') {
    return <Reading read={view.worksheet.readPieces} pieces={pieces} question={view.worksheet.question} />
  }
  const scene = isScene(view) ? view : null
  // While one looks at a piece, the worksheet that led there waits as it was left.
  const sheet = worksheet ?? back
  return (
    <>
      {scene && (
        <Stage
          key={scene.take}
          view={scene}
          worksheet={worksheet}
          onWorksheet={props.onSceneWorksheet}
          onClose={onHome}
        />
      )}
      {sheet && (
        <div key={sheet.id} className={worksheet ? undefined : 'table-waiting'}>
          <WorksheetPanel
            worksheet={sheet}
            pieces={pieces}
            fresh={scene !== null || (view.type === 'worksheet' && !!view.fresh)}
            onCite={onCite}
            onAsk={onAsk}
          />
        </div>
      )}
      {!scene && !worksheet && <OtherPane {...props} />}
    </>
  )
})

function OtherPane(props: PaneProps) {
  const { meetingTitle, pieces, register, view, piece, back, onAsk, onPiece, onBack, onHome, onSiteSheet } = props
  if (view.type === 'sheet') return <SiteSheet onClose={onHome} />
  if (piece) {
    const returning = back && { ref: back.ref, onClick: onBack }
    return <PieceView {...{ piece, pieces, register, onAsk, onPiece }} back={returning} />
  }
  return <Home {...{ meetingTitle, pieces, register, onAsk, onSiteSheet }} />
}

function paneKey({ view, worksheet, piece, asked }: PaneProps): string {
  if (asked !== null) return 'reading'
  if (isScene(view)) return `scene ${view.take}`
  return worksheet && view.type !== 'reading' ? worksheet.id : (piece?.id ?? view.type)
}

/** Each thing begins at its top. The home, and the worksheet that a piece leads back to, stand where they were left. */
function useScrolling(body: RefObject<HTMLDivElement | null>, shown: string, back: string | undefined): void {
  const left = useRef(new Map<string, number>())
  const isScrolled = useRef(false)
  useLayoutEffect(() => {
    const pane = body.current
    if (!pane) return
    const top = left.current.get(shown) ?? 0
    // Scrolling lays out at once all that was just drawn: a pane that stands at its top is left alone.
    if (top > 0 || isScrolled.current) pane.scrollTop = top
    isScrolled.current = top > 0
    for (const key of left.current.keys()) if (!['home', shown, back].includes(key)) left.current.delete(key)
    const note = (): void => {
      left.current.set(shown, pane.scrollTop)
      isScrolled.current = pane.scrollTop > 0
    }
    pane.addEventListener('scroll', note, { passive: true })
    return () => pane.removeEventListener('scroll', note)
  }, [body, shown, back])
}
