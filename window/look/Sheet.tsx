import { type ReactNode, type Ref, useId } from 'react'
import { classes } from './classes.ts'
import { pressedBeside } from './pressOnce.ts'
import { typeset } from './typeset.tsx'
import './Sheet.css'

interface SheetProps {
  /** Small capitals over the title. */
  over?: string
  title: string
  intro?: string
  width?: number
  /** At the bottom of the window, which stays in use. Else whoever shows the sheet makes it modal through its `ref`. */
  low?: boolean
  /** A text to read: it scrolls by the keyboard too. */
  reading?: boolean
  className?: string
  children?: ReactNode
  /** Buttons; a `<span className="gap" />` parts left from right. */
  foot?: ReactNode
  /** A click beside the sheet. */
  onOutside?: () => void
  ref?: Ref<HTMLDivElement>
}

/** A sheet of paper over the window. */
export function Sheet(props: SheetProps) {
  const { over, title, intro, width = 820, low, reading, className, children, foot, onOutside, ref } = props
  const name = useId()
  return (
    <div className={classes('backdrop', low && 'low')} onMouseDown={(event) => pressedBeside(event) && onOutside?.()}>
      <div
        ref={ref}
        className={classes('sheet', className)}
        role="dialog"
        aria-modal={!low}
        aria-labelledby={name}
        tabIndex={-1}
        style={{ maxWidth: width }}
      >
        <div className="sheet-page" {...(reading && { tabIndex: 0, role: 'region', 'aria-labelledby': name })}>
          <header className="sheet-head">
            {over && <p className="over-title">{over}</p>}
            <h1 className="page-title" id={name}>
              {typeset(title)}
            </h1>
            {intro && <p className="intro">{typeset(intro)}</p>}
          </header>
          {children && <div className="sheet-body">{children}</div>}
        </div>
        {foot && <footer className="sheet-foot">{foot}</footer>}
      </div>
    </div>
  )
}
