import type { ReactNode } from 'react'
import { typeset } from '../look/typeset.tsx'
import './Section.css'

interface SectionProps {
  /** Where the links above and the menu lead. */
  id?: string
  title: string
  tagline?: string
  children: ReactNode
}

/** A section of the settings: its title at the left, what can be set beside it. */
export function Section({ id, title, tagline, children }: SectionProps) {
  return (
    <section id={id} className="settings-section" aria-label={title} tabIndex={-1}>
      <header>
        <h2 className="section-title">{title}</h2>
        {tagline && <p className="second-line">{tagline}</p>}
      </header>
      <div>{children}</div>
    </section>
  )
}

interface SettingProps {
  /** How it stands. */
  line: ReactNode
  hint: string
  /** What changes it. */
  children?: ReactNode
}

/** One thing that can be set: how it stands, what that means, and its buttons. */
export function Setting({ line, hint, children }: SettingProps) {
  return (
    <div className="setting">
      <p className="setting-line">{line}</p>
      <p className="settings-hint">{typeset(hint)}</p>
      {children && <div className="settings-buttons">{children}</div>}
    </div>
  )
}

/** A place on the disk, on one line. */
export function Path({ of: path }: { of: string }) {
  return (
    <span className="settings-path file-name cut" title={path}>
      {path}
    </span>
  )
}
