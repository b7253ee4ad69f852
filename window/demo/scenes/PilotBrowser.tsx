import { Lock } from 'lucide-react'
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { Icon } from '../../look/Icon.tsx'
import { PilotWebsite } from './PilotWebsite.tsx'
import { PILOT_DMS, type PilotStage } from './pilotScript.ts'
import './PilotBrowser.css'

interface Point {
  x: number
  y: number
}

/** The browser that the pilot drives. It is drawn here: nothing real is reached. */
export function PilotBrowser({ stage, driven }: { stage: PilotStage; driven: boolean }) {
  const frame = useRef<HTMLDivElement>(null)
  const { step, address, clicked, moved } = stage
  const current = PILOT_DMS.steps[step]
  const { x, y } = usePointer(frame, current?.target, moved)
  const at = { translate: `${x}px ${y}px` }
  return (
    <div ref={frame} className="browser" lang="fr">
      <div className="browser-bar">
        <span className="browser-buttons" />
        <p className="browser-address" data-target="url">
          <Icon of={Lock} size={14} />
          <span>
            {address || <span className="browser-blank">Nouvel onglet</span>}
            {current?.id === 'url' && <span className="browser-caret">|</span>}
          </span>
        </p>
      </div>
      <PilotWebsite stage={stage} />
      {clicked === step && (
        <span key={clicked} className="browser-click" style={at}>
          <span>{clicked + 1}</span>
        </span>
      )}
      {driven && (
        <svg className="browser-pointer" style={at} width="18" height="22" viewBox="0 0 18 22" aria-hidden>
          <path d="M1 1v16.5l4.4-4 3 7 3-1.3-3-6.8h6.1z" />
        </svg>
      )}
    </div>
  )
}

/** Where the pointer stands: on its target, also after the window changed its size or came back from another view. */
function usePointer(frame: RefObject<HTMLElement | null>, id: string | undefined, moved: boolean): Point {
  const [point, setPoint] = useState({ x: 40, y: 60 })
  useLayoutEffect(() => {
    const browser = frame.current
    if (!browser || !id) return
    const follow = (): void => {
      const found = target(browser, id)
      if (found) setPoint(found)
    }
    follow()
    const observer = new ResizeObserver(follow)
    observer.observe(browser)
    return () => observer.disconnect()
  }, [frame, id, moved])
  return point
}

/** Null when the element is not on the page, or the page not on the screen. */
function target(browser: HTMLElement, id: string): Point | null {
  const box = browser.querySelector(`[data-target="${id}"]`)?.getBoundingClientRect()
  if (!box?.width) return null
  const origin = browser.getBoundingClientRect()
  return { x: box.left - origin.left + Math.min(box.width / 2, 60), y: box.top - origin.top + box.height / 2 }
}
