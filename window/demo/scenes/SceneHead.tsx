import type { ReactNode } from 'react'
import { typeset } from '../../look/typeset.tsx'
import './SceneHead.css'

interface SceneHeadProps {
  over: string
  title: string
  /** How far the scene is, on the line of its label. */
  status?: ReactNode
  hint?: string
  /** What the user may do now, beside the hint. */
  children?: ReactNode
}

export function SceneHead({ over, title, status, hint, children }: SceneHeadProps) {
  return (
    <header className="scene-head">
      <div className="scene-over">
        <p className="over-title">{over}</p>
        {status}
      </div>
      <h1 className="scene-title">{typeset(title)}</h1>
      {hint && (
        <div className="scene-gate">
          <p aria-live="polite">{typeset(hint)}</p>
          <div>{children}</div>
        </div>
      )}
    </header>
  )
}
