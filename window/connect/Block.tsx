import type { ReactNode } from 'react'
import { typeset } from '../look/typeset.tsx'
import './Block.css'

/** One matter of a screen: its heading at the left, what there is to say beside it. */
export function Block({ title, lines = [], children }: { title: string; lines?: string[]; children?: ReactNode }) {
  return (
    <section className="connect-block" aria-label={title}>
      <h3>{typeset(title)}</h3>
      <div>
        {lines.map((line) => (
          <p key={line}>{typeset(line)}</p>
        ))}
        {children}
      </div>
    </section>
  )
}
