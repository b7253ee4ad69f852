import { useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { ActionView, SiteRecord } from '../../../core/siteRecords.ts'
import { compareByDeadline } from '../../../core/register/register.ts'
import { TRADE_LABEL, TRADES } from '../../../core/register/trades.ts'
import { Choice, Choices } from '../../look/Choice.tsx'
import { Empty } from '../../look/Page.tsx'
import type { ActionFocus } from '../../shell/screenRequests.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import type { ActionEdit } from './ActionEditor.tsx'
import { ActionLine, rowId } from './ActionLine.tsx'
import './ActionList.css'

const FILTERS = {
  open: (action) => action.status === 'open',
  late: (action) => action.urgency === 'late',
  closed: (action) => action.status === 'closed',
  all: () => true,
} satisfies Record<string, (action: ActionView) => boolean>
type Filter = keyof typeof FILTERS

interface ActionListProps {
  site: SiteRecord
  register: ActionView[]
  /** An action of this site that a link leads to. */
  focus: ActionFocus | null
}

/** More than a window shows at once. The others follow when these are there, without holding up a click. */
const FIRST_ROWS = 30

export function ActionList({ site, register, focus }: ActionListProps) {
  const t = useText()
  const [filter, setFilter] = useState<Filter>(focus ? 'all' : 'open')
  const [trade, setTrade] = useState<string | null>(null)
  const [edit, setEdit] = useState<ActionEdit | null>(null)
  const [followed, setFollowed] = useState(focus?.n)
  if (focus && focus.n !== followed) {
    setFollowed(focus.n)
    setFilter('all')
    setTrade(null)
  }

  const kept = useMemo(() => visibleActions(register, filter, trade), [register, filter, trade])
  const wanted = `${filter} ${trade}`
  const drawn = useDeferredValue(wanted, '')
  const rows = drawn === wanted ? kept : kept.slice(0, FIRST_ROWS)
  const list = useArrival(focus, rows)
  const toggleEditor = useCallback((action: ActionView) => {
    flushSync(() => setEdit((current) => (current?.ref === action.ref ? null : { ref: action.ref })))
    goOnWriting(document.getElementById(rowId(action.ref))?.querySelector('form'))
  }, [])

  const closeEditor = useCallback(
    (ref: string) => {
      const row = document.getElementById(rowId(ref))
      const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
      flushSync(() => setEdit(null))
      // The focus goes back to the button that opened it; an action that was closed may have left the list.
      const button = (row?.isConnected ? row : neighbour)?.querySelector<HTMLElement>('[aria-expanded]')
      const next = button ?? list.current
      next?.focus({ preventScroll: true })
    },
    [list],
  )

  return (
    <>
      <div className="action-filters">
        <Choices label={t('register.filter.label')}>
          {(Object.keys(FILTERS) as Filter[]).map((id) => (
            <Choice key={id} text={t(`register.filter.${id}`)} chosen={id === filter} onClick={() => setFilter(id)} />
          ))}
        </Choices>
        <Choices label={t('register.field.trade')} className="action-trades">
          <Choice text={t('register.allTrades')} chosen={trade === null} onClick={() => setTrade(null)} />
          {tradesOf(register).map((code) => (
            <Choice
              key={code}
              text={code}
              title={TRADE_LABEL[code]}
              chosen={code === trade}
              onClick={() => setTrade(code === trade ? null : code)}
            />
          ))}
        </Choices>
      </div>
      <ul className="actions" ref={list} tabIndex={-1} aria-label={t('register.title')}>
        {rows.map((action) => (
          <ActionLine
            key={action.ref}
            action={action}
            siteCode={site.code}
            found={action.ref === focus?.id}
            edit={edit?.ref === action.ref ? edit : null}
            onEdit={toggleEditor}
            onChange={setEdit}
            onClose={closeEditor}
          />
        ))}
        {rows.length === 0 && (
          <li>
            <Empty sentence={t('register.emptyFilter')} />
          </li>
        )}
      </ul>
    </>
  )
}

/** In an editor that has just opened. Of the last row on the screen it opens below the edge. */
function goOnWriting(editor: HTMLFormElement | null | undefined): void {
  const text = editor?.querySelector('textarea')
  text?.focus()
  text?.setSelectionRange(text.value.length, text.value.length)
  editor?.scrollIntoView({ block: 'nearest' })
}

/** Those of a site's contracts in their order, then what lists call theirs: 1, 2, 10. */
function tradesOf(register: ActionView[]): string[] {
  const used = new Set(register.map(({ tradeCode }) => tradeCode))
  const usual = TRADES.flatMap(({ code }) => (used.delete(code) ? code : []))
  const others = [...used].filter((code) => code && code !== 'TCE')
  return [...usual, ...others.sort((a, b) => a.localeCompare(b, 'fr', { numeric: true }))]
}

/** Open actions come first, then the one that is due first. */
function visibleActions(register: ActionView[], filter: Filter, trade: string | null): ActionView[] {
  return register
    .filter((action) => FILTERS[filter](action) && (trade === null || action.tradeCode === trade))
    .sort((a, b) => Number(a.status === 'closed') - Number(b.status === 'closed') || compareByDeadline(a, b))
}

/** Brings the action that a link leads to into view, once, as soon as its row is there. */
function useArrival(focus: ActionFocus | null, rows: ActionView[]) {
  const list = useRef<HTMLUListElement>(null)
  const arrivedAt = useRef(0)
  useEffect(() => {
    if (!focus || focus.n === arrivedAt.current) return
    const row = document.getElementById(rowId(focus.id))
    if (!row) return
    arrivedAt.current = focus.n
    row.scrollIntoView({ block: 'center' })
    row.querySelector('button')?.focus({ preventScroll: true })
  }, [focus, rows])
  return list
}
