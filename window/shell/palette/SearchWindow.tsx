/*
 * Runs the search palette: a text field that keeps the focus and a list of results steered from
 * it. Typed text settles for a moment, becomes the query, and the query yields groups of items.
 * The groups are drawn as they are but flattened for the keyboard, with one index, `at`, marking
 * the selected line in both. Picking an item only calls one of the callbacks passed in; what
 * follows, closing included, is up to the parent.
 */
import { Search } from 'lucide-react'
import { type KeyboardEvent, useEffect, useId, useMemo, useRef, useState } from 'react'
import type { WorkflowId } from '../../../core/worksheetRecords.ts'
import { Icon } from '../../look/Icon.tsx'
import { pressedBeside } from '../../look/pressOnce.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useDesk, useRegister } from '../../store/state.ts'
import { useEscape } from '../sheets/useEscape.ts'
import { useFolded } from './prepareSearch.ts'
import { ItemView } from './SearchResultLine.tsx'
import { type PaletteItem, paletteGroups, SHORTEST } from './searchResults.ts'
import type { DemoScene, ViewId } from '../screenRequests.ts'
import './SearchWindow.css'

interface SearchWindowProps {
  open: boolean
  onClose: () => void
  onAsk: (question: string, workflow?: WorkflowId) => void
  onPiece: (pieceId: string) => void
  onView: (view: ViewId) => void
  onBeat: (id: DemoScene) => void
  onWorksheet: (worksheetId: string) => void
}

/** Finds a piece, an action or a worksheet, asks a question, goes to a screen. It begins anew each time it opens. */
export function Palette({ open, ...callbacks }: SearchWindowProps) {
  // Unmounting instead of hiding is what clears the typed text and the selection, and what
  // triggers the return of the focus.
  return open ? <PaletteOpen {...callbacks} /> : null
}

const SETTLED_MS = 160

function PaletteOpen({ onClose, onAsk, onPiece, onView, onBeat, onWorksheet }: Omit<SearchWindowProps, 'open'>) {
  const t = useText()
  const [typed, setTyped] = useState('')
  const [at, setAt] = useState(0)
  const demo = useDesk((state) => state.mode === 'demo')
  const { query, groups } = useGroups(typed)
  // Flattened in drawing order, so that an index here equals the number given to each line below.
  const items = groups.flatMap((group) => group.items)
  const list = useRef<HTMLDivElement>(null)
  const listId = useId()
  useReturnOfFocus()
  useEscape(onClose)
  // Arrow keys can move the selection out of sight. "nearest" scrolls no further than needed, so
  // pointing at a fully visible line does not make the list jump.
  useEffect(() => {
    list.current?.querySelector('[aria-selected="true"]')?.scrollIntoView({ block: 'nearest' })
  }, [at])

  function pick(item: PaletteItem): void {
    switch (item.kind) {
      case 'ask':
        return onAsk(item.question)
      case 'workflow':
        return onAsk(item.question, item.workflow)
      case 'piece':
        return onPiece(item.hit.item.id)
      case 'action':
        // An action has no screen callback here: its reference is asked as a question.
        return onAsk(item.action.ref)
      case 'worksheet':
        return onWorksheet(item.worksheet.id)
      case 'beat':
        return onBeat(item.id)
      case 'view':
        return onView(item.id)
    }
  }

  function onKeyDown(event: KeyboardEvent): void {
    const question = typed.trim()
    const item = items[at]
    // The selection stops at both ends instead of wrapping: among five items it stays at 4 going
    // down and at 0 going up.
    if (event.key === 'ArrowDown') setAt(Math.min(at + 1, items.length - 1))
    else if (event.key === 'ArrowUp') setAt(Math.max(at - 1, 0))
    else if (event.key === 'Enter' && !event.nativeEvent.isComposing) {
      // The lists have not caught up with the typing: what was typed counts, not what they still show.
      if (question.length >= SHORTEST && question !== query) onAsk(question)
      else if (item) pick(item)
    } else if (event.key !== 'Tab') return
    // Reached by the arrows, by Enter and by Tab. Tab is swallowed so that the focus stays in the
    // field. Other keys have returned already, and so has an Enter that only confirms an input
    // method's composition.
    event.preventDefault()
  }

  // Counts on across the groups: with groups of three and two items, the second group's lines are
  // 3 and 4. It starts from 0 at each render.
  let number = 0
  return (
    <div className="palette-backdrop" onMouseDown={(event) => pressedBeside(event) && onClose()}>
      <div className="palette" role="dialog" aria-modal aria-label={t('shell.palette.title')}>
        <div className="palette-field">
          <Icon of={Search} />
          <input
            autoFocus
            type="text"
            role="combobox"
            aria-expanded
            aria-controls={listId}
            aria-activedescendant={items[at] && `${listId}-${at}`}
            aria-label={t('shell.palette.title')}
            autoComplete="off"
            spellCheck={false}
            placeholder={t(demo ? 'shell.palette.placeholderDemo' : 'shell.palette.placeholder')}
            value={typed}
            onChange={(event) => {
              setTyped(event.target.value)
              // A new text means new results, so the selection goes back to the first line.
              setAt(0)
            }}
            onKeyDown={onKeyDown}
          />
          <kbd>esc</kbd>
        </div>
        <div
          ref={list}
          id={listId}
          className="palette-list"
          role="listbox"
          aria-label={t('shell.palette.title')}
          // The field keeps the focus, and with it the keys.
          onMouseDown={(event) => event.preventDefault()}
        >
          {groups.map(({ title, items: members }) => (
            <div key={title} className="palette-group" role="group" aria-label={title}>
              <p className="palette-title" aria-hidden>
                {title}
              </p>
              {members.map((item) => {
                // Each line needs its own constant: the handlers run after drawing, when `number`
                // already holds the total.
                const n = number++
                return (
                  <div
                    key={n}
                    id={`${listId}-${n}`}
                    className="palette-item"
                    role="option"
                    aria-selected={n === at}
                    onMouseMove={() => setAt(n)}
                    onClick={() => pick(item)}
                  >
                    <ItemView item={item} />
                  </div>
                )
              })}
            </div>
          ))}
        </div>
      </div>
    </div>
  )
}

/** The lists for the typed text, a moment after the last key. `query` is the text that they answer. */
function useGroups(typed: string) {
  const t = useText()
  const demo = useDesk((state) => state.mode === 'demo')
  const pieces = useDesk((state) => state.pieces)
  const worksheets = useDesk((state) => state.worksheets)
  const register = useRegister()
  const settled = useSettled(typed, SETTLED_MS).trim()
  // On a large site the search may still be preparing itself: the last lists stay until it is ready.
  const ready = useFolded(pieces) || settled.length < SHORTEST
  const [query, setQuery] = useState('')
  // Setting state while drawing makes React draw again at once, before the outdated lists reach
  // the screen. The comparison ends the loop, as the next pass finds both texts equal.
  if (ready && query !== settled) setQuery(settled)
  // The groups follow the store too: when pieces, actions or worksheets change, they are computed
  // again for the same query.
  const groups = useMemo(
    () => paletteGroups(query, { demo, pieces, register, worksheets }, t),
    [query, demo, pieces, register, worksheets, t],
  )
  return { query, groups }
}

/** The value once it has stayed the same for so long; a text too short to search by counts at once. */
function useSettled(value: string, ms: number): string {
  const [settled, setSettled] = useState(value)
  const short = value.trim().length < SHORTEST
  useEffect(() => {
    // Each key cancels the timer before it, so only a pause of `ms` lets a text through. A short
    // text still goes through a timer of 0, although it is returned directly: otherwise the longer
    // text settled earlier would come back as soon as typing went on.
    const timer = setTimeout(() => setSettled(value), short ? 0 : ms)
    return () => clearTimeout(timer)
  }, [value, short, ms])
  return short ? value : settled
}

function useReturnOfFocus(): void {
  // Asked while drawing: right after it the field has the focus.
  const [before] = useState(() => document.activeElement)
  // The work sits in the cleanup, so it runs when the palette unmounts, however it was closed. The
  // `instanceof` test covers the case where no element, or one that is not an HTML element, was
  // active.
  useEffect(
    () => () => {
      if (before instanceof HTMLElement) before.focus()
    },
    [before],
  )
}
