import { ArrowRight } from 'lucide-react'
import type { ComponentProps, ReactNode, Ref } from 'react'
import { classes } from './classes.ts'
import { Icon } from './Icon.tsx'
import { typeset } from './typeset.tsx'
import './Page.css'

interface PageHeadProps {
  over: ReactNode
  title: string
  intro?: string
  /** Buttons on the title's line. */
  tools?: ReactNode
  /** Counters, at the right. */
  side?: ReactNode
}

/** How a page opens: small capitals, a serif title, one sentence. */
export function PageHead({ over, title, intro, tools, side }: PageHeadProps) {
  return (
    <header className="page-head">
      <div>
        <p className="over-title">{over}</p>
        <div className="page-head-line">
          <h1 className="page-title">{typeset(title)}</h1>
          {tools}
        </div>
        {intro && <p className="intro">{typeset(intro)}</p>}
      </div>
      {side}
    </header>
  )
}

/** A section's title over its rule; `ink` where rows follow at once. */
export function SectionHead({ title, ink, children }: { title: ReactNode; ink?: boolean; children?: ReactNode }) {
  return (
    <div className={classes('section-head', ink && 'ink')}>
      <h2 className="section-title">{title}</h2>
      {children}
    </div>
  )
}

/** A place where nothing is yet. */
export function Empty({ sentence, children }: { sentence: string; children?: ReactNode }) {
  return (
    <div className="empty">
      <p className="empty-sentence">{typeset(sentence)}</p>
      {children && <div className="empty-doors">{children}</div>}
    </div>
  )
}

/** A row that leads somewhere: a first choice of a page, a door out of an empty place. */
export function Door({ name, text, ...rest }: { name: string; text?: string } & ComponentProps<'button'>) {
  return (
    <button type="button" className="door" {...rest}>
      <span className="door-name">{name}</span>
      <span className="door-text">{text && typeset(text)}</span>
      <Icon of={ArrowRight} />
    </button>
  )
}

interface PanelProps {
  ref?: Ref<HTMLElement>
  title: string
  text?: string
  children?: ReactNode
}

/** A question or a warning inside a page, with its buttons. */
export function Panel({ ref, title, text, children }: PanelProps) {
  return (
    <section ref={ref} className="panel" role="group" aria-label={title}>
      <h3 className="panel-title">{typeset(title)}</h3>
      {text && <p className="panel-text">{typeset(text)}</p>}
      {children && <div className="panel-buttons">{children}</div>}
    </section>
  )
}
