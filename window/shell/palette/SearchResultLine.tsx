/*
 * Draws one result of the search palette. `ItemView` maps each kind of item onto the same four
 * slots of `Line`: a tag, a first text, and an optional second text and side. It handles no clicks
 * or selection; the surrounding option element in `SearchWindow.tsx` does.
 */
import { ArrowRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { Icon } from '../../look/Icon.tsx'
import { formatDateShort, formatDeadlineShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import type { PaletteItem } from './searchResults.ts'
import './SearchResultLine.css'

export function ItemView({ item }: { item: PaletteItem }) {
  const t = useText()
  switch (item.kind) {
    case 'ask':
      return <Line tag="?" first={t('shell.palette.ask', { q: item.question })} side={<Icon of={ArrowRight} />} />
    case 'workflow':
      return (
        <Line
          tag={t('labels.pieceTag.worksheet')}
          first={item.label}
          second={t('shell.palette.quote', { text: item.question })}
        />
      )
    case 'beat':
      return <Line tag="▶" first={item.label} />
    case 'view':
      return <Line tag="→" first={item.label} />
    case 'piece': {
      // Only the first ten characters of the date are formatted, so "2026-01-05T08:30" is shown as
      // the day 2026-01-05.
      const { kind, ref, title, date } = item.hit.item
      return (
        <Line
          tag={t(`labels.pieceTag.${kind}`)}
          first={named(ref, title)}
          second={item.hit.excerpt}
          side={formatDateShort(date.slice(0, 10))}
        />
      )
    }
    case 'action': {
      const { ref, tradeCode, description, owner, deadline } = item.action
      return (
        <Line
          tag={tradeCode}
          first={named(ref, description)}
          second={t('shell.palette.actionMeta', { owner, deadline: formatDeadlineShort(deadline) })}
        />
      )
    }
    case 'worksheet': {
      const { ref, title, question } = item.worksheet
      // Drops the hyphen after a leading F to shorten the tag: "F-12" becomes "F12". Any other
      // reference stays as it is.
      return <Line tag={ref.replace(/^F-/, 'F')} first={title} second={t('shell.palette.quote', { text: question })} />
    }
  }
}

/**
 * Puts the reference in bold before the title, for pieces and actions alike.
 */
function named(ref: string, title: string): ReactNode {
  return (
    <>
      <strong>{ref}</strong> · {title}
    </>
  )
}

interface LineProps {
  tag: string
  first: ReactNode
  second?: string
  side?: ReactNode
}

/**
 * The side precedes the second text in the markup, so the style sheet has to place them with that
 * order in mind. An empty second text renders no element.
 */
function Line({ tag, first, second, side }: LineProps) {
  return (
    <>
      <span className="palette-tag">{tag}</span>
      <span className="palette-first cut">{first}</span>
      {side && <span className="palette-side">{side}</span>}
      {second && <span className="palette-second cut">{second}</span>}
    </>
  )
}
