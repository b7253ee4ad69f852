/*
 * Shows two lists side by side in one scrolling page: the journal's entries and the latest
 * activity of the site. The journal is virtualised against the page's own scroller, which is why
 * JournalView creates that ref and passes it down. An entry with a link becomes a button that
 * opens it, whereas the activity is a short plain list.
 */
import { ArrowRight } from 'lucide-react'
import { memo, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { Virtualizer } from 'virtua'
import { formatTime } from '../../../core/dates.ts'
import type { JournalEntry } from '../../../core/siteRecords.ts'
import { Icon } from '../../look/Icon.tsx'
import { Empty, PageHead, SectionHead } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { openLink } from '../../shell/openScreen.ts'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useDesk } from '../../store/state.ts'
import './Journal.css'

/** What the application did on the site, and what happened there; both newest first. */
export function JournalView() {
  const t = useText()
  // The element that scrolls lies outside the list, so the virtualiser has to be told which one it
  // is.
  const scroller = useRef<HTMLDivElement>(null)
  return (
    <div className="scroller" ref={scroller}>
      <div className="page">
        <PageHead over={t('journal.eyebrow')} title={t('journal.title')} intro={t('journal.intro')} />
        <div className="journal">
          <Entries scroller={scroller} />
          <Activity />
        </div>
      </div>
    </div>
  )
}

/** Only the rows in view are drawn: a site's journal runs to thousands. */
function Entries({ scroller }: { scroller: RefObject<HTMLDivElement | null> }) {
  const t = useText()
  const entries = useDesk((state) => state.journal)
  // Wraps the virtualised list to give its position a fixed element to be measured on.
  const list = useRef<HTMLDivElement>(null)
  // The height that lies above the list within the scroller. Without it the virtualiser would take
  // the list to start at the very top and work out the wrong rows for a scroll position.
  const [above, setAbove] = useState(0)
  // A layout effect measures after the elements are in place but before the browser paints, so the
  // first guess of 0 is not seen. It runs once, on mount.
  useLayoutEffect(() => setAbove(list.current?.offsetTop ?? 0), [])
  return (
    <section>
      <SectionHead title={t('journal.done.title')} ink>
        <span className="second-line">{entries.length}</span>
      </SectionHead>
      {entries.length === 0 && <Empty sentence={t('journal.done.empty')} />}
      <div ref={list}>
        <Virtualizer as="ul" item="li" data={entries} scrollRef={scroller} startMargin={above} itemSize={62}>
          {(entry) => <Entry key={entry.id} entry={entry} />}
        </Virtualizer>
      </div>
    </section>
  )
}

/**
 * Scrolling renders the list again and again; memo spares the rows whose entry is still the same
 * object.
 */
const Entry = memo(function Entry({ entry }: { entry: JournalEntry }) {
  const t = useText()
  // Entries may come without tools, and the default keeps the length check and the join valid.
  const { kind, date, title, detail, tools = [], link } = entry
  const content = (
    <>
      <span className="journal-tag">{t(`journal.tag.${kind}`)}</span>
      <time className="journal-time" dateTime={date}>
        {formatTime(date)}
      </time>
      <span>
        <span className="journal-title">{typeset(title)}</span>
        <span className="journal-detail">
          {detail && <span>{typeset(detail)}</span>}
          {tools.length > 0 && <span className="journal-tools">{tools.join(' · ')}</span>}
        </span>
      </span>
    </>
  )
  // Without a target the row is a plain div, so the keyboard does not stop at something that does
  // nothing. Both forms share the same content.
  if (!link) return <div className="journal-entry">{content}</div>
  return (
    <button
      type="button"
      className="journal-entry"
      title={t(`journal.link.${link.type}`)}
      onClick={() => openLink(link)}
    >
      {content}
      <Icon of={ArrowRight} />
    </button>
  )
})

/**
 * Taken from the front of the list, so these are the latest only as long as the activity is kept
 * newest first.
 */
const RECENT = 12

function Activity() {
  const t = useText()
  // Cut only when drawn: the store keeps the whole list.
  const activity = useDesk((state) => state.activity)
  return (
    <section className="activity">
      <SectionHead title={t('journal.activity.title')} ink />
      {activity.length === 0 && <Empty sentence={t('journal.activity.empty')} />}
      <ul className="ruled">
        {activity.slice(0, RECENT).map(({ id, date, label, meta }) => (
          <li key={id} className="activity-entry">
            <span>{typeset(label)}</span>
            <time className="second-line" dateTime={date.slice(0, 10)}>
              {formatDateShort(date.slice(0, 10))}
            </time>
            <span className="second-line">{typeset(meta)}</span>
          </li>
        ))}
      </ul>
    </section>
  )
}
