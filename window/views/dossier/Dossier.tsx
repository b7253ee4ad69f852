/*
 * Holds the state of the dossier screen and joins the feed, the centre and the right column around
 * it. One Place says what is open and where back leads; the worksheet and the piece are looked up
 * from it in the store at each render. Moves between pages go through go, which clears the shown
 * citation first. Requests from outside arrive as beats, and questions run through useQuestion. An
 * answer is first shown as a timed reading, then its worksheet opens and its citations are shown
 * in turn.
 */
import { startTransition, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import type { PieceKind } from '../../../core/pieceKinds.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import type { Beat } from '../../shell/screenRequests.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { DEFAULT_COORDINATOR_NAME, definedName } from '../../store/firmAndCoordinator.ts'
import { type DeskState, hiddenBy, useDesk, useRegister } from '../../store/state.ts'
import { useCitation, useMarks } from './useCitation.ts'
import { CitationsRail } from './CitedPieces.tsx'
import { forgetSheetDraft } from '../site/siteSheetDrafts.ts'
import { forgetDrafts } from './reminderDrafts.ts'
import { Feed } from './Feed.tsx'
import { useKeptFocus } from './focus.ts'
import { isFirstReading } from './firstReading.ts'
import { Leaders } from './CitationLine.tsx'
import { meetingLine } from './lastAndNextMeeting.ts'
import { useQuestion } from './useQuestion.ts'
import { CentreColumn } from './CentreColumn.tsx'
import {
  HOME,
  type Place,
  REDUCED,
  stepBack,
  toBeat,
  toPiece,
  withWorksheet,
  worksheetIn,
} from './dossierNavigation.ts'
import { citationWalk } from './showCitationsInTurn.ts'
import { readingTime } from './Reading.tsx'
import './Dossier.css'

export interface DossierViewProps {
  /** The dossier is on screen. */
  active: boolean
  /**
   * A request from outside, known by its n: the same number twice in a row is taken once.
   */
  beat: Beat | null
  /**
   * Called after each beat that is taken, also when its question was dropped.
   */
  onBeatDone: () => void
  /** Files are being dragged over the window. */
  dragging: boolean
}

/** The screen on which a site's dossier is worked on: its feed, the table in the centre, and where things come from. */
export function DossierView({ active, beat, onBeatDone, dragging }: DossierViewProps) {
  const t = useText()
  const root = useRef<HTMLDivElement>(null)
  const askBar = useRef<HTMLInputElement>(null)
  const pieces = useDesk((state) => state.pieces)
  const worksheets = useDesk((state) => state.worksheets)
  const reports = useDesk((state) => state.reports)
  const site = useDesk((state) => state.site)
  const today = useDesk((state) => state.today)
  const mode = useDesk((state) => state.mode)
  const coordinatorName = useDesk(coordinatorOf)
  const register = useRegister()

  const [place, setPlace] = useState<Place>(HOME)
  const [filter, setFilter] = useState<PieceKind | null>(null)
  const { cited, cite } = useCitation()
  const { view } = place
  const worksheetId = worksheetIn(view)
  // An id whose record has left the store gives null, here and for the piece and the way back
  // below. The view itself stays as it is, and the children show what they have for null.
  const worksheet = worksheets.find(({ id }) => id === worksheetId) ?? null
  const piece = (view.type === 'piece' && pieces.find(({ id }) => id === view.id)) || null
  const returnTo = worksheets.find(({ id }) => id === place.back?.id) ?? null
  const firstReading = useDesk(isFirstReading)
  const meeting = useMemo(
    () => meetingLine({ mode, site, today, reports, pieces, firstReading }, t),
    [mode, site, today, reports, pieces, firstReading, t],
  )

  const go = useCallback(
    (next: Place | ((place: Place) => Place)) => {
      // The citation belongs to the page that is being left, so it is cleared along with the move.
      cite(null)
      setPlace(next)
    },
    [cite],
  )
  // The updater form reads the current place when it runs, so the callback need not depend on
  // place and keeps its identity for the memoised children.
  const openPiece = useCallback((id: string) => go((from) => toPiece(from, id)), [go])
  const openWorksheet = useCallback((id: string) => go({ view: { type: 'worksheet', id }, back: null }), [go])
  const goHome = useCallback(() => go(HOME), [go])
  const goBack = useCallback(() => go(stepBack), [go])
  // Goes straight to setPlace, so unlike the moves above it leaves the shown citation alone.
  const endScene = useCallback((id: string) => setPlace((from) => withWorksheet(from, id)), [])
  const showSheet = useCallback((open: boolean) => go(open ? { view: { type: 'sheet' }, back: null } : HOME), [go])

  const leaveAskBar = useCallback(() => {
    askBar.current?.blur()
    // Keeps what is open but forgets the way back.
    go(({ view: kept }) => ({ view: kept, back: null }))
  }, [go])
  const { question, setQuestion, ask, asked } = useQuestion(leaveAskBar, (answer) => setPlace(toAnswer(answer)))

  useEffect(() => {
    if (view.type !== 'reading') return
    const { id } = view.worksheet
    const next: Place = { view: { type: 'worksheet', id, fresh: true }, back: null }
    const timer = setTimeout(() => startTransition(() => setPlace(next)), readingTime(view.worksheet))
    // Leaving the reading early cancels the timer; otherwise the worksheet would open over
    // whatever the user had gone to meanwhile.
    return () => clearTimeout(timer)
  }, [view])

  // Only a worksheet that has just been answered is fresh. One opened from the feed has no such
  // mark, so its citations are not walked through.
  const freshId = view.type === 'worksheet' && view.fresh ? view.id : null
  // As an effect event it reads the latest worksheet without being a dependency, so a change to
  // the worksheet during the walk does not start it again. With reduced motion the walk is empty.
  const walk = useEffectEvent(() => (worksheet && !REDUCED() ? citationWalk(worksheet) : []))
  useEffect(() => {
    if (!freshId) return
    // Each step has its own timer, counted from the start of the effect: a step with at 500 and n
    // 2 shows citation 2 after half a second. The cleanup stops the steps still to come when
    // another page opens.
    const timers = walk().map(({ at, n }) => setTimeout(() => cite(n), at))
    return () => timers.forEach(clearTimeout)
  }, [freshId, cite])

  useMarks(root, cited?.n ?? null, worksheet)
  useKeptFocus(root, view)
  useBeats(beat, (request) => {
    // A question leaves the place alone until its answer arrives, whereas other requests move at
    // once.
    if (request.id === 'ask') ask(request.question, request.workflow)
    else go((from) => toBeat(from, request))
    // A reset also empties what lives outside the place: the reminder drafts, this site's sheet
    // draft and the words in the ask bar.
    if (request.id === 'reset') {
      forgetDrafts()
      forgetSheetDraft(site.id)
      setQuestion('')
    }
    onBeatDone()
  })
  useKeys(active, (key) => {
    // On the home view Escape has nothing to step back from and does nothing.
    if (key === '/') askBar.current?.focus()
    else if (view.type !== 'home') goBack()
  })

  const hidden = useDesk(hiddenBy) !== null
  // The right column makes way for the pilot and report views, and whenever hiddenBy gives a
  // reason.
  const withoutRail = view.type === 'pilot' || view.type === 'report' || hidden
  return (
    <div ref={root} className={withoutRail ? 'workbench without-rail' : 'workbench'} onMouseLeave={() => cite(null)}>
      <Feed
        site={site}
        mode={mode}
        meeting={meeting.label}
        coordinatorName={coordinatorName}
        today={today}
        pieces={pieces}
        worksheets={worksheets}
        filter={filter}
        onFilter={setFilter}
        view={view}
        onPiece={openPiece}
        onWorksheet={openWorksheet}
        onHome={goHome}
        dragging={dragging}
        sheet={view.type === 'sheet'}
        onSiteSheet={showSheet}
      />
      <CentreColumn
        askBar={askBar}
        meetingTitle={meeting.title}
        pieces={pieces}
        register={register}
        view={view}
        worksheet={worksheet}
        piece={piece}
        question={question}
        onQuestion={setQuestion}
        onAsk={ask}
        asked={asked}
        onCite={cite}
        onPiece={openPiece}
        onHome={goHome}
        onSiteSheet={showSheet}
        onSceneWorksheet={endScene}
        back={returnTo}
        onBack={goBack}
      />
      {!withoutRail && (
        <CitationsRail
          view={view}
          worksheet={worksheet}
          piece={piece}
          pieces={pieces}
          register={register}
          onCite={cite}
          onPiece={openPiece}
          onAsk={ask}
        />
      )}
      <Leaders root={root} cited={cited} />
    </div>
  )
}

/** The reading that led to an answer is shown first, where things may move. */
function toAnswer(worksheet: Worksheet): Place {
  // With reduced motion the reading is skipped and the worksheet opens directly.
  if (REDUCED()) return { view: { type: 'worksheet', id: worksheet.id, fresh: true }, back: null }
  return { view: { type: 'reading', worksheet }, back: null }
}

/** The name that the feed shows; '' while there is none. */
function coordinatorOf({ mode, site, firm, settings }: DeskState): string {
  // A real site takes the name from the settings, a demo site from the firm member to whom it
  // refers.
  if (mode === 'real') return definedName(settings.coordinatorName, DEFAULT_COORDINATOR_NAME)
  return firm.members.find(({ id }) => id === site.coordinatorReferentId)?.name ?? ''
}

/** Takes each request from outside once. */
function useBeats(beat: Beat | null, take: (beat: Beat) => void): void {
  // The n of the last beat taken. It starts undefined so that no number counts as taken, and it is
  // a ref because nothing drawn depends on it.
  const taken = useRef<number>(undefined)
  const onBeat = useEffectEvent(take)
  useEffect(() => {
    // A new beat object with the same n runs the effect again but stops here. After n 1, another 1
    // is ignored and 2 is taken.
    if (!beat || taken.current === beat.n) return
    taken.current = beat.n
    onBeat(beat)
  }, [beat])
}

/** "/" and Escape, while the dossier is on screen and nothing stands in front of it. */
function useKeys(active: boolean, press: (key: '/' | 'Escape') => void): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const { key, target, defaultPrevented, ctrlKey, metaKey, altKey } = event
    // A key that another handler has already used is left alone, as are shortcuts with a modifier.
    // Shift is not tested, because some keyboard layouts need it to type "/".
    if ((key !== '/' && key !== 'Escape') || defaultPrevented || ctrlKey || metaKey || altKey) return
    if (document.querySelector('[aria-modal="true"]')) return
    // In a field "/" is an ordinary character and Escape only leaves the field, so it takes a
    // second Escape to step back.
    const writing = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
    if (!writing) {
      // Must be stopped before press moves the focus, or the slash would be typed into the ask
      // bar.
      event.preventDefault()
      press(key)
    } else if (key === 'Escape') target.blur()
  })
  useEffect(() => {
    if (!active) return
    addEventListener('keydown', onKey)
    return () => removeEventListener('keydown', onKey)
  }, [active])
}
