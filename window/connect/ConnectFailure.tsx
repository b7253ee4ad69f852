import { type ReactNode, useEffect, useRef } from 'react'
import { typeset } from '../look/typeset.tsx'
import './ConnectFailure.css'

/** What went wrong, and under it what to do. It comes into view by itself, since it may appear below the window's edge. */
export function ConnectFailure({ text, children }: { text: string; children?: ReactNode }) {
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => {
    panel.current?.scrollIntoView({ block: 'nearest' })
  }, [text])
  return (
    <div ref={panel} className="panel connect-alert">
      <p className="panel-title" role="alert">
        {typeset(text)}
      </p>
      {children}
    </div>
  )
}
