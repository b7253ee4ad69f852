import type { ReactNode } from 'react'
import type { Urgency } from '../../core/siteRecords.ts'
import { classes } from './classes.ts'
import './Dot.css'

/** Urgency and state told by shape as well as by colour: full, half, ring, small point, square. */
export type DotKind = Urgency | 'reachable' | 'local' | 'off' | 'failing' | 'recording' | 'working'

export function Dot({ kind }: { kind: DotKind }) {
  return <span className={`dot ${kind}`} aria-hidden />
}

/** A dot and its word. */
export function Marked({ kind, children }: { kind: DotKind; children: ReactNode }) {
  return (
    <span className={classes('marked', `${kind}-text`)}>
      <Dot kind={kind} />
      {children}
    </span>
  )
}

/** Work in progress: a dot that breathes, and a sentence. */
export function Working({ children }: { children: ReactNode }) {
  return (
    <span className="marked second-line" role="status">
      <Dot kind="working" />
      {children}
    </span>
  )
}
