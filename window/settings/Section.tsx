import type { ReactNode } from 'react'
import './Section.css'

interface SectionProps {
  /** Where the anchors and the menu lead. */
  id?: string
  title: string
  tagline?: string
  children: ReactNode
}

/** A section of the settings: its title at the left, what can be set beside it. */
export function Section({ id, title, tagline, children }: SectionProps) {
  return (
    <section id={id} className="settings-section" aria-label={title}>
      <header>
        <h2 className="section-title">{title}</h2>
        {tagline && <p className="second-line">{tagline}</p>}
      </header>
      <div>{children}</div>
    </section>
  )
}
