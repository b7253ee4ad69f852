import type { ComponentProps, CSSProperties, ReactNode } from 'react'
import { classes } from './classes.ts'
import './FeedRow.css'

interface FeedRowProps extends Omit<ComponentProps<'button'>, 'title'> {
  /** Two letters or a reference, before the text. */
  tag?: ReactNode
  /** The width of the tags' column, the same for all rows of a list. */
  tagWidth?: number
  title: ReactNode
  second?: ReactNode
  /** A time or a day, at the end of the second line. */
  side?: ReactNode
  chosen?: boolean
  /** Still being read. */
  busy?: boolean
  late?: boolean
}

/** A line of a list that opens something. */
export function FeedRow({ tag, tagWidth, title, second, side, chosen, busy, late, className, ...rest }: FeedRowProps) {
  const width = tag === undefined ? 0 : tagWidth
  return (
    <button
      type="button"
      className={classes('row', chosen && 'chosen', busy && 'busy', late && 'is-late', className)}
      aria-current={chosen || undefined}
      style={width === undefined ? undefined : ({ '--tag': `${width}px` } as CSSProperties)}
      {...rest}
    >
      <span className="row-tag">{tag}</span>
      <span className="row-title cut">{title}</span>
      <span className="row-second cut">{second}</span>
      <span className="row-side">{side}</span>
    </button>
  )
}
