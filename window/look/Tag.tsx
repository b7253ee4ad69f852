import type { ComponentProps, ReactNode } from 'react'
import { classes } from './classes.ts'
import './Tag.css'

/** A trade's code in its frame. */
export function Tag({ children }: { children: ReactNode }) {
  return <span className="tag">{children}</span>
}

/** How many wait behind a button of the side bar; red when they are late. */
export function Count({ children, red }: { children: ReactNode; red?: boolean }) {
  return <span className={classes('count', red && 'red')}>{children}</span>
}

/** The number of a cited piece, in the text or beside the page. */
export function CiteMark({ n, cited, ...rest }: { n: number; cited?: boolean } & ComponentProps<'button'>) {
  return (
    <button type="button" className={classes('cite-mark', cited && 'is-cited')} {...rest}>
      {n}
    </button>
  )
}

/** An action's reference; a button when it opens something. */
export function Ref({ onClick, children, ...rest }: ComponentProps<'button'>) {
  if (!onClick) return <span className="ref">{children}</span>
  return (
    <button type="button" className="ref" onClick={onClick} {...rest}>
      {children}
    </button>
  )
}
